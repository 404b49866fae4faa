/*
 * Follows each network call through its steps and shows timings, bodies and frame rate in a panel.
 * Records wait in a map of pending requests, where each step stamps a time by request id, and the
 * end of parsing moves them to the list of finished ones. The paged list is given only ids, and
 * its rows fetch their records through the panel's static instance. Recording goes on while the
 * panel is hidden, but its display is refreshed only while the background is active.
 */
#include "devtools/view/DebugPanel.h"

#include "app/Launch.h"
#include "devtools/view/DebugView.h"
#include "engine/base/Text.h"

#include <fmt/format.h>

#include <cmath>

namespace devtools {
const engine::Table DebugPanelEntry::kTable =
    engine::Describe<DebugPanelEntry, engine::Component>("DebugPanelEntry",
        {
            {"RequestLabel", &DebugPanelEntry::_requestLabel},
            {"TimeLabel", &DebugPanelEntry::_timeLabel},
        },
        {{"OnClick", &DebugPanelEntry::OnClick}});

void DebugPanelEntry::Setup(int requestId)
{
    // The id must belong to a finished request, for the result of the lookup is not checked here.
    // Refresh passes only such ids to the list.
    const DebugPanelDataset& record = *DebugPanel::Instance->FindDone(requestId);
    _id = requestId;
    _timeLabel->SetText(record.RowTimes());
    _requestLabel->SetText(record.RowText());
}

void DebugPanelEntry::Clear()
{
    // No record is looked up for an empty row. Its id of 0 makes a click do nothing as long as no
    // finished request has that id.
    _id = 0;
    _timeLabel->SetText("");
    _requestLabel->SetText("");
}

void DebugPanelEntry::OnClick() { DebugPanel::Instance->SetDetails(_id); }

const engine::Table DebugPanel::kTable = engine::Describe<DebugPanel, engine::Component>("DebugPanel",
    {
        {"Opener", &DebugPanel::_opener},
        {"Background", &DebugPanel::_background},
        {"FpsCounterLabel", &DebugPanel::_fpsCounterLabel},
        {"RequestQueueLabel", &DebugPanel::_requestQueueLabel},
        {"AverageRequestTimeLabel", &DebugPanel::_averageRequestTimeLabel},
        {"EntryListConfig", &DebugPanel::_entryListConfig},
        {"DetailTable", &DebugPanel::_detailTable},
    },
    {
        {"ToggleActive", &DebugPanel::ToggleActive},
        {"OnClear", &DebugPanel::OnClear},
    });

void DebugPanel::Created()
{
    Instance = this;
    _start = engine::Clock::Current().Seconds();
    _steps = net::OnCallStep().Subscribe(
        [this](net::CallStep step, const net::WebMessage& message) { OnCallStep(step, message); });
    _entryListProvider.emplace(_entryListConfig);
    _entryListProvider->UpdateDelegate = [](DebugPanelEntry& row, int id) { row.Setup(id); };
    _entryListProvider->ResetDelegate = [](DebugPanelEntry& row) { row.Clear(); };
}

// The reply to a request that carries a secret is left out as its parameters are.
void DebugPanel::OnCallStep(net::CallStep step, const net::WebMessage& message)
{
    switch (step) {
    case net::CallStep::RequestCreated:
        return RequestCreated(message.requestId, message.LoggedData());
    case net::CallStep::Sent:
        return RequestSent(message.requestId);
    case net::CallStep::Answered:
        // This is set before the record is looked up, so it holds the latest reply even if that
        // request is no longer pending.
        LastResponse = message.Logged == net::Logged::WithParameters ? message.result : "";
        return RequestResponded(message.requestId, LastResponse);
    case net::CallStep::ParsingStarted:
        return ParsingStarted(message.requestId);
    case net::CallStep::ParsingEnded:
        return ParsingEnded(message.requestId);
    }
}

// Milliseconds since Created ran, rounded to the nearest whole one.
int64_t DebugPanel::Now() const { return std::llround((engine::Clock::Current().Seconds() - _start) * 1000); }

// The member pointer picks which time to set, so all later steps share one lookup. The returned
// record stays valid only until it leaves the pending map.
DebugPanelDataset* DebugPanel::Stamp(int id, int64_t DebugPanelDataset::*time)
{
    const auto pending = _pendingRequests.find(id);
    if (pending == _pendingRequests.end())
        return nullptr;
    pending->second.*time = Now();
    return &pending->second;
}

void DebugPanel::RequestCreated(int id, std::string request)
{
    _pendingRequests[id] = {.Id = id, .Request = std::move(request), .initTime = Now()};
    _lastRequestId = id;
    // The map is ordered by id, so the lowest id is dropped, which is the oldest request if ids
    // rise. Later steps of a dropped request find no record and are ignored.
    if (_pendingRequests.size() > kMostRequests)
        _pendingRequests.erase(_pendingRequests.begin());
}

void DebugPanel::RequestResponded(int id, std::string response)
{
    if (DebugPanelDataset* const record = Stamp(id, &DebugPanelDataset::ResposeTime))
        record->Response = std::move(response);
}

void DebugPanel::ParsingEnded(int id)
{
    if (!Stamp(id, &DebugPanelDataset::ParseEndTime))
        return;
    // The stamp has to come first, because it finds pending records only. Extracting the node then
    // lets the record move over without copying its bodies.
    _doneRequests.push_back(std::move(_pendingRequests.extract(id).mapped()));
    if (_doneRequests.size() > kMostRequests)
        _doneRequests.pop_front();
    Refresh(ui::PageChoice::Keep);
}

const DebugPanelDataset* DebugPanel::FindDone(int id) const
{
    const auto found = std::ranges::find(_doneRequests, id, &DebugPanelDataset::Id);
    return found == _doneRequests.end() ? nullptr : &*found;
}

DebugPanelDataset DebugPanel::GetLastRequest() const
{
    // The last request may still be running, so the pending ones are searched before the finished
    // ones. The caller gets a copy, which later stamps do not touch.
    if (const auto pending = _pendingRequests.find(_lastRequestId); pending != _pendingRequests.end())
        return pending->second;
    const DebugPanelDataset* const done = FindDone(_lastRequestId);
    return done ? *done : DebugPanelDataset();
}

void DebugPanel::ToggleActive()
{
    // The background is switched before the refresh, since Refresh returns early while it is
    // inactive. The jump to the last page then shows the newest requests, which are at the end.
    _background->SetActive(!_background->IsActiveSelf());
    if (!_background->IsActiveSelf())
        return;
    Refresh(ui::PageChoice::First);
    _entryListProvider->JumpToPage(_entryListProvider->PageCount() - 1);
}

void DebugPanel::OnClear()
{
    // Pending requests are kept, and appear in the list when they finish.
    _doneRequests.clear();
    ShowDetails({});
    Refresh(ui::PageChoice::First);
}

void DebugPanel::SetDetails(int id)
{
    // For an unknown id the details stay as they are.
    if (const DebugPanelDataset* const record = FindDone(id))
        ShowDetails(record->DetailBlocks());
}

void DebugPanel::ShowDetails(const std::vector<std::string>& blocks)
{
    _detailTable->Show<engine::Label>(blocks, [](auto& label, auto& block) { label.SetText(block); });
}

void DebugPanel::Refresh(ui::PageChoice page)
{
    if (!_background->IsActive())
        return;
    std::vector<int> ids;
    double sum = 0;
    for (const DebugPanelDataset& record : _doneRequests) {
        ids.push_back(record.Id);
        sum += static_cast<double>(record.TotalRequestTime());
    }
    // With no requests the average is 0, which avoids a division by zero. Totals of 200 and 400 ms
    // give 300, shown in yellow.
    const double average = ids.empty() ? 0 : sum / static_cast<double>(ids.size());
    _averageRequestTimeLabel->SetText(
        RatedByTime(fmt::format("Average Request Time: {:.3f} ms", average), average));
    _entryListProvider->UpdateData(std::move(ids), page);
}

void DebugPanel::Update(float seconds)
{
    // This stands before the early return because the opener must also be updated while the panel
    // is closed.
    _opener->SetActive(DebugView::IsShown() && !_background->IsActiveSelf());
    if (!_background->IsActive())
        return;
    // Each frame moves the average a tenth of the way to the new time. After a steady 0.02 s, one
    // frame of 0.12 s gives 0.03 s, so the label falls to 33 and not to 8.
    _deltaTime += (seconds - _deltaTime) * 0.1f;
    const int fps = _deltaTime > 0 ? engine::ToInt32(std::round(1 / _deltaTime)) : 0;
    const int target = app::Launch::Current.FramesPerSecond;
    // With a target of 60, more than 45 is green, more than 30 is yellow, and 30 or less is red.
    const char* const colour = fps > 0.75 * target ? "green" : fps > 0.5 * target ? "yellow" : "red";
    _fpsCounterLabel->SetText(fmt::format("<color={}>FPS: {}</color>", colour, fps));
    const size_t pending = _pendingRequests.size();
    _requestQueueLabel->SetText(
        Rated(fmt::format("Pending Requests: {}", pending), static_cast<double>(pending), 1, 4));
}

}
