#include "club/league/LeagueViewModel.h"

#include "core/Localization.h"
#include "engine/base/Text.h"
#include "engine/movement/Tween.h"
#include "feedback/sound/Sounds.h"
#include "triggers/ActionDisplay.h"
#include "triggers/ActionViewModel.h"
#include "ui/Pieces.h"
#include "ui/lists/ListProvider.h"
#include "ui/widgets/ProgressBar.h"

#include <cstdio>
#include <utility>

namespace club {
namespace {

using core::Loca;

constexpr size_t kLastResults = 5;
constexpr float kGlowSeconds = 0.4f;

constexpr engine::Colour Rgb(float red, float green, float blue, float alpha = 1)
{
    return {red / 255, green / 255, blue / 255, alpha};
}

struct ThresholdLook {
    engine::Colour Bar, Unreached, Reached;
    float Fill, FillFromHold; // where the bar passes it; the second in a league whose lowest is Hold
    float Shortening; // of the bar, in a league whose lowest threshold it is
};

const ThresholdLook& LookOf(LeagueThresholdType type)
{
    static constexpr ThresholdLook kLooks[] = {
        {Rgb(237, 169, 3), Rgb(17, 212, 196, 0.35f), Rgb(255, 180, 0), 0.87825f, 0.82862f, 0.8577f},
        {Rgb(228, 125, 9), Rgb(60, 157, 168, 0.35f), Rgb(255, 133, 0), 0.5925f, 0.4261f, 0.5741f},
        {Rgb(239, 85, 10), Rgb(255, 93, 0, 0.35f), Rgb(123, 47, 11), 0.30352f, 0, 0.2875f},
        {Rgb(120, 14, 14), Rgb(202, 0, 3, 0.35f), Rgb(131, 16, 19), 0, 0, 0},
    };
    return kLooks[static_cast<size_t>(type)];
}

}

std::string KeyOf(LeagueThresholdType type) { return engine::ToLower(engine::NameOf(type)); }

const VOLeagueThreshold* ThresholdOf(const VOLeagueTemplate& league, LeagueThresholdType type)
{
    for (const auto& [own, threshold] : league.Thresholds) {
        if (own == type)
            return &threshold;
    }
    return nullptr;
}

// The row of one threshold: its points and its rewards, which turn golden once it is reached.
class LeagueThresholdViewModel final : public engine::Component {
public:
    enum class Standing { Far, Next, Reached, JustReached };

    void SetData(const VOLeagueThreshold* threshold, LeagueThresholdType type, Standing standing)
    {
        using Look = triggers::ActionViewModel::Look;
        GetObject().SetActive(threshold != nullptr);
        if (!threshold)
            return;
        const bool isReached = standing >= Standing::Reached;
        _name->SetText(Loca::Get("league_title_" + KeyOf(type)));
        _points->SetText(Loca::Get("league_progress_points", {{"points", threshold->Points}}));
        _rewardListConfig->Show<triggers::ActionViewModel>(
            triggers::Visualizable(threshold->Rewards), [isReached](auto& row, auto& reward) {
                row.Show(reward, isReached ? Look::Sparkling : Look::Plain);
            });
        _arrow->SetColour(isReached ? LookOf(type).Reached : LookOf(type).Unreached);
        _reached->SetActive(isReached && threshold->Points > 0); // What takes no points is won at the end.
        GetObject().Get<engine::Image>()->SetColour(
            ui::StyleColour(standing == Standing::Next ? "raised" : "panel"));
        if (standing == Standing::JustReached)
            Glow();
    }

    static const engine::Table kTable;

private:
    // It waits until its window has faded in.
    void Glow()
    {
        const auto shine = [glow = _glow](
                               float part) { glow->SetColour(Rgb(242, 193, 75, 2 * part * (1 - part))); };
        engine::Tween::Value(GetObject(), 0.0f, 1.0f, kGlowSeconds, shine).After(kGlowSeconds);
        feedback::Sounds::PlaySound(feedback::Sounds::GLOW);
    }

