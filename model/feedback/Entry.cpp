#include "model/feedback/Entry.h"

#include "engine/base/Table.h"
#include "model/Club.h"

namespace feedback {
namespace {

constexpr ptrdiff_t kMostEntries = 200;

}

const engine::Table Entry::kTable = engine::Describe<Entry>("Entry",
    {
        {"time", &Entry::Time},
        {"type", &Entry::Type},
        {"data", &Entry::JsonData},
    });

void AddEntry(model::Club& club, const std::string& type, const std::string& json)
{
    std::vector<engine::Ref<Entry>>& diary = club.User->Systemlog;
    diary.push_back(engine::MakeRef<Entry>(Entry{club.Now, type, {json}}));
    if (std::ssize(diary) > kMostEntries)
        diary.erase(diary.begin(), diary.end() - kMostEntries);
}

}
