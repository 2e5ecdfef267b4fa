#pragma once

#include "core/MessageDisplay.h"
#include "ui/Graphic.h"

#include <optional>
#include <string_view>

namespace warren {

// A speech bubble at an element of the interface, like those over the entities of a level: it says something about what
// was just pressed there, and is gone again.
class UIMessage final : public Graphic {
public:
    // A localized message is a term.
    static void Display(const Element& element, std::string_view message, float seconds, bool localized = true);

    void FixedUpdate() override { _display->FixedStep(); }
    void Update() override;
    void Draw(const Painter& painter) override;

private:
    std::optional<MessageDisplay> _display;
    Vector2 _origin;
};

} // namespace warren
