#include "engine/input/Device.h"
#include "feedback/popups/BaseNotification.h"

namespace feedback {
namespace {

// The server does not take this version any more. It stays, and leads to the page with the new one.
class InvalidGameVersionNotification final : public AbstractNotification<ErrorNotificationData> {
public:
    void Close() override { OpenStore(); }

    static const engine::Table kTable;

private:
    void ProcessData(const ErrorNotificationData& data) override { _frame->SetIcon(data.Icon); }

    void OpenStore() const
    {
        if (!_storeAddress.empty())
            engine::OpenAddress(_storeAddress);
    }

    std::string _storeAddress; // where this game is published
};

const engine::Table InvalidGameVersionNotification::kTable =
    engine::Describe<InvalidGameVersionNotification, BaseNotification>(
        "InvalidGameVersionNotification", {{"StoreAddress", &InvalidGameVersionNotification::_storeAddress}});

}
}
