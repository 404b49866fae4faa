#include "resources/XmlHelper.h"

#include "engine/base/Bytes.h"
#include "engine/base/Errors.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <sstream>

namespace resources {
namespace {

std::string Markup(const pugi::xml_node& node)
{
    std::ostringstream text;
    node.print(text, "", pugi::format_raw);
    return text.str();
}

XmlHelper Wrap(const std::shared_ptr<pugi::xml_document>& document, const pugi::xml_node& node)
{
    return node.type() == pugi::node_element ? XmlHelper(document, node) : XmlHelper();
}

class XmlGraphSerializerFactory final : public IGraphSerializerFactory {
public:
    IGraphSerializer CreateSerializer(const std::string& rootnodename) override
    {
        const auto document = std::make_shared<pugi::xml_document>();
        return {document, document->append_child(rootnodename.c_str())};
    }

    IGraphSerializer CreateSerializer(const std::string& rootnodename, std::string_view data) override
    {
        const auto document = std::make_shared<pugi::xml_document>();
        const pugi::xml_parse_result result = document->load_buffer(data.data(), data.size());
        if (!result)
            throw engine::Error(fmt::format(
                "\"{}\" is malformed at byte {}: {}", rootnodename, result.offset, result.description()));
        return Wrap(document, document->child(rootnodename.c_str()));
    }

    std::string PackBase64(const IGraphSerializer& dataNode) override
    {
        return engine::ToBase64(engine::PackLzma(dataNode.GetAsString("\r\n")));
    }

    IGraphSerializer UnpackBase64(std::string_view data, const std::string& rootNode) override
    {
        const std::optional<std::string> packed = engine::FromBase64(data);
        const std::optional<std::string> text = packed ? engine::UnpackLzma(*packed) : std::nullopt;
        if (!text)
            throw engine::Error("a packed document is damaged");
        return CreateSerializer(rootNode, *text);
    }
};

}

const pugi::xml_node& XmlHelper::Element() const
{
    if (!*this)
        engine::ThrowNull(typeid(XmlHelper).name());
    return _xml;
}

std::string XmlHelper::Name() const
{
    const std::string_view name = Element().name();
    return std::string(name.substr(name.find(':') + 1));
}

std::string XmlHelper::Text() const
{
    struct Collector : pugi::xml_tree_walker {
        bool for_each(pugi::xml_node& node) override
        {
            if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata)
                Text += node.value();
            return true;
        }
        std::string Text;
    } collector;
    pugi::xml_node element = Element();
    element.traverse(collector);
    return collector.Text;
}

void XmlHelper::SetText(std::string_view text)
{
    pugi::xml_node element = Element();
    element.remove_children();
    element.append_child(pugi::node_pcdata).set_value(std::string(text).c_str());
}

bool XmlHelper::HasAttribute(std::string_view attribute) const
{
    return !Element().attribute(std::string(attribute).c_str()).empty();
}

std::string XmlHelper::GetAttribute(std::string_view attribute, std::string_view defaultValue) const
{
    const pugi::xml_attribute found = Element().attribute(std::string(attribute).c_str());
    return found ? found.value() : std::string(defaultValue);
}

void XmlHelper::ReadAttribute(std::string_view attribute, const engine::ValueType& type, void* value) const
{
    if (!HasAttribute(attribute))
        return;
    const std::string text = GetAttribute(attribute);
    std::string_view plain = engine::Trim(text);
    if (type.Kind == engine::ValueType::Bool)
        plain = engine::EqualsIgnoringCase(plain, "true") ? "true"
            : engine::EqualsIgnoringCase(plain, "false")  ? "false"
                                                          : plain;
    if (!engine::ReadText(type, type.Kind == engine::ValueType::Text ? text : plain, value))
        throw engine::Error(fmt::format("{} cannot have {}=\"{}\"", Name(), attribute, text));
}

void XmlHelper::WriteAttribute(std::string_view attribute, std::string_view value)
{
    pugi::xml_node element = Element();
    const std::string name(attribute);
    pugi::xml_attribute found = element.attribute(name.c_str());
    if (!found)
        found = element.append_attribute(name.c_str());
    found.set_value(std::string(value).c_str());
}

