#pragma once

#include "engine/base/Ref.h"

#include <map>
#include <string>

namespace engine {

// Returns the assets of a kind that stay loaded once they were used, by name. Only the game's thread uses it.
template <class T>
std::map<std::string, Ref<T>>& KeptAssets()
{
    static std::map<std::string, Ref<T>> assets;
    return assets;
}

// Forgets those that nobody else holds. They are read again at their next use.
template <class T>
void UnloadUnused()
{
    std::erase_if(KeptAssets<T>(), [](const auto& kept) { return kept.second.Shared().use_count() <= 1; });
}

}
