/*
 * Writes a manager's name and level into two labels that the table binds by name, and leaves the
 * emblem to whoever holds the component.
 */
#include "match_flow/search/PlayerPreviewViewModel.h"

#include "club/look/EmblemViewModel.h"
#include "engine/canvas/Label.h"
#include "engine/text/TextBlock.h"

namespace match_flow {

const engine::Table PlayerPreviewViewModel::kTable =
    engine::Describe<PlayerPreviewViewModel, engine::Component>("PlayerPreviewViewModel",
        {
            {"Username", &PlayerPreviewViewModel::_username},
            {"Level", &PlayerPreviewViewModel::_level},
            {"Emblem", &PlayerPreviewViewModel::Emblem},
        });

void PlayerPreviewViewModel::SetData(const std::string& username, int level)
{
    if (username.empty())
        return;
    // Markup is taken out first, so that a name cannot restyle the label.
    _username->SetText(engine::WithoutMarkup(username));
    _level->SetText(std::to_string(level));
}

}
