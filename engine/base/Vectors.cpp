#include "engine/base/Vectors.h"

#include "engine/base/Text.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

namespace engine {

template <int N>
bool VectorForm<N>::Read(std::string_view text, V& value)
{
    V read{};
    int count = 0;
    for (const std::string_view part : Split(text, ' ')) {
        if (part.empty())
            continue;
        float number = 0;
        const char* const end = part.data() + part.size();
        const auto [last, error] = std::from_chars(part.data(), end, number);
        if (error != std::errc() || last != end || !std::isfinite(number) || count == N)
            return false;
        read[count++] = number;
    }
    if (count == 1)
        read = V(read[0]);
    else if (count != N)
        return false;
    value = read;
    return true;
}

template <int N>
std::string VectorForm<N>::Write(const V& value)
{
    std::string text = fmt::format("{}", value[0]);
    for (int i = 1; i < N; ++i)
        text += fmt::format(" {}", value[i]);
    return text;
}

template struct VectorForm<2>;
template struct VectorForm<3>;
template struct VectorForm<4>;

}
