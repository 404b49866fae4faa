#include "engine/scene/Object.h"
#include "engine/scene/Prefab.h"
#include "feedback/BaseNotification.h"
#include "feedback/PriceDisplayConfig.h"

namespace feedback {
namespace {

// A text with what else the request brings: most of what the game tells and asks.
class StandardNotification final : public AbstractNotification<StandardNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const StandardNotificationData& data) override
    {
        _onClose = data.OnClose;
        _frame->SetIcon(data.Icon);
        _subTitle->SetText(data.SubTitle);
        _subTitle->GetObject().SetActive(!data.SubTitle.empty());
        ShowPrices(data.Prices);
    }

    void ShowPrices(const PriceList& prices)
    {
        _priceList->SetActive(!prices.empty());
        for (const engine::Handle<engine::Object>& old : std::exchange(_prices, {})) {
            old->SetActive(false);
            old->Destroy();
        }
        for (const engine::Ref<economy::IBasePrice>& price : prices) {
            engine::Object& made = Instantiate(*_priceTemplate, *_priceList, engine::Start::Hidden);
            made.Get<PriceDisplayConfig>()->SetPrice(price);
            _prices.emplace_back(&made);
        }
    }

    engine::Handle<engine::Label> _subTitle;
    engine::Handle<engine::Object> _priceList, _priceTemplate;
    std::vector<engine::Handle<engine::Object>> _prices;
};

const engine::Table StandardNotification::kTable =
    engine::Describe<StandardNotification, BaseNotification>("StandardNotification",
        {
            {"SubTitle", &StandardNotification::_subTitle},
            {"PriceList", &StandardNotification::_priceList},
            {"PriceTemplate", &StandardNotification::_priceTemplate},
        });

}
}
