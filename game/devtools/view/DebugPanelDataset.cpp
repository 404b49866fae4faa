/*
 * Turns the record of one request into coloured text for the panel's rows and detail blocks.
 * Replies are parsed and written again with indentation, then joined with the request and cut into
 * pieces of limited length. Colours come from one rating function that compares a value with two
 * limits.
 */
#include "devtools/view/DebugPanelDataset.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/text/TextBlock.h"

#include <fmt/format.h>

namespace devtools {
namespace {

// With DetailSplitLenght at 5000, at most 20000 characters of the details are shown.
constexpr size_t kMostBlocks = 4;
constexpr size_t kMostInRow = 200; // bytes of a request; no row is wide enough for more
constexpr const char* kRule = "\n\n\n-----------------------------------------\n\n";

// Walks the value recursively and writes it in the writer's style. Values that are neither objects
// nor lists go through as their own text, without being converted.
void Rewrite(const engine::JsonValue& value, engine::JsonWriter& json)
{
    if (value.GetKind() == engine::JsonValue::Kind::Object) {
        json.BeginObject();
        value.ForEachMember(
            [&](std::string_view key, engine::JsonValue member) { Rewrite(member, json.Key(key)); });
        json.EndObject();
    } else if (value.GetKind() == engine::JsonValue::Kind::List) {
        json.BeginList();
        value.ForEachItem([&](engine::JsonValue item) { Rewrite(item, json); });
        json.EndList();
    } else {
        json.Raw(value.ToText());
    }
}

std::string Indented(const std::string& reply)
{
    // A reply can be empty, for instance when it was withheld from the record, and then it does
    // not reach the parser.
    if (reply.empty())
        return {};
    engine::JsonWriter json(engine::JsonStyle::Indented);
    Rewrite(engine::JsonDocument(reply).Root(), json);
    return json.Take();
}

}

std::string Rated(const std::string& text, double value, double good, double bearable, Ground ground)
{
    constexpr const char* kColours[][2] = {{"green", "#1B6E35"}, {"yellow", "#7A5600"}, {"red", "#B3261E"}};
    // Both limits belong to the better colour: with 250 and 1000, 250 is green, 251 and 1000 are
    // yellow, and 1001 is red.
    const int rank = value <= good ? 0 : value <= bearable ? 1 : 2;
    return fmt::format("<color={}>{}</color>", kColours[rank][ground == Ground::Light], text);
}

std::string DebugPanelDataset::RowText() const
{
    constexpr std::string_view kBatch = R"("method":"executeBatch")", kName = R"("command_name":")";
    std::string command;
    const size_t name = Request.find(kName);
    // The batch marker must come before the command name. A missing marker gives npos, which is
    // less than nothing, so the comparison fails; a missing name needs the second check.
    if (Request.find(kBatch) < name && name != std::string::npos) {
        const size_t start = name + kName.size();
        command = Request.substr(start, Request.find('"', start) - start) + " ";
    }
    return fmt::format("{}: {}{}", Id, command, Request.substr(0, kMostInRow));
}

std::string DebugPanelDataset::RowTimes() const
{
    // The colour leaves out the wait before sending. A request created at 0, sent at 300, answered
    // at 400 and parsed from 410 to 430 shows "300/100/20 ms" in green for 130 ms, while its
    // details are yellow for the total of 430.
    return RatedByTime(fmt::format("{}/{}/{} ms", WaitTimeSpan(), SendTimeSpan(), ParseTimeSpan()),
        static_cast<double>(ProcessTime()));
}

// The head has markup of its own, and the bodies are shown letter for letter. So the text is cut first, and
// each piece of a body is made safe by itself.
std::vector<std::string> DebugPanelDataset::DetailBlocks() const
{
    const std::string head = fmt::format("RequestId: {}\nExecutionTime: ", Id)
        + RatedByTime(fmt::format("{} / {} / {} ms", WaitTimeSpan(), SendTimeSpan(), ParseTimeSpan()),
            static_cast<double>(TotalRequestTime()), Ground::Light);
    // Cutting by code points keeps a character of several bytes from being split between two
    // blocks.
    const std::u32string text = engine::ToCodePoints(
        head + kRule + "Request: \n\n" + Request + kRule + "Response: \n\n" + Indented(Response) + "\n\n");

    std::vector<std::string> blocks;
    for (size_t start = 0; start < text.size() && blocks.size() < kMostBlocks; start += DetailSplitLenght) {
        const std::string piece = engine::ToUtf8(std::u32string_view(text).substr(start, DetailSplitLenght));
        // The head keeps its colour tag, and only what follows it is stripped. It is plain ASCII
        // and far shorter than a block, so its byte length is a valid place to cut the first
        // piece.
        blocks.push_back(start == 0 ? head + engine::WithoutMarkup(piece.substr(head.size()))
                                    : engine::WithoutMarkup(piece));
    }
    if (blocks.size() == kMostBlocks)
        blocks.emplace_back("[...]");
    // The colour is added last, since stripping would remove it, and each block gets its own
    // closing tag because each is shown in a label of its own.
    for (std::string& block : blocks)
        block = "<color=black>" + block + "</color>";
    return blocks;
}

}
