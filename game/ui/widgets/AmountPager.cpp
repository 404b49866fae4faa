#include "ui/widgets/AmountPager.h"

#include <algorithm>
#include <cstdlib>

namespace ui {

const engine::Table AmountPager::kTable = engine::Describe<AmountPager, engine::Component>("AmountPager",
    {
        {"OnValueChanged", &AmountPager::OnValueChanged},
        {"DecreaseButton", &AmountPager::_decreaseButton},
        {"IncreaseButton", &AmountPager::_increaseButton},
        {"AmountLabel", &AmountPager::_amountLabel},
        {"InputField", &AmountPager::_inputField},
        {"IncreaseSpeed", &AmountPager::_increaseSpeed},
    },
    {
        {"Increase", &AmountPager::Increase},
        {"Decrease", &AmountPager::Decrease},
        {"ContinousIncrease", &AmountPager::ContinousIncrease},
        {"ContinousDecrease", &AmountPager::ContinousDecrease},
        {"SetToMax", &AmountPager::SetToMax},
        {"SetByInput", &AmountPager::SetByInput},
    });

const engine::Table AmountLabel::kTable = engine::Describe<AmountLabel, engine::Component>("AmountLabel",
    {{"CurrentAmountText", &AmountLabel::_currentAmountText},
        {"MaxAmountText", &AmountLabel::_maxAmountText}});

void AmountPager::Init(int minAmount, int maxAmount, int startAmount)
{
    _minAmount = minAmount;
    _maxAmount = maxAmount;
    SetCurrentAmount(startAmount);
}

void AmountPager::SetCurrentAmount(int amount)
{
    _currentAmount = amount;
    Show();
    OnValueChanged(amount);
}

void AmountPager::SetMaxAmount(int amount)
{
    _maxAmount = amount;
    Show();
}

void AmountPager::SetByInput(const std::string& input)
{
    char* end = nullptr;
    const long long typed =
        std::strtoll(input.c_str(), &end, 10); // It saturates where the number is too large.
    const long long number = *end == '\0' ? typed : 0;
    SetCurrentAmount(
        static_cast<int>(std::clamp<long long>(number, _minAmount, std::max(_minAmount, _maxAmount))));
}

bool AmountPager::OnKey(const engine::KeyPress& press)
{
    if (press.Key != engine::Key::Up && press.Key != engine::Key::Down)
        return false;
    const int step = press.Key == engine::Key::Up ? 1 : -1;
    if (MayStep(step))
        SetCurrentAmount(_currentAmount + step);
    return true;
}

void AmountPager::Hold(int step)
{
    StopAllRoutines();
    if (step != 0)
        StartRoutine(Repeat(step));
}

engine::Routine AmountPager::Repeat(int step)
{
    for (float factor = 1; MayStep(step);) {
        SetCurrentAmount(_currentAmount + step);
        factor = std::max(factor * 0.9f, 0.15f);
        co_await engine::Seconds(_increaseSpeed * factor);
    }
}

void AmountPager::Show()
{
    const std::string text = std::to_string(_currentAmount);
    if (_amountLabel)
        _amountLabel->SetText(text);
    if (_inputField)
        _inputField->SetText(text);
    _decreaseButton->SetInteractable(MayStep(-1));
    _increaseButton->SetInteractable(MayStep(1));
}

void AmountLabel::SetCurrentAmount(int amount)
{
    _currentAmount = amount;
    _currentAmountText->SetText(std::to_string(amount));
}

void AmountLabel::SetMaxAmount(int amount)
{
    _maxAmount = amount;
    _maxAmountText->SetText(std::to_string(amount));
}

}
