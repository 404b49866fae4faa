#pragma once

#include "core/Localization.h"
#include "engine/canvas/Label.h"

#include <string>
#include <utility>
#include <vector>

namespace ui {

// What run-time values a screen's texts contain, by the names that they have there.
class ILocaTokenProvider {
public:
    virtual ~ILocaTokenProvider() = default;
    virtual core::LocaTokens LocaTokens() const = 0;
};

// A value that is known when the prefab is written, or given by UpdateParams.
struct LocaParameter {
    std::string key;
    std::string defaultValue;

    static const engine::Table kTable;
};

// Shows the text whose key the label beside it was written with:
//     Title < styles/Title + Label Text=team_title + LocalizedLabel
// Names that players chose pass engine::WithoutMarkup before they become values.
class LocalizedLabel final : public engine::Component {
public:
    void RefreshTranslation();
    void UpdateParams(const std::string& key, const std::string& value);

    static const engine::Table kTable;

private:
    void Created() override;
    void Started() override;

    std::vector<LocaParameter> _parameters;
    engine::Handle<ILocaTokenProvider> _tokenProvider; // calls RefreshTranslation when its values change
    engine::Handle<engine::Label> _label;
    std::string _key;
    core::EnsuredService<core::ILocalization> _loca;
};

}
