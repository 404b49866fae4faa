#pragma once

#include "model/products/ProductRecords.h"
#include "products/ProductViews.h"

#include <optional>

// The lines that show an amount of a product. Without one they are hidden.
namespace products {

// Shows a product's picture and "3x", as styles/ProductEntry. A prefab may leave out either.
class ProductEntryViewModel final : public engine::Component {
public:
    const std::optional<VOProductEntry>& ProductEntry() const { return _productEntry; }
    void SetProductEntry(const std::optional<VOProductEntry>& entry);

    static const engine::Table kTable;

private:
    engine::Handle<ProductImage> _productImage;
    engine::Handle<engine::Label> _count;
    std::optional<VOProductEntry> _productEntry;
    core::EnsuredService<net::IChanges> _changes;
};

// Shows how many are held of how many are needed, as styles/ProductQuantity.
class ProductQuantity final : public engine::Component {
public:
    bool HighlightValidCount = true; // The numbers are red while too few are held.
    bool ShowUserCount = true; // It reads "2/5", and otherwise "5x".

    void SetProductCount(const std::optional<ProductUserCount>& amount);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _count;
    engine::Handle<ProductImage> _image;
    std::optional<engine::Colour> _originalColor; // the label's colour in the prefab; set at the first use
};

}
