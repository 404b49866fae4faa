/*
 * Polls the watched targets, and turns a removal asked for during a pass into a mark that Update
 * acts on after its own pass.
 */
#include "core/measuring/Watcher.h"

namespace core {

void Watcher::Evaluate(const std::vector<Target>& targets)
{
    // The flag is put back also when a handler throws.
    struct Restore {
        bool& Flag;
        bool Before;
        ~Restore() { Flag = Before; }
    } const restore{_updating, std::exchange(_updating, true)};

    for (const Target& target : targets)
        target->Evaluate();
}

void Watcher::Update()
{
    // The pass runs over a copy, because a handler may call Watch, whose push_back could
    // reallocate _targets under the loop.
    Evaluate(std::vector(_targets));
    std::erase_if(_targets, [](const Target& target) { return target->IsToBeRemoved(); });
}

void Watcher::Remove(const Target& target, bool evalFirst)
{
    if (_updating) {
        target->RemoveLater();
        return;
    }
    if (evalFirst)
        Evaluate({target});
    std::erase(_targets, target);
}

}
