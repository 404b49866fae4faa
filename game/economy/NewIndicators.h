#pragma once

#include "model/economy/ShopCategory.h"
#include "ui/widgets/NewIndicator.h"

namespace economy {

// The base of the badges that count new goods.
class NewGoodsIndicator : public ui::NewIndicator {
private:
    void Init() override;
};

// Counts the new items of the whole shop, or of one department.
class ShopItemsNewIndicator final : public NewGoodsIndicator {
public:
    ShopCategory Category = ShopCategory::None, SubCategory = ShopCategory::None;

    static const engine::Table kTable;

private:
    int CountNew() const override;
};

}
