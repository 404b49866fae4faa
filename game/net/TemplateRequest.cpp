#include "net/TemplateRequest.h"

#include "engine/base/Json.h"
#include "net/ZeJsonCall.h"

namespace net {

SetRequest::SetRequest(TemplateSetName name, const engine::ValueType& type, void* set, Received received)
    : ITemplateRequest(std::move(name))
    , _type(type)
    , _set(set)
    , _received(std::move(received))
{
}

void SetRequest::TryLoadFromCache(ITemplateCache& cache)
{
    Name.LoadedFromCache = cache.Load(Name.method, _type, _set);
}

void SetRequest::ProcessResult(const engine::JsonText& reply, core::Service<ITemplateCache> cache)
{
    if (!Name.LoadedFromCache)
        ReadReply([&] { engine::ReadJson(reply.Text, _type, _set, engine::Existing::Replace); });
    if (_received)
        _received(Name.LoadedFromCache ? LoadedFrom::Cache : LoadedFrom::Server);
    if (!Name.LoadedFromCache && cache)
        cache->Store(Name.method, _type, _set);
}

}
