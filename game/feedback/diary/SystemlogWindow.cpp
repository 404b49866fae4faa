/*
 * Shows the diary as a list that can be narrowed by type. Init makes one box, switched on, for
 * each registered type and lists every entry. After that FilterChanged reads the service and the
 * boxes afresh and hands what is left to Show, which turns the order round and fills the rows. A
 * box does not store its type: the two are matched by position alone.
 */
#include "core/DateUtils.h"
#include "core/Localization.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/Toggle.h"
#include "feedback/diary/Systemlog.h"
#include "ui/BaseWindow.h"
#include "ui/lists/SwipeList.h"

#include <algorithm>

namespace feedback {
namespace {

// One line of the diary.
class SystemlogEntry final : public engine::Component {
public:
    void UpdateComponent(const Entry& entry, const std::string& message)
    {
        // An entry without a time still sets the label, to an empty text, so that no earlier date
        // can stay in it.
        _time->SetText(entry.Time ? core::DateUtils::DateString(entry.Time.DateTime()) : "");
        _message->SetText(message);
    }

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _time, _message;
};

const engine::Table SystemlogEntry::kTable = engine::Describe<SystemlogEntry, engine::Component>(
    "SystemlogEntry", {{"Time", &SystemlogEntry::_time}, {"Message", &SystemlogEntry::_message}});

// The diary, the newest entry first, with a box for each kind of entry.
class SystemlogWindow final : public ui::BaseWindow {
public:
    void FilterChanged()
    {
        const std::vector<std::string> types = _systemlog->Types();
        const std::vector<engine::Toggle*> boxes = _filterGroup->Rows<engine::Toggle>();
        std::vector<engine::Ref<Entry>> entries = _systemlog->Entries();
        std::erase_if(entries, [&](const engine::Ref<Entry>& entry) {
            // The index of a type is also the index of its box: with the types A, B and C, an
            // entry of type B looks at boxes[1]. This needs Types() to give the same list as it
            // did in Init. An entry whose type is not registered has no box and is dropped.
            const auto type = std::ranges::find(types, entry->Type);
            return type == types.end() || !boxes[static_cast<size_t>(type - types.begin())]->IsOn();
        });
        Show(std::move(entries));
    }

    static const engine::Table kTable;

private:
    void Init() override
    {
        BaseWindow::Init();
        _filterGroup->Show<engine::Toggle>(
            _systemlog->Types(), [](engine::Toggle& box, const std::string& type) {
                box.GetObject()
                    .GetBelow<engine::Label>(engine::Inactive::Include)
                    ->SetText(core::Loca::Get("systemlog_filter_" + type));
                // Boxes start on to match the full list shown below.
                box.SetOnSilently(true);
            });
        Show(_systemlog->Entries());
    }

    void Show(std::vector<engine::Ref<Entry>> entries)
    {
        // Both callers pass the order of Entries(), so it is turned round only here.
        std::ranges::reverse(entries);
        _listConfig->Show<SystemlogEntry>(std::move(entries),
            [this](auto& row, auto& entry) { row.UpdateComponent(*entry, _systemlog->GetMessage(*entry)); });
    }

    engine::Handle<ui::ListConfig> _filterGroup;
    engine::Handle<ui::SwipeListConfig> _listConfig;
    core::EnsuredService<ISystemlog> _systemlog;
};

const engine::Table SystemlogWindow::kTable =
    engine::Describe<SystemlogWindow, ui::BaseWindow>("SystemlogWindow",
        {{"FilterGroup", &SystemlogWindow::_filterGroup}, {"ListConfig", &SystemlogWindow::_listConfig}},
        {{"FilterChanged", &SystemlogWindow::FilterChanged}});

}
}
