#include "feedback/tooltips/BasicToolTipInfo.h"

#include "ui/Pieces.h"

namespace feedback {

const engine::Table BasicToolTipInfo::kTable =
    engine::Describe<BasicToolTipInfo, engine::Component>("BasicToolTipInfo",
        {
            {"Title", &BasicToolTipInfo::_title},
            {"Description", &BasicToolTipInfo::_description},
            {"ErrorMessage", &BasicToolTipInfo::_errorMessage},
            {"Price", &BasicToolTipInfo::_price},
        });

void BasicToolTipInfo::SetData(const BasicToolTipData& data)
{
    ui::SetText(_title, data.Title);
    ui::SetText(_description, data.Description);
    ui::SetText(_errorMessage, data.ErrorMessage);
    if (_errorMessage)
        _errorMessage->GetObject().SetActive(!data.ErrorMessage.empty());
    if (_price)
        _price->SetPrice(data.Price);
}

}
