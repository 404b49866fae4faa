#include "engine/base/Handle.h"

namespace engine {

std::vector<HandleBase::Life> HandleBase::_lives{{nullptr, 0}}; // slot 0 is nobody's
std::vector<uint32_t> HandleBase::_free;

Living::Living()
{
    static uint64_t lastId = 0;
    _id = ++lastId;
    if (HandleBase::_free.empty()) {
        _slot = static_cast<uint32_t>(HandleBase::_lives.size());
        HandleBase::_lives.push_back({this, 1});
        return;
    }
    _slot = HandleBase::_free.back();
    HandleBase::_free.pop_back();
    HandleBase::_lives[_slot].living = this;
}

Living::~Living() { EndLife(); }

void Living::EndLife()
{
    if (!_slot)
        return;
    HandleBase::Life& life = HandleBase::_lives[_slot];
    life.living = nullptr;
    life.turn += 1;
    HandleBase::_free.push_back(_slot);
    _slot = 0;
}

HandleBase::HandleBase(const void* part, const Living* living)
{
    if (!living || !living->_slot)
        return;
    _part = const_cast<void*>(part);
    _slot = living->_slot;
    _turn = _lives[_slot].turn;
}

std::vector<Living*> HandleBase::All()
{
    std::vector<Living*> all;
    for (const Life& life : _lives) {
        if (life.living)
            all.push_back(life.living);
    }
    return all;
}

}
