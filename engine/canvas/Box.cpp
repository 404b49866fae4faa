#include "engine/canvas/Box.h"

#include "engine/base/Text.h"
#include "engine/base/Vectors.h"

#include <optional>
#include <vector>

namespace engine {
namespace {

std::vector<std::string_view> Words(std::string_view text)
{
    std::vector<std::string_view> words = Split(text, ' ');
    std::erase(words, std::string_view());
    return words;
}

}

bool Form<Edges>::Read(std::string_view text, Edges& value)
{
    const size_t count = Words(text).size();
    if (count <= 2) {
        glm::vec2 sides{0};
        if (!Form<glm::vec2>::Read(text, sides))
            return false;
        value = {sides.x, sides.y, sides.x, sides.y};
        return true;
    }
    glm::vec4 all{0};
    if (!Form<glm::vec4>::Read(text, all))
        return false;
    value = {all.x, all.y, all.z, all.w};
    return true;
}

std::string Form<Edges>::Write(const Edges& value)
{
    return Form<glm::vec4>::Write({value.Left, value.Top, value.Right, value.Bottom});
}

bool Form<Anchors>::Read(std::string_view text, Anchors& value)
{
    const std::vector<std::string_view> words = Words(text);
    glm::vec4 numbers{0};
    if (words.size() == 4 && Form<glm::vec4>::Read(text, numbers)) {
        value = {{numbers.x, numbers.y}, {numbers.z, numbers.w}};
        return true;
    }
    std::optional<float> x, y;
    bool middle = false;
    for (const std::string_view word : words) {
        if (word == "left" || word == "right")
            x = word == "left" ? 0.0f : 1.0f;
        else if (word == "bottom" || word == "top")
            y = word == "bottom" ? 0.0f : 1.0f;
        else if (word == "center")
            middle = true;
        else if (word != "fill")
            return false;
    }
    if (middle) {
        x = x.value_or(0.5f);
        y = y.value_or(0.5f);
    }
    value = {{x.value_or(0), y.value_or(0)}, {x.value_or(1), y.value_or(1)}};
    return !words.empty();
}

std::string Form<Anchors>::Write(const Anchors& value)
{
    return Form<glm::vec4>::Write({value.Min.x, value.Min.y, value.Max.x, value.Max.y});
}

}
