#include "engine/base/Handle.h"

#include "engine/base/Table.h"

#include <fmt/format.h>

namespace engine {
namespace {

constexpr uintptr_t kLargestOwner = 1 << 14; // bytes

}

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

void HandleBase::ThrowEmpty(const std::type_info& type) const
{
    for (const Living* const owner : All()) {
        const uintptr_t offset =
            reinterpret_cast<uintptr_t>(this) - reinterpret_cast<uintptr_t>(dynamic_cast<const void*>(owner));
        const Table* const table = offset < kLargestOwner ? Table::Find(typeid(*owner)) : nullptr;
        if (!table)
            continue;
        for (const Field& field : table->AllFields()) {
            if (field.Offset == offset) {
                throw NullReference(
                    fmt::format("{}: the field '{}' of {} {}", owner->Whereabouts(), field.Key, table->Name,
                        _slot ? "names something that is gone" : "was not set in the prefab"));
            }
        }
    }
    ThrowNull(type.name());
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
