#pragma once

#include "core/measuring/PeakMeter.h"
#include "core/measuring/Profiler.h"

#include <unordered_map>

namespace core {

// Keeps a tree of the tags. A push at the top forgets the other tags there. Once its tags are known, pushing
// and popping allocate nothing.
class DefaultProfiler final : public IProfiler {
public:
    double Pop() override;
    void Push(std::string_view tag) override;
    std::vector<ProfileRecord> Records() const override;
    // Tags that are pushed from now on begin with no figures. Those that are open stay open, and the records
    // of the last tree are listed until the next push at the top.
    void ResetAll() override { _accus.clear(); }

    // Returns at least six digits, the last three of them set apart: "001 234".
    static std::string MicrosecsToString(int64_t microsecs);

private:
    struct Accu {
        bool Fresh = false;
        std::string Tag;
        SeriesMeter Times;
        double StartSeconds = 0;
        std::vector<engine::Ref<Accu>> Children; // in the order of their first pushes

        void MarkStale();
        void ListChildren(int depth, std::vector<ProfileRecord>& records) const;
    };

    std::unordered_map<std::string, engine::Ref<Accu>> _accus; // by their whole tags
    Accu _root{.Tag = "ROOT"};
    std::vector<engine::Ref<Accu>> _open; // The innermost is the last.
    std::string _fullTag; // Push puts the tag together here.
};

}
