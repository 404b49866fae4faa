#include "engine/draw/Paint.h"

#include <algorithm>

namespace engine {
namespace {

std::vector<Painted*>& Entries()
{
    static std::vector<Painted*> entries;
    return entries;
}

}

PaintedEntry::PaintedEntry(Painted& painted)
    : _painted(painted)
{
    Entries().push_back(&painted);
}

PaintedEntry::~PaintedEntry() { std::erase(Entries(), &_painted); }

const std::vector<Painted*>& PaintedEntry::All() { return Entries(); }

}
