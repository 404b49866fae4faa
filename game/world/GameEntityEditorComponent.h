#pragma once

#include "engine/scene/Component.h"
#include "world/Cell.h"

namespace world {

class GameEntity;

// Outlines the cells of an entity while the developers' overlay is shown: the anchor red, the others white.
class GameEntityEditorComponent final : public engine::Component {
public:
    void SetSubject(const engine::Handle<GameEntity>& subject) { _subject = subject; }
    Cell Position() const; // Returns the subject's anchor.

    void Update(float) override;

    static const engine::Table kTable;

private:
    engine::Handle<GameEntity> _subject;
};

}
