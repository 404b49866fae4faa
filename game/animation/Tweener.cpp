#include "animation/Tweener.h"

#include <array>
#include <utility>

namespace animation {
namespace {

template <size_t... Values>
constexpr std::array<Ease, sizeof...(Values)> AllCurves(std::index_sequence<Values...>)
{
    return {&Tweener::Curve<static_cast<TweenerFunction>(Values)>...};
}

constexpr std::array kCurves = AllCurves(std::make_index_sequence<41>());

}

Ease Tweener::GetTweener(TweenerFunction function)
{
    const size_t place = static_cast<size_t>(function);
    return place < kCurves.size() ? kCurves[place] : Linear;
}

}
