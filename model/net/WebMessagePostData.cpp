#include "model/net/WebMessagePostData.h"

#include "engine/base/Table.h"

namespace net {

const engine::Table WebMessagePostData::kTable = engine::Describe<WebMessagePostData>("WebMessagePostData",
    {
        {"source", &WebMessagePostData::source},
        {"method", &WebMessagePostData::method},
        {"params", &WebMessagePostData::params},
        {"id", &WebMessagePostData::id},
        {"resend", &WebMessagePostData::resend},
    });

const engine::Table JsonRpcResponse::kTable = engine::Describe<JsonRpcResponse>("JsonRpcResponse",
    {
        {"error", &JsonRpcResponse::error},
        {"result", &JsonRpcResponse::result},
    });

}
