#pragma once

#include "engine/base/Values.h"

#include <optional>
#include <string>
#include <vector>

namespace net {

// The server's answer to one command of a batch.
struct ExecutionBatchResult {
    std::string action;
    bool success = false;
    std::string created_object_id;
    engine::JsonText data; // what the command asked for

    static const engine::Table kTable;
};

struct BatchException {
    std::string Message;

    static const engine::Table kTable;
};

// The server's answer to a batch: one result for each entry, in the order of the entries.
struct ExecuteBatchResponse {
    std::string batch_id; // as it was sent
    std::vector<ExecutionBatchResult> batch;
    std::optional<BatchException> exception;

    static const engine::Table kTable;
};

}
