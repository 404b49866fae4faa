#include "model/tasks/VOTaskTemplate.h"

#include "engine/base/Table.h"

namespace tasks {

const engine::Table VOTaskTemplate::kTable = engine::Describe<VOTaskTemplate>("VOTaskTemplate",
    {
        {"_id", &VOTaskTemplate::Id},
        {"conditions", &VOTaskTemplate::Conditions},
        {"accept_info", &VOTaskTemplate::AcceptInfo},
        {"redeem_info", &VOTaskTemplate::RedeemInfo},
        {"time_span_minutes", &VOTaskTemplate::TimeSpanMinutes},
        {"task_type", &VOTaskTemplate::TaskType},
        {"provider", &VOTaskTemplate::Provider},
    });

const engine::Table GetTaskDataResponse::kTable = engine::Describe<GetTaskDataResponse>("GetTaskDataResponse",
    {{"Templates", &GetTaskDataResponse::Templates}, {"Daily", &GetTaskDataResponse::Daily}});

const engine::Table VOAcceptGeneratedTaskInfo::kTable = engine::Describe<VOAcceptGeneratedTaskInfo>(
    "VOAcceptGeneratedTaskInfo", {{"dialogue_id", &VOAcceptGeneratedTaskInfo::DialogueId}});

const engine::Table VORedeemGeneratedTaskInfo::kTable =
    engine::Describe<VORedeemGeneratedTaskInfo>("VORedeemGeneratedTaskInfo",
        {{"actions", &VORedeemGeneratedTaskInfo::Actions},
            {"dialogue_id", &VORedeemGeneratedTaskInfo::DialogueId}});

const engine::Table VOGeneratableTaskTemplate::kTable =
    engine::Describe<VOGeneratableTaskTemplate>("VOGeneratableTaskTemplate",
        {
            {"_id", &VOGeneratableTaskTemplate::Id},
            {"provider_id", &VOGeneratableTaskTemplate::Provider},
            {"priority", &VOGeneratableTaskTemplate::Priority},
            {"pick_conditions", &VOGeneratableTaskTemplate::PickConditions},
            {"accept_info", &VOGeneratableTaskTemplate::AcceptInfo},
            {"redeem_info", &VOGeneratableTaskTemplate::RedeemInfo},
            {"generated_conditions", &VOGeneratableTaskTemplate::GeneratableConditions},
        });

}
