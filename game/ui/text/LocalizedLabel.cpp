#include "ui/text/LocalizedLabel.h"

#include "engine/scene/Object.h"

#include <algorithm>

namespace ui {

const engine::Table LocaParameter::kTable = engine::Describe<LocaParameter>(
    "LocaParameter", {{"key", &LocaParameter::key}, {"defaultValue", &LocaParameter::defaultValue}});

const engine::Table LocalizedLabel::kTable =
    engine::Describe<LocalizedLabel, engine::Component>("LocalizedLabel",
        {
            {"Parameters", &LocalizedLabel::_parameters},
            {"tokenProvider", &LocalizedLabel::_tokenProvider},
        },
        {
            {"RefreshTranslation", &LocalizedLabel::RefreshTranslation},
        });

void LocalizedLabel::Created()
{
    _label = GetObject().Get<engine::Label>();
    _key = _label->Text();
    if (_loca.Ensured())
        _label->SetText(""); // nobody reads keys while the texts are on their way
    if (!_tokenProvider)
        RefreshTranslation();
}

// The screen knows its values only once it is shown.
void LocalizedLabel::Started()
{
    if (_tokenProvider)
        RefreshTranslation();
}

void LocalizedLabel::RefreshTranslation()
{
    if (!_loca.Ensured())
        return;
    core::LocaTokens tokens = _tokenProvider ? _tokenProvider->LocaTokens() : core::LocaTokens();
    for (const LocaParameter& parameter : _parameters)
        tokens.emplace_back(parameter.key, parameter.defaultValue);
    _loca->GetStringLazyInit(
        [label = _label](const std::string& text) {
            if (label)
                label->SetText(text);
        },
        _key, tokens);
}

void LocalizedLabel::UpdateParams(const std::string& key, const std::string& value)
{
    const auto found = std::ranges::find(_parameters, key, &LocaParameter::key);
    if (found == _parameters.end())
        _parameters.push_back({key, value});
    else
        found->defaultValue = value;
    RefreshTranslation();
}

}
