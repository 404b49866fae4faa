#pragma once

#include "core/MessageBus.h"
#include "model/triggers/VOCondition.h"

#include <string>
#include <vector>

namespace net {
class IChanges;
}

namespace triggers {

// Follows one condition of a template for its owner, such as a trigger. While it is registered it listens to
// the game; afterwards it keeps what it has counted.
class Condition {
public:
    explicit Condition(engine::Ref<const VOCondition> condition);
    Condition(const Condition&) = delete;

    engine::Event<> OnFullfilled; // It is raised whenever the condition was not fulfilled and now is.
    engine::Event<> OnProgressChanged; // It is not raised for a change beyond the target.

    void Register(); // A start count that was taken before stays.
    void DeRegister() { _tokens.clear(); }
    void StopAtTarget(); // From now on it stands at its target, whatever the club does.

    const VOCondition& Template() const { return *_template; }
    int Target() const { return _template->EffectiveTarget(); }
    bool Fulfilled() const { return _fulfilled; }
    int Progress() const; // Returns the count without its start count.
    int ShownProgress() const; // Returns the same, kept between 0 and the target.
    void SetProgress(int count); // The count includes its start count.
    std::string ToString() const; // Returns a line such as "MatchesWonCondition:Progress:2/5 open".

private:
    void ListenToEvents();
    void RefreshProgress();
    template <class M, class F>
    void On(F handler);
    template <class M, class F>
    void Count(F counts);

    const engine::Ref<const VOCondition> _template;
    core::EnsuredService<core::IMessageBus> _bus;
    core::EnsuredService<net::IChanges> _changes;
    std::vector<engine::Subscription> _tokens;
    int _startCount;
    int _progress = 0;
    bool _fulfilled = false;
};

}
