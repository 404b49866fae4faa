#pragma once

#include "core/Flags.h"
#include "engine/base/Ref.h"
#include "model/economy/Price.h"
#include "ui/WindowMode.h"

#include <functional>
#include <string>
#include <typeinfo>
#include <vector>

namespace club {
struct VOAvatar;
}
namespace products {
struct VOProductTemplate;
}

namespace feedback {

struct BaseNotificationData;
using INotificationData = BaseNotificationData;

// A popup on the screen, as those see it who asked for it.
class INotification {
public:
    virtual ~INotification() = default;
    virtual const engine::Ref<INotificationData>& GetData() const = 0;
    virtual void Close() = 0;
};

using NotificationDelegate = std::function<void(INotification&)>;
using PriceList = std::vector<economy::VOPrice>;

// The highest is shown first.
NAMED_ENUM(PopupPriority, PRIORITY_NORMAL = 80, PRIORITY_HIGH = 90, PRIORITY_ERROR = 100)

// The situations in which a popup may still open. Default: in normal play alone.
NAMED_FLAGS(
    PopupFlag, Default = 0, HideEveryWhere = 1, ForeignPark = 2, LoadingScreen = 4, ShowDuringMatch = 16)

// What a popup shows. Each kind of popup derives its own.
struct BaseNotificationData {
    virtual ~BaseNotificationData() = default;

    virtual PopupPriority Priority() const { return PopupPriority::PRIORITY_NORMAL; }
    virtual PopupFlag DefaultPopupsFlags() const { return AdditionalFlags; }
    virtual ui::WindowMode WindowMode() const { return ui::WindowMode::ShowOverlay; }

    // Of two equal requests the second is dropped.
    virtual bool Equals(const BaseNotificationData& other) const
    {
        return typeid(*this) == typeid(other) && Title == other.Title && Content == other.Content
            && Priority() == other.Priority();
    }

    std::string Title;
    std::string Content;
    PopupFlag AdditionalFlags = PopupFlag::Default;
    bool MayUseCloseButton = true; // whether it can be left without one of its own buttons
};

// An extra value row of a popup.
NAMED_ENUM(PopupValueType, Money, Premium, Xp, BreedingChance)
struct PopupDisplayData {
    PopupValueType ValueType{};
    std::string Value;
    std::string Description;
};

NAMED_ENUM(ButtonLayout, Horizontal, Vertical)

// Of the standard popup, and the base of many others. What is empty is not shown.
struct StandardNotificationData : BaseNotificationData {
    // Beside a price the player sees what he has.
    ui::WindowMode WindowMode() const override
    {
        return Prices.empty() && !HasPriceOnButton
            ? ui::WindowMode::ShowOverlay
            : ui::WindowMode::ShowOverlay | ui::WindowMode::ShowBalance;
    }

    std::string SubTitle;
    std::string Icon; // a sprite's name
    std::string IconOverlay;
    PriceList Prices;
    bool PricesAreGains = false; // The player gets them, so they are never shown as too dear.
    bool HasPriceOnButton = false;
    int FixedImageHeight = 0;
    float FixedImageAspect = 0;
    std::vector<PopupDisplayData> AdditionalData;
    engine::Ref<products::VOProductTemplate> Product;
    engine::Ref<club::VOAvatar> Avatar; // as a figure
    engine::Ref<club::VOAvatar> Portrait; // as a picture
    feedback::ButtonLayout ButtonLayout{};
    NotificationDelegate OnClose;
};

// Of popups that tell of errors: they come first and appear everywhere.
struct ErrorNotificationData : BaseNotificationData {
    PopupPriority Priority() const override { return PopupPriority::PRIORITY_ERROR; }
    PopupFlag DefaultPopupsFlags() const override { return static_cast<PopupFlag>(23); } // all there are

    std::string Icon;
    int FixedImageHeight = 0;
    float FixedImageAspect = 0;
    NotificationDelegate OnClose;
};

}
