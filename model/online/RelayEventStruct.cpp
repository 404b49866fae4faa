#include "model/online/RelayEventStruct.h"

#include "engine/base/Table.h"
#include "model/net/WebMessagePostData.h"

#include <fmt/format.h>

namespace online {

const engine::Table RelayEventStruct::kTable = engine::Describe<RelayEventStruct>("RelayEventStruct",
    {
        {"EventCode", &RelayEventStruct::EventCode},
        {"id", &RelayEventStruct::Id},
        {"content", &RelayEventStruct::Content},
        {"SenderId", &RelayEventStruct::SenderId},
        {"UserId", &RelayEventStruct::UserId},
    });

std::optional<int> RelayEventStruct::Number() const
{
    int number = 0;
    if (!engine::ReadText(*engine::ValueTypeOf<int>(), Content.Text, &number))
        return {};
    return number;
}

std::optional<std::string> RelayEventStruct::Text() const
{
    if (!Content.Text.starts_with('"'))
        return {};
    return engine::FromJson<std::string>(Content.Text);
}

RelayEventStruct NoticeOf(EventCode result)
{
    return {.EventCode = EventCode::Notice,
        .Content = net::JsonOf(fmt::format("ResultCode='{}'", static_cast<int>(result)))};
}

}
