#include "model/net/ExecuteBatchResponse.h"

#include "engine/base/Table.h"

namespace net {

const engine::Table ExecutionBatchResult::kTable =
    engine::Describe<ExecutionBatchResult>("ExecutionBatchResult",
        {
            {"action", &ExecutionBatchResult::action},
            {"success", &ExecutionBatchResult::success},
            {"created_object_id", &ExecutionBatchResult::created_object_id},
            {"data", &ExecutionBatchResult::data},
        });

const engine::Table BatchException::kTable = engine::Describe<BatchException>("BatchException",
    {
        {"Message", &BatchException::Message},
    });

const engine::Table ExecuteBatchResponse::kTable =
    engine::Describe<ExecuteBatchResponse>("ExecuteBatchResponse",
        {
            {"batch_id", &ExecuteBatchResponse::batch_id},
            {"batch", &ExecuteBatchResponse::batch},
            {"exception", &ExecuteBatchResponse::exception},
        });

}
