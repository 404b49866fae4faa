/*
 * Adds a subtitle, an icon and an overlay on that icon to the popup that the base classes fill,
 * and leaves it to BackendNotification to tell the server about the closing.
 */
#include "comeback/news/BackendNotification.h"
#include "ui/Pieces.h"

namespace comeback {
namespace {

// The plain popup for a notification of the server.
class StandardBackendNotification final : public BackendNotification<BackendNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const BackendNotificationData& data) override
    {
        // The base notes the id that Close reports, so without this call the server would not hear
        // that the popup was seen.
        BackendNotification::ProcessData(data);
        _onClose = data.OnClose;
        _subTitle->SetText(data.SubTitle);
        // The label's object is switched both ways, so a subtitle appears again after data that
        // had none.
        _subTitle->GetObject().SetActive(!data.SubTitle.empty());
        _frame->SetIcon(data.Icon);
        ui::SetIcon(_iconOverlay, data.IconOverlay);
    }

    engine::Handle<engine::Label> _subTitle;
    engine::Handle<engine::Image> _iconOverlay; // It lies on the icon, and is hidden with it.
};

const engine::Table StandardBackendNotification::kTable =
    engine::Describe<StandardBackendNotification, feedback::BaseNotification>("StandardBackendNotification",
        {
            {"SubTitle", &StandardBackendNotification::_subTitle},
            {"IconOverlay", &StandardBackendNotification::_iconOverlay},
        });

}
}
