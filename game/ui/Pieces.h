#pragma once

#include "engine/base/Colour.h"
#include "engine/base/Handle.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/scene/Object.h"

#include <cstdint>
#include <string>
#include <string_view>

// Helpers for the components that fill cards and rows. One component serves several styles, so a prefab may
// leave out any of its parts: these functions do nothing for a part that is not there.
namespace ui {

class ProgressBar;

// Returns the colour of that name in content/styles/values.txt. An unknown name throws.
engine::Colour StyleColour(std::string_view name);

// Colours a card by what it is worth: "bronze", "silver", "gold", "common", "rare", "epic" or "legendary".
void PaintCard(const engine::Handle<engine::Image>& card, std::string_view worth);

void SetShown(const engine::Handle<engine::Object>& part, bool isShown);
void SetText(const engine::Handle<engine::Label>& label, const std::string& text);

enum class Tone { Normal, Warning };
void SetText(const engine::Handle<engine::Label>& label, const std::string& text, Tone tone);

// An empty name hides the image's object.
void SetIcon(const engine::Handle<engine::Image>& image, const std::string& sprite);

void SetAmount(const engine::Handle<ProgressBar>& bar, int64_t current, int64_t max);

// Returns "3/5".
std::string Fraction(int64_t part, int64_t whole);

}
