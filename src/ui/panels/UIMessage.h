#pragma once

#include "core/MessageDisplay.h"
#include "ui/Graphic.h"

#include <optional>
#include <string_view>

namespace warren {

// A speech bubble at an element of the interface, like those over the entities of a level.
class UIMessage final : public Graphic {
public:
    void FixedUpdate() override { _display->FixedStep(); }
    void Update() override;
    void Draw(const Painter& painter) override;

private:
    friend MessageDisplay& DisplayUIMessage(const Element&, std::string_view, float, Vector2, std::optional<Color>,
                                            bool);

    Ref<const Element> _element;
    std::optional<MessageDisplay> _display;
    Vector2 _origin;
};

// Shows a bubble beside an element for `duration` seconds; if that is 0, as long as the element exists.
// `relativePosition` moves it from its usual position. If `localized`, the message is a term.
MessageDisplay& DisplayUIMessage(const Element& element, std::string_view message, float duration,
                                 Vector2 relativePosition = {}, std::optional<Color> color = {}, bool localized = true);

} // namespace warren
