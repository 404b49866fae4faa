#include "model/net/WebError.h"

#include "engine/base/Table.h"

namespace net {

const engine::Table WebError::kTable = engine::Describe<WebError>("WebError",
    {
        {"message", &WebError::message},
        {"code", &WebError::code},
        {"data", &WebError::data},
    });

}
