#pragma once

#include "devtools/checks/IValidation.h"

#include <vector>

namespace devtools {

// Looks for the sprites of one list of things, one in each frame.
class IconSubValidator final : public IValidation {
public:
    struct Element {
        std::string Info; // how the list of missing icons names it
        std::string Sprite;
    };

    IconSubValidator(std::string validationName, std::vector<Element> elements);

    engine::Routine StartValidation() override;
    void DrawStatus() const override;

private:
    std::string _validationName;
    std::vector<Element> _myObjects;
    ValidationState _currentValidationState = ValidationState::none;
    std::string _currentStatus;
    std::vector<std::string> _missingIcons;
};

// Checks that every product and every constant of feedback::Icons has its picture.
class IconValidator final : public IValidation {
public:
    engine::Routine StartValidation() override;
    void DrawStatus() const override;

private:
    std::vector<IconSubValidator> _iconValidators;
};

}
