#pragma once

#include "engine/canvas/Control.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/ScrollView.h"
#include "feedback/popups/PopupMessages.h"

#include <functional>
#include <string>
#include <vector>

namespace feedback {

// The panel that all popups share, content/styles/Popup.prefab: title, text, icon and buttons. What is empty
// is not shown.
class NotificationFrame final : public engine::Component {
public:
    void SetTitle(const std::string& title);
    void SetText(const std::string& text);
    void SetIcon(const std::string& sprite);
    void FitMore(); // once what the popup adds is filled
    void SetButtons(
        const NotificationButtons& buttons, std::function<void(const NotificationButton&)> onClick);
    void SetButtonsShown(bool areShown);
    // The cross in the corner; empty: none.
    void SetClose(std::function<void()> onClick);

    // Marks the primary button of a popup that has just been shown, so that Return presses it.
    void TakeKeys();
    void ReturnKeys(); // Gives the mark back once the popup is hidden.

    static const engine::Table kTable;

private:
    void LateUpdate(float) override;
    engine::Object& TemplateFor(const NotificationButton& button, bool isPrimary) const;
    engine::Object* OwnPrimary() const;

    engine::Handle<engine::Label> _title, _text;
    engine::Handle<engine::ScrollView> _scroll; // around the text
    engine::Handle<engine::Object> _iconContainer;
    engine::Handle<engine::Image> _icon;
    engine::Handle<engine::Button> _closeButton;
    engine::Handle<engine::Object> _more, _buttonGroup;
    // Inactive buttons to copy.
    engine::Handle<engine::Object> _primaryTemplate, _buttonTemplate, _greenButtonTemplate,
        _negativeButtonTemplate;

    std::vector<engine::Handle<engine::Object>> _buttons;
    engine::Handle<engine::Object> _primary, _markedBefore;
    std::vector<engine::Subscription> _clicks;
    engine::Subscription _closeClick;
    engine::Handle<engine::Object> _marked; // The button that had the mark in the last frame.
    bool _marksClose = false; // Return closes the popup, because its yellow button costs something for good.
};

}
