#include "match_flow/planning/PlayerStatLayout.h"

#include <algorithm>
#include <numeric>
#include <optional>

namespace match_flow {
namespace {

constexpr int kBlockedPenalty = 20, kCollisionPenalty = 100;

bool Overlap(const engine::Box& a, const engine::Box& b) { return !a.Within(b).IsEmpty(); }

// One attempt, in which the panels choose in a given order.
class Configuration {
public:
    Configuration(const std::vector<PlayerStatSlotCollection>& labels,
        const std::vector<engine::Box>& obstacles, const std::vector<size_t>& order)
        : _labels(labels)
        , _obstacles(obstacles)
        , _chosen(labels.size())
    {
        // A choice frees the panel's other slots, which can make slots of its neighbours certain.
        for (bool hasChosen = true; hasChosen;) {
            hasChosen = false;
            for (const size_t label : order)
                hasChosen |= !_chosen[label] && (_chosen[label] = CertainSlot(label));
        }
        for (const size_t label : order) {
            if (!_chosen[label])
                _chosen[label] = BestAvailableSlot(label);
        }
    }

    int Score() const
    {
        int score = 0;
        for (size_t label = 0; label < _labels.size(); ++label)
            score += Worth(label, *_chosen[label]);
        return score;
    }

    std::vector<size_t> Slots() const
    {
        std::vector<size_t> slots;
        for (const std::optional<size_t>& slot : _chosen)
            slots.push_back(*slot);
        return slots;
    }

private:
    int Obstacles(const engine::Box& area) const
    {
        return static_cast<int>(
            std::ranges::count_if(_obstacles, [&](auto& other) { return Overlap(area, other); }));
    }

    // Returns whether another panel stands there, or might still want to.
    bool IsContested(size_t label, const engine::Box& area) const
    {
        for (size_t other = 0; other < _labels.size(); ++other) {
            for (size_t slot = 0; other != label && slot < _labels[other].size(); ++slot) {
                const engine::Box& theirs = _labels[other][slot].Area;
                if (Overlap(area, theirs)
                    && (_chosen[other] ? slot == _chosen[other] : Obstacles(theirs) == 0))
                    return true;
            }
        }
        return false;
    }

    std::optional<size_t> CertainSlot(size_t label) const
    {
        for (size_t slot = 0; slot < _labels[label].size(); ++slot) {
            const engine::Box& area = _labels[label][slot].Area;
            if (Obstacles(area) == 0 && !IsContested(label, area))
                return slot;
        }
        return {};
    }

    size_t BestAvailableSlot(size_t label) const
    {
        size_t best = 0;
        for (size_t slot = 1; slot < _labels[label].size(); ++slot) {
            if (Worth(label, slot) > Worth(label, best))
                best = slot;
        }
        return best;
    }

    int Worth(size_t label, size_t slot) const
    {
        const auto& [area, priority] = _labels[label][slot];
        int worth = priority - kBlockedPenalty * Obstacles(area);
        for (size_t other = 0; other < _labels.size(); ++other) {
            if (other != label && _chosen[other] && Overlap(area, _labels[other][*_chosen[other]].Area))
                worth -= kCollisionPenalty;
        }
        return worth;
    }

    const std::vector<PlayerStatSlotCollection>& _labels;
    const std::vector<engine::Box>& _obstacles;
    std::vector<std::optional<size_t>> _chosen;
};

}

std::vector<size_t> AssignStatSlots(
    const std::vector<PlayerStatSlotCollection>& labels, const std::vector<engine::Box>& obstacles)
{
    std::vector<size_t> collected(labels.size());
    std::iota(collected.begin(), collected.end(), 0);
    std::vector<size_t> reversed(collected.rbegin(), collected.rend()), downwards = collected,
                                                                        rightwards = collected;
    std::ranges::stable_sort(
        downwards, std::greater(), [&](size_t label) { return labels[label][0].Area.Top; });
    std::ranges::stable_sort(
        rightwards, std::less(), [&](size_t label) { return labels[label][0].Area.Left; });

    std::optional<int> bestScore;
    std::vector<size_t> best;
    for (const std::vector<size_t>& order : {collected, reversed, downwards, rightwards}) {
        const Configuration configuration(labels, obstacles, order);
        if (const int score = configuration.Score(); !bestScore || score > *bestScore) {
            bestScore = score;
            best = configuration.Slots();
        }
    }
    return best;
}

}
