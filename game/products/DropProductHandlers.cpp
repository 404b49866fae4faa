#include "engine/base/Table.h"
#include "model/products/ProductRecords.h"
#include "model/products/VOUserProduct.h"
#include "ui/drag/DropHandler.h"

namespace products {
namespace {

// Takes any entry of the warehouse that is dragged onto it.
class DropProductHandler final : public ui::DropHandler<engine::Ref<VOUserProduct>> {
public:
    static const engine::Table kTable;
};

const engine::Table DropProductHandler::kTable =
    engine::Describe<DropProductHandler, ui::BaseDropHandler>("DropProductHandler");

// Takes only products that may be thrown away.
class DropProductOnTrashHandler final : public ui::DropHandler<ProductCount> {
public:
    static const engine::Table kTable;

private:
    bool MayDrop(const ProductCount& dropped) const override
    {
        return dropped.Product && dropped.Product->MayDiscard;
    }
};

const engine::Table DropProductOnTrashHandler::kTable =
    engine::Describe<DropProductOnTrashHandler, ui::BaseDropHandler>("DropProductOnTrashHandler");

}
}
