#pragma once

#include "engine/canvas/Label.h"
#include "model/economy/ShopCategory.h"
#include "ui/ViewModelBehavior.h"

namespace economy {

// The base of the badges that say how many things are new behind a button. It stands on the button, because
// the badge itself is hidden at 0.
class NewIndicator : public ui::ViewModelBehavior {
public:
    void Refresh();

    static const engine::Table kTable;

private:
    void Init() override;
    virtual int CountNew() const = 0;

    engine::Handle<engine::Object> _indicator;
    engine::Handle<engine::Label> _newText;
};

// Counts the new items of the whole shop, or of one department.
class ShopItemsNewIndicator final : public NewIndicator {
public:
    ShopCategory Category = ShopCategory::None, SubCategory = ShopCategory::None;

    static const engine::Table kTable;

private:
    int CountNew() const override;
};

}
