#include "engine/base/Table.h"
#include "model/products/WarehouseRules.h"
#include "net/Changes.h"
#include "ui/drag/DropHandler.h"

namespace products {
namespace {

// Takes any entry of the warehouse that is dragged onto it.
class DropProductHandler : public ui::DropHandler<engine::Ref<VOUserProduct>> {
public:
    static const engine::Table kTable;
};

const engine::Table DropProductHandler::kTable =
    engine::Describe<DropProductHandler, ui::BaseDropHandler>("DropProductHandler");

// Takes only products that may be thrown away.
class DropProductOnTrashHandler final : public DropProductHandler {
public:
    static const engine::Table kTable;

private:
    bool MayDrop(const engine::Ref<VOUserProduct>& entry) const override
    {
        const auto product = entry ? FindProduct(_changes->Club(), entry->ProductId) : nullptr;
        return product && product->MayDiscard;
    }

    core::EnsuredService<net::IChanges> _changes;
};

const engine::Table DropProductOnTrashHandler::kTable =
    engine::Describe<DropProductOnTrashHandler, DropProductHandler>("DropProductOnTrashHandler");

}
}
