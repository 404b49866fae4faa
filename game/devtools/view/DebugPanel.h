#pragma once

#include "devtools/view/DebugPanelDataset.h"
#include "engine/canvas/Label.h"
#include "net/ZeJsonCall.h"
#include "ui/lists/PagedListProvider.h"

#include <deque>
#include <map>
#include <optional>

namespace devtools {

// A row of the panel's list.
class DebugPanelEntry final : public engine::Component {
public:
    void Setup(int requestId);
    void Clear();
    void OnClick();

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _requestLabel, _timeLabel;
    int _id = 0;
};

// Times every request of a development run, and lists the finished ones with their bodies. It records also
// while it is hidden. The button that opens it is seen while the debug view is shown.
class DebugPanel final : public engine::Component {
public:
    static constexpr size_t kMostRequests = 1000; // Older ones are forgotten.

    static inline engine::Handle<DebugPanel> Instance;

    std::string LastResponse;

    void RequestCreated(int id, std::string request);
    // These pass over a request that is not pending.
    void RequestSent(int id) { Stamp(id, &DebugPanelDataset::Senttime); }
    void RequestResponded(int id, std::string response);
    void ParsingStarted(int id) { Stamp(id, &DebugPanelDataset::ParseStartTime); }
    void ParsingEnded(int id);

    const std::deque<DebugPanelDataset>& DoneRequests() const { return _doneRequests; } // the oldest first
    const DebugPanelDataset* FindDone(int id) const; // Returns null when it is not among them.
    DebugPanelDataset GetLastRequest() const; // Returns an empty record when that has been cleared.

    void ToggleActive();
    void OnClear();
    void SetDetails(int id);

    static const engine::Table kTable;

private:
    void Created() override;
    void Update(float seconds) override;

    void OnCallStep(net::CallStep step, const net::WebMessage& message);
    int64_t Now() const;
    DebugPanelDataset* Stamp(int id, int64_t DebugPanelDataset::*time);
    void Refresh(ui::PageChoice page);
    void ShowDetails(const std::vector<std::string>& blocks);

    engine::Handle<engine::Object> _opener, _background;
    engine::Handle<engine::Label> _fpsCounterLabel, _requestQueueLabel, _averageRequestTimeLabel;
    engine::Handle<ui::PagedListConfig> _entryListConfig;
    engine::Handle<ui::ListConfig> _detailTable;
    std::optional<ui::PagedListProvider<int, DebugPanelEntry>> _entryListProvider;

    double _start = 0; // of the panel's clock
    std::map<int, DebugPanelDataset> _pendingRequests; // by id, until they are done
    std::deque<DebugPanelDataset> _doneRequests;
    int _lastRequestId = 0;
    float _deltaTime = 0; // smoothed
    engine::Subscription _steps;
};

}
