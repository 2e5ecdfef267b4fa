#pragma once

#include "ui/Element.h"
#include "ui/panels/DisplayPanel.h"

#include <string_view>

namespace warren {

class Label;
class Modal;

// A toast: a single line about the result of an action. With a duration, it disappears by itself.
class NotificationPanel final : public DisplayPanel {
public:
    using Duration = std::optional<RealSeconds>;

    bool isMainNotificationPanel = false; // whether FindMainPanel() returns this panel
    Place usualPlace;                     // where the main panel appears if nothing is in its way

    static const Record<NotificationPanel>& Settings();

    // The scene's main panel; null if there is none.
    static NotificationPanel* FindMainPanel(const Scene& scene);

    // Use a text for messages of the server or of players: it is shown as it is. A term is translated.
    void DisplayErrorText(std::string_view text, Duration duration = {}) { Show(Kind::Error, text, false, duration); }
    void DisplayErrorTerm(std::string_view term, Duration duration = {}) { Show(Kind::Error, term, true, duration); }
    void DisplaySuccessText(std::string_view text, Duration duration = {}) {
        Show(Kind::Success, text, false, duration);
    }
    void DisplaySuccessTerm(std::string_view term, Duration duration = {}) {
        Show(Kind::Success, term, true, duration);
    }
    void DisplayInfoText(std::string_view text, Duration duration = {}) { Show(Kind::Info, text, false, duration); }
    void DisplayInfoTerm(std::string_view term, Duration duration = {}) { Show(Kind::Info, term, true, duration); }

    Label& Text() const { return *_text; }

    void OnCreate() override;
    void LateUpdate() override;

private:
    enum class Kind { Error, Success, Info };

    static std::string_view CardOf(Kind kind);
    void Show(Kind kind, std::string_view message, bool isTerm, Duration duration);
    void KeepClearOf(const Modal& modal) const;

    Label* _text = nullptr;
};

} // namespace warren
