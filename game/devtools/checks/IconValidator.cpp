/*
 * Checks that named icons can be found, one list of names after the other. IconValidator builds
 * the lists from the product templates and the icon constants, and gives each to an
 * IconSubValidator. That one looks up one sprite per frame and collects the names of those it
 * misses. Each keeps its own state, so DrawStatus can show progress while the routine is
 * suspended.
 */
#include "devtools/checks/IconValidator.h"

#include "feedback/Icons.h"
#include "model/products/VOProductTemplate.h"
#include "net/Changes.h"
#include "ui/over_world/WorldGUIUtils.h"

namespace devtools {
namespace {

using Elements = std::vector<IconSubValidator::Element>;

// The game would show a stand-in for a skin that it lacks.
Elements ProductIcons()
{
    Elements icons;
    for (const auto& product : core::EnsuredService<net::IChanges>()->Club().Templates->Products->Templates)
        icons.push_back({product->Id.Value(), product->Skin});
    return icons;
}

Elements DefinedIcons()
{
    Elements icons;
    for (const std::string name : feedback::Icons::kAll) {
        // An empty constant names no sprite, so it is not counted as missing.
        if (!name.empty())
            icons.push_back({name, name});
    }
    return icons;
}

}

IconSubValidator::IconSubValidator(std::string validationName, std::vector<Element> elements)
    : _validationName(std::move(validationName))
    , _myObjects(std::move(elements))
{
}

engine::Routine IconSubValidator::StartValidation()
{
    // The results are cleared first, so that a second run does not list the same icon twice.
    _missingIcons.clear();
    _currentValidationState = ValidationState::testing;
    for (const Element& element : _myObjects) {
        _currentStatus = "Testing:" + element.Info;
        if (!ui::IconUtils::GetIcon(element.Sprite))
            _missingIcons.push_back(element.Info);
        // Waiting after each lookup spreads the work and lets _currentStatus be drawn: 200
        // elements take at least 200 frames.
        co_await engine::NextFrame();
    }
    _currentValidationState = _missingIcons.empty() ? ValidationState::success : ValidationState::error;
    co_await engine::NextFrame();
}

void IconSubValidator::DrawStatus() const
{
    if (_currentValidationState == ValidationState::testing) {
        DrawLine(_validationName + ":" + _currentStatus, ValidationStyle::normal);
    } else if (_currentValidationState == ValidationState::success) {
        DrawLine(_validationName + ": success", ValidationStyle::success);
    } else if (_currentValidationState == ValidationState::error) {
        DrawLine(_validationName + ": failed", ValidationStyle::error);
        DrawLine("Missing icons:", ValidationStyle::error);
        for (const std::string& missing : _missingIcons)
            DrawLine("-" + missing, ValidationStyle::error);
    }
}

engine::Routine IconValidator::StartValidation()
{
    // Both sub-validators are added before the first one starts. Their routines use them across
    // frames, and a later emplace_back could move them in memory.
    _iconValidators.clear();
    _iconValidators.emplace_back("Products", ProductIcons());
    _iconValidators.emplace_back("Defined", DefinedIcons());
    // The second list starts only when the first is finished. Until then its state is none, for
    // which DrawStatus draws nothing.
    for (IconSubValidator& validator : _iconValidators)
        co_await validator.StartValidation();
    co_await engine::NextFrame();
}

void IconValidator::DrawStatus() const
{
    DrawLine("Icons:", ValidationStyle::normal);
    for (const IconSubValidator& validator : _iconValidators)
        validator.DrawStatus();
}

}
