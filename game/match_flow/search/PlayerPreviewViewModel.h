#pragma once

#include "engine/scene/Component.h"

#include <string>

namespace club {
class EmblemViewModel;
}
namespace engine {
class Label;
}

namespace match_flow {

// A manager in small, on styles/PlayerPreview: his name, his level and his emblem.
class PlayerPreviewViewModel final : public engine::Component {
public:
    engine::Handle<club::EmblemViewModel> Emblem;

    void SetData(const std::string& username, int level); // Without a name it goes on showing what it has.

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _username, _level;
};

}
