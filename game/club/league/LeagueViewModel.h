#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "model/club/LeagueRules.h"

#include <optional>
#include <string>

namespace ui {
class ProgressBar;
}

namespace club {

class LeagueThresholdViewModel;

// Returns the type as the keys of its texts have it: "champion".
std::string KeyOf(LeagueThresholdType type);
// Returns null when the league has no such threshold.
const VOLeagueThreshold* ThresholdOf(const VOLeagueTemplate& league, LeagueThresholdType type);

// Shows how a run stands: points, results, and the way along the league's thresholds.
class LeagueViewModel final : public engine::Component {
public:
    void SetData(const VOLeagueTemplate& league, const VOUserLeagueInfo& run);

    static const engine::Table kTable;

private:
    void ShowResults(const VOUserLeagueInfo& run);
    void ShowWay(const VOLeagueTemplate& league, int points);

    engine::Handle<engine::Label> _leagueLabel, _gamesLabel, _points, _pointsLabel, _lastResults, _rules;
    engine::Handle<engine::Label> _winStats, _drawStats, _lossStats;
    engine::Handle<ui::ProgressBar> _gamesProgress;
    engine::Handle<engine::Rect> _thresholdProgress;
    engine::Handle<engine::Image> _progressBarFill;
    engine::Handle<LeagueThresholdViewModel> _champion, _promotion, _hold, _relegation;
    engine::Handle<engine::Object> _floor; // It fills the place of the relegation in the lowest league.

    float _baseHeight = 0; // of the bar, when the league has all four thresholds
    bool _wasShown = false;
    std::optional<LeagueThresholdType> _oldThreshold; // the highest that was reached when it was shown last
};

}