    engine::Handle<engine::Label> _name, _points;
    engine::Handle<ui::ListConfig> _rewardListConfig;
    engine::Handle<engine::Image> _arrow, _glow;
    engine::Handle<engine::Object> _reached;
};

const engine::Table LeagueThresholdViewModel::kTable =
    engine::Describe<LeagueThresholdViewModel, engine::Component>("LeagueThresholdViewModel",
        {
            {"Name", &LeagueThresholdViewModel::_name},
            {"Points", &LeagueThresholdViewModel::_points},
            {"RewardListConfig", &LeagueThresholdViewModel::_rewardListConfig},
            {"Arrow", &LeagueThresholdViewModel::_arrow},
            {"Glow", &LeagueThresholdViewModel::_glow},
            {"Reached", &LeagueThresholdViewModel::_reached},
        });

const engine::Table LeagueViewModel::kTable =
    engine::Describe<LeagueViewModel, engine::Component>("LeagueViewModel",
        {
            {"LeagueLabel", &LeagueViewModel::_leagueLabel},
            {"GamesLabel", &LeagueViewModel::_gamesLabel},
            {"GamesProgress", &LeagueViewModel::_gamesProgress},
            {"Points", &LeagueViewModel::_points},
            {"PointsLabel", &LeagueViewModel::_pointsLabel},
            {"WinStats", &LeagueViewModel::_winStats},
            {"DrawStats", &LeagueViewModel::_drawStats},
            {"LossStats", &LeagueViewModel::_lossStats},
            {"LastResults", &LeagueViewModel::_lastResults},
            {"Rules", &LeagueViewModel::_rules},
            {"ThresholdProgress", &LeagueViewModel::_thresholdProgress},
            {"ProgressBarFill", &LeagueViewModel::_progressBarFill},
            {"Champion", &LeagueViewModel::_champion},
            {"Promotion", &LeagueViewModel::_promotion},
            {"Hold", &LeagueViewModel::_hold},
            {"Relegation", &LeagueViewModel::_relegation},
            {"Floor", &LeagueViewModel::_floor},
        });

void LeagueViewModel::SetData(const VOLeagueTemplate& league, const VOUserLeagueInfo& run)
{
    _leagueLabel->SetText(Loca::Get(league.NameKey()));
    _rules->SetText(Loca::Get(league.Id.Value() + "_rules"));
    _gamesLabel->SetText(
        Loca::Get("league_games_count", {{"current", run.PlayedGames}, {"max", league.MaxGames}}));
    ui::SetAmount(_gamesProgress, run.PlayedGames, league.MaxGames);
    _points->SetText(std::to_string(run.Points));
    _pointsLabel->SetText(
        Loca::Get(run.Points == 1 ? "league_point" : "league_points", {{"points", run.Points}}));
    ShowResults(run);
    ShowWay(league, run.Points);
}

void LeagueViewModel::ShowResults(const VOUserLeagueInfo& run)
{
    int won = 0, drawn = 0, lost = 0;
    std::string last;
    for (size_t age = 0; age < run.Results.size(); ++age) {
        int own = 0, other = 0;
        if (std::sscanf(run.Results[run.Results.size() - 1 - age].c_str(), "%9d : %9d", &own, &other) != 2)
            continue;
        ++(own > other ? won : own < other ? lost : drawn);
        if (age < kLastResults)
            last += std::to_string(own) + ":" + std::to_string(other) + "   ";
    }
    _winStats->SetText(Loca::Get("league_result_win", {{"count", won}}));
    _drawStats->SetText(Loca::Get("league_result_draw", {{"count", drawn}}));
    _lossStats->SetText(Loca::Get("league_result_loss", {{"count", lost}}));
    _lastResults->SetText(Loca::Get("league_last_results", {{"results", last}}));
    _lastResults->GetObject().Parent()->SetActive(!last.empty());
}

void LeagueViewModel::ShowWay(const VOLeagueTemplate& league, int points)
{
    using enum LeagueThresholdType;
    using Standing = LeagueThresholdViewModel::Standing;
    const auto thresholds = SortedThresholds(league);
    std::optional<LeagueThresholdType> current, next;
    int from = 0, to = 0;
    for (const auto& [type, threshold] : thresholds) {
        if (threshold.Points <= points && (!current || threshold.Points > from)) {
            current = type;
            from = threshold.Points;
        } else if (threshold.Points > points && !next) {
            next = type;
            to = threshold.Points;
        }
    }

    const bool isNew = std::exchange(_wasShown, true) && current != _oldThreshold;
    _oldThreshold = current;
    for (const auto& [type, row] :
        {std::pair{Champion, _champion}, {Promotion, _promotion}, {Hold, _hold}, {Relegation, _relegation}}) {
        const VOLeagueThreshold* const threshold = ThresholdOf(league, type);
        if (threshold && threshold->Points <= points)
            row->SetData(
                threshold, type, isNew && type == current ? Standing::JustReached : Standing::Reached);
        else
            row->SetData(threshold, type, type == next ? Standing::Next : Standing::Far);
    }
    _floor->SetActive(!ThresholdOf(league, Relegation));

    const LeagueThresholdType lowest = thresholds.at(0).first;
    const auto fillOf = [lowest](LeagueThresholdType type) {
        return lowest == Hold ? LookOf(type).FillFromHold : LookOf(type).Fill;
    };
    if (_baseHeight == 0)
        _baseHeight = _thresholdProgress->AskedSize().y;
    _thresholdProgress->SetSize(
        {_thresholdProgress->AskedSize().x, _baseHeight * (1 - LookOf(lowest).Shortening)});
    const float start = current ? fillOf(*current) : 0;
    const float part = next ? static_cast<float>(points - from) / static_cast<float>(to - from) : 0;
    _progressBarFill->SetFilled(next ? start + part * (fillOf(*next) - start) : 1);
    _progressBarFill->SetColour(LookOf(next.value_or(thresholds.back().first)).Bar);
}

}
