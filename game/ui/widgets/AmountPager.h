#pragma once

#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/TextInput.h"

#include <string>

namespace ui {

// Chooses a number between two limits. Its buttons repeat, faster and faster, while they are held, and the up
// and down keys work on it. The style Stepper brings one:
//     Amount < styles/Stepper + AmountPager OnValueChanged=/:SellPopup.ShowTotal
class AmountPager final : public engine::Component, public engine::ISelect {
public:
    engine::Binding OnValueChanged; // int

    void Init(int minAmount, int maxAmount, int startAmount); // Takes the three as they are.
    int CurrentAmount() const { return _currentAmount; }
    void SetCurrentAmount(int amount);
    int MaxAmount() const { return _maxAmount; }
    void SetMaxAmount(int amount); // Leaves the amount alone and tells nobody.

    void Increase() { SetCurrentAmount(_currentAmount + 1); }
    void Decrease() { SetCurrentAmount(_currentAmount - 1); }
    void ContinousIncrease(bool start) { Hold(start ? 1 : 0); }
    void ContinousDecrease(bool start) { Hold(start ? -1 : 0); }
    void SetToMax() { SetCurrentAmount(_maxAmount); }
    void SetByInput(const std::string& input); // What is no number counts as 0.

    void OnSelect() override { }
    void OnDeselect() override { }
    bool OnKey(const engine::KeyPress& press) override;

    static const engine::Table kTable;

private:
    bool MayStep(int step) const
    {
        return step > 0 ? _currentAmount < _maxAmount : _currentAmount > _minAmount;
    }
    void Hold(int step);
    engine::Routine Repeat(int step);
    void Show();

    engine::Handle<engine::Button> _decreaseButton, _increaseButton;
    engine::Handle<engine::Label> _amountLabel;
    engine::Handle<engine::TextInput> _inputField; // optional
    float _increaseSpeed = 0.1f; // seconds between the first steps
    int _currentAmount = 0, _minAmount = 0, _maxAmount = 0;
};

// Shows how many there are of how many.
class AmountLabel final : public engine::Component {
public:
    int CurrentAmount() const { return _currentAmount; }
    void SetCurrentAmount(int amount);
    int MaxAmount() const { return _maxAmount; }
    void SetMaxAmount(int amount);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _currentAmountText, _maxAmountText;
    int _currentAmount = 0, _maxAmount = 0;
};

}
