#pragma once

#include "ui/ViewModelBehavior.h"

namespace ui {
class ListConfig;
}
namespace world {
class GameEntity;
}

namespace park_view {

// The buttons that open above an entity and follow it. They come from the entity's modules. The menu is the
// root of a prefab in content/Prefabs/UI/ContextMenus, and it lives until the manager closes it.
class ContextMenuBase : public ui::ViewModelBehavior {
public:
    engine::Handle<world::GameEntity> Entity; // The manager sets it before it calls Fill.
    bool UseOverlay = false; // The world is dimmed while the menu is shown, except for its entity.
    bool FocusCenterCell = true; // Nothing reads it yet: the view stays where it is when a menu opens.

    virtual void Fill();
    void Close(); // for a close button in its prefab

    static const engine::Table kTable;

protected:
    void LateUpdate(float) override;

private:
    engine::Handle<ui::ListConfig> _listConfig;
};

}
