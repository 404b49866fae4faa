#pragma once

#include "core/Services.h"
#include "feedback/popups/PopupMessages.h"
#include "model/core/EpochTime.h"

#include <memory>
#include <string>
#include <vector>

namespace feedback {

// A small button that stands for a popup which the player can open later. Icons are names of sprites, and
// what is empty is not shown.
struct VOPopupPreview {
    std::string Icon;
    NotificationConfig Config;
    core::EpochTime DeltaTime; // A countdown runs to this moment.
    std::string TimeIcon; // beside the countdown
    std::string SubIcon; // in the corner
    bool ShowEffect = false; // It sparkles to be noticed.
};
using IPopupPreview = VOPopupPreview;

// A service that has such popups waiting.
class IPopupPreviewHandler {
public:
    virtual ~IPopupPreviewHandler() = default;
    virtual std::vector<IPopupPreview> GetPreviews() = 0;
};

struct PopupPreviewsChangedMessage : core::MessageBase { };

// Gathers the previews that styles/PopupPreviews shows. It is registered only together with the friends.
class IPopupPreviewManager : public core::IService {
public:
    virtual void RegisterPreviewHandler(IPopupPreviewHandler& handler) = 0; // It lives for the whole run.
    virtual std::vector<IPopupPreview> GetPreviews() = 0; // in the order in which the handlers registered
    virtual void UpdatePreviews() = 0; // A handler calls this when its previews have changed.
};

std::unique_ptr<IPopupPreviewManager> MakePopupPreviewManager(core::Service<core::IMessageBus>);

}
