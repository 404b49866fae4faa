#include "feedback/popups/PopupPreviewManager.h"

#include "core/InitializableService.h"

namespace feedback {
namespace {

class PopupPreviewManager final : public IPopupPreviewManager, public core::InitializableService {
public:
    explicit PopupPreviewManager(core::Service<core::IMessageBus> bus)
        : _bus(bus)
    {
    }

    void RegisterPreviewHandler(IPopupPreviewHandler& handler) override { _handlers.push_back(handler); }

    std::vector<IPopupPreview> GetPreviews() override
    {
        std::vector<IPopupPreview> all;
        for (const auto& handler : _handlers) {
            for (IPopupPreview& preview : handler->GetPreviews())
                all.push_back(std::move(preview));
        }
        return all;
    }

    void UpdatePreviews() override { _bus->Publish(PopupPreviewsChangedMessage{this}); }

private:
    void InitializeSelf() override { IsInitializedSelf = true; }
    void DeInitializeSelf() override { _handlers.clear(); }

    core::Service<core::IMessageBus> _bus;
    std::vector<core::Service<IPopupPreviewHandler>> _handlers;
};

}

std::unique_ptr<IPopupPreviewManager> MakePopupPreviewManager(core::Service<core::IMessageBus> bus)
{
    return std::make_unique<PopupPreviewManager>(bus);
}

}
