#include "feedback/popups/BaseNotification.h"

namespace feedback {
namespace {

// Something failed that the player cannot work around.
class ErrorNotification final : public AbstractNotification<ErrorNotificationData> {
public:
    static const engine::Table kTable;

private:
    void ProcessData(const ErrorNotificationData& data) override
    {
        _onClose = data.OnClose;
        _frame->SetIcon(data.Icon);
    }
};

const engine::Table ErrorNotification::kTable =
    engine::Describe<ErrorNotification, BaseNotification>("ErrorNotification");

}
}
