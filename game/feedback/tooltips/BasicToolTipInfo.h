#pragma once

#include "feedback/PriceDisplayConfig.h"

#include <optional>
#include <string>

namespace feedback {

struct BasicToolTipData {
    std::string Title, Description, ErrorMessage;
    std::optional<economy::VOPrice> Price;
};

// The part of a richer tooltip that names a thing and its price. A prefab may leave out any of its fields.
class BasicToolTipInfo final : public engine::Component {
public:
    void SetData(const BasicToolTipData& data);

    static const engine::Table kTable;

private:
    engine::Handle<engine::Label> _title, _description, _errorMessage;
    engine::Handle<PriceDisplayConfig> _price;
};

}
