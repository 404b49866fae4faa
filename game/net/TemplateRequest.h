#pragma once

#include "core/Services.h"
#include "engine/base/Table.h"
#include "model/net/TemplateSetName.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace net {

// Template sets kept on this device, by the method that gives them.
class ITemplateCache : public core::IService {
public:
    // False when there is none, or none of this type.
    virtual bool Load(const std::string& method, const engine::ValueType& type, void* set) = 0;
    virtual void Store(const std::string& method, const engine::ValueType& type, const void* set) = 0;
};

enum class LoadedFrom { Server, Cache };

// One module's wish for a template set: the templates of one kind, which the server gives and nobody changes.
class ITemplateRequest {
public:
    explicit ITemplateRequest(TemplateSetName name)
        : Name(std::move(name))
    {
    }
    virtual ~ITemplateRequest() = default;

    TemplateSetName Name;

    virtual void TryLoadFromCache(ITemplateCache& cache) = 0;
    // Hands the set to the module. The reply is not read when the set came from the cache.
    virtual void ProcessResult(const engine::JsonText& reply, core::Service<ITemplateCache> cache) = 0;
};

// Fills a set of the given type, which must outlive the request, and then calls `received`.
class SetRequest : public ITemplateRequest {
public:
    using Received = std::function<void(LoadedFrom from)>;

    SetRequest(TemplateSetName name, const engine::ValueType& type, void* set, Received received = {});

    void TryLoadFromCache(ITemplateCache& cache) override;
    void ProcessResult(const engine::JsonText& reply, core::Service<ITemplateCache> cache) override;

private:
    const engine::ValueType& _type;
    void* _set;
    Received _received;
};

// Owns the set that it fills.
template <class T>
class TemplateRequest final : public SetRequest {
public:
    using SetTemplate = std::function<void(const T& set, LoadedFrom from)>;

    TemplateRequest(SetTemplate handler, std::string service, std::string method)
        : SetRequest({std::move(service), std::move(method)}, *engine::ValueTypeOf<T>(), &_set,
            [this, handler = std::move(handler)](LoadedFrom from) { handler(_set, from); })
    {
    }

private:
    T _set{};
};

// A service that needs a template set before it starts:
//     std::unique_ptr<net::ITemplateRequest> GetRequest() override
//     {
//         return std::make_unique<net::TemplateRequest<Levels>>(handler, "user", "getLevels");
//     }
class ITemplateRequester {
public:
    virtual ~ITemplateRequester() = default;
    virtual std::unique_ptr<ITemplateRequest> GetRequest() = 0;
};

}