std::vector<std::pair<std::string, std::string>> XmlHelper::GetAttributes() const
{
    std::vector<std::pair<std::string, std::string>> attributes;
    for (const pugi::xml_attribute& attribute : Element().attributes())
        attributes.emplace_back(attribute.name(), attribute.value());
    return attributes;
}

XmlHelper XmlHelper::FindChildNode(
    std::string_view name, std::string_view attribute, std::string_view value) const
{
    const std::string key(attribute);
    return Wrap(_doc, Element().root().find_node([&](const pugi::xml_node& node) {
        const pugi::xml_attribute found = node.attribute(key.c_str());
        return name == node.name() && found && value == found.value();
    }));
}

XmlHelper XmlHelper::GetChildNode(const std::string& xpath, size_t index) const
{
    pugi::xpath_node_set found = Element().select_nodes(xpath.c_str());
    found.sort();
    return index < found.size() ? Wrap(_doc, found[index].node()) : XmlHelper();
}

std::vector<XmlHelper> XmlHelper::GetChildNodes(const std::string& xpath) const
{
    pugi::xpath_node_set found = Element().select_nodes(xpath.c_str());
    found.sort();
    std::vector<XmlHelper> elements;
    for (const pugi::xpath_node& node : found) {
        if (node.node().type() != pugi::node_element)
            throw engine::InvalidCast(xpath + " finds more than elements");
        elements.emplace_back(_doc, node.node());
    }
    return elements;
}

std::string XmlHelper::GetChildText(const std::string& xpath, std::string_view defaultValue) const
{
    const XmlHelper child = GetChildNode(xpath);
    return child ? child.Text() : std::string(defaultValue);
}

XmlHelper XmlHelper::GetParent() const { return Wrap(_doc, Element().parent()); }

XmlHelper XmlHelper::CreateChildNode(const std::string& nodeName)
{
    pugi::xml_node element = Element();
    return {_doc, element.append_child(nodeName.c_str())};
}

XmlHelper XmlHelper::GetOrCreateChildNode(const std::string& nodeName)
{
    const XmlHelper child = GetChildNode(nodeName);
    return child ? child : CreateChildNode(nodeName);
}

XmlHelper XmlHelper::ImportElement(const XmlHelper& element)
{
    pugi::xml_node parent = Element();
    return {_doc, parent.append_copy(element.Element())};
}

void XmlHelper::MoveChildNode(const XmlHelper& node, int offset)
{
    if (!node || node._xml.parent() != Element())
        return;
    pugi::xml_node neighbour = node._xml;
    for (int left = offset; left != 0 && neighbour; left += offset < 0 ? 1 : -1)
        neighbour = offset < 0 ? neighbour.previous_sibling() : neighbour.next_sibling();
    if (!neighbour || offset == 0)
        return;
    if (offset < 0)
        _xml.insert_move_before(node._xml, neighbour);
    else
        _xml.insert_move_after(node._xml, neighbour);
}

void XmlHelper::RemoveChildNode(const XmlHelper& node)
{
    if (node && node._xml.parent() == Element())
        _xml.remove_child(node._xml);
}

std::string XmlHelper::GetAsString(std::string_view lineEndings) const
{
    Element();
    std::ostringstream text;
    _doc->save(text, "  ", pugi::format_indent | pugi::format_no_declaration, pugi::encoding_utf8);
    return lineEndings == "\n" ? text.str() : engine::ReplaceAll(text.str(), "\n", lineEndings);
}

std::string XmlHelper::OuterXml() const { return Markup(Element()); }

std::string XmlHelper::InnerXml() const
{
    std::string text;
    for (const pugi::xml_node& child : Element().children())
        text += Markup(child);
    return text;
}

std::unique_ptr<IGraphSerializerFactory> MakeXmlGraphSerializerFactory()
{
    return std::make_unique<XmlGraphSerializerFactory>();
}

}
