#pragma once

#include "core/Services.h"
#include "engine/base/Table.h"

#include <pugixml.hpp>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace resources {

// An element of an XML document, which lives as long as any of its elements is held. One around no element
// can be asked only whether it is there: everything else throws NullReference.
class XmlHelper {
public:
    XmlHelper() = default;
    XmlHelper(std::shared_ptr<pugi::xml_document> document, pugi::xml_node element)
        : _doc(std::move(document))
        , _xml(element)
    {
    }

    explicit operator bool() const { return _xml.type() == pugi::node_element; }
    bool operator==(const XmlHelper& other) const { return _xml == other._xml; }

    std::string Name() const; // without prefix
    std::string Text() const; // of all that is below it
    void SetText(std::string_view text);

    bool HasAttribute(std::string_view attribute) const;
    std::string GetAttribute(std::string_view attribute, std::string_view defaultValue = {}) const;
    // A text that is no T throws.
    template <class T>
    requires(!std::is_convertible_v<T, std::string_view>) T
        GetAttribute(std::string_view attribute, T defaultValue)
    const
    {
        ReadAttribute(attribute, *engine::ValueTypeOf<T>(), &defaultValue);
        return defaultValue;
    }
    template <class T>
    void SetAttribute(std::string_view attribute, const T& value)
    {
        if constexpr (std::is_enum_v<T>)
            WriteAttribute(attribute, std::to_string(static_cast<int>(value)));
        else if constexpr (std::is_convertible_v<const T&, std::string_view>)
            WriteAttribute(attribute, value);
        else
            WriteAttribute(attribute, engine::WriteText(*engine::ValueTypeOf<T>(), &value));
    }
    std::vector<std::pair<std::string, std::string>> GetAttributes() const;

    // The first in the whole document whose attribute has that value.
    XmlHelper FindChildNode(std::string_view name, std::string_view attribute, std::string_view value) const;
    // By XPath from here.
    XmlHelper GetChildNode(const std::string& xpath, size_t index = 0) const;
    std::vector<XmlHelper> GetChildNodes(const std::string& xpath) const;
    std::vector<XmlHelper> GetChildNodes() const { return GetChildNodes("*"); }
    std::string GetChildText(const std::string& xpath, std::string_view defaultValue = {}) const;
    XmlHelper GetParent() const;

    XmlHelper CreateChildNode(const std::string& nodeName);
    XmlHelper GetOrCreateChildNode(const std::string& nodeName);
    XmlHelper ImportElement(const XmlHelper& element); // Adds a copy of it, also from another document.
    void MoveChildNode(const XmlHelper& node, int offset); // by so many places; not past the ends
    void RemoveChildNode(const XmlHelper& node);

    // The whole document.
    std::string GetAsString(std::string_view lineEndings = "\n") const;
    std::string OuterXml() const;
    std::string InnerXml() const;

private:
    const pugi::xml_node& Element() const;
    void ReadAttribute(std::string_view attribute, const engine::ValueType& type, void* value) const;
    void WriteAttribute(std::string_view attribute, std::string_view value);

    std::shared_ptr<pugi::xml_document> _doc;
    pugi::xml_node _xml;
};

using IGraphSerializer = XmlHelper; // what readers of elements take

// Makes and reads documents. Malformed ones throw.
class IGraphSerializerFactory : public core::IService {
public:
    virtual IGraphSerializer CreateSerializer(const std::string& rootnodename) = 0;
    // The element around nothing when the document has another root.
    virtual IGraphSerializer CreateSerializer(const std::string& rootnodename, std::string_view data) = 0;

    // The whole document, compressed.
    virtual std::string PackBase64(const IGraphSerializer& dataNode) = 0;
    virtual IGraphSerializer UnpackBase64(std::string_view data, const std::string& rootNode) = 0;
};

std::unique_ptr<IGraphSerializerFactory> MakeXmlGraphSerializerFactory();

// Reads one section of a resource manifest.
class IGraphLoader {
public:
    virtual ~IGraphLoader() = default;
    virtual void Load(const IGraphSerializer& element) = 0;
};

}
