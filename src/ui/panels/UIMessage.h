#pragma once

#include "core/MessageDisplay.h"
#include "engine/Duration.h"
#include "ui/Graphic.h"

#include <memory>
#include <optional>
#include <string_view>

namespace warren {

// The speech bubble of the levels, over something of the interface.
class UIMessage final : public Graphic {
public:
    void FixedUpdate() override { _display->FixedStep(); }
    void LateUpdate() override;
    void Draw(const Painter& painter) override;

private:
    friend MessageDisplay& DisplayUIMessage(const Element&, std::string_view, Vector2, RealSeconds,
                                            std::optional<Color>, bool);

    std::unique_ptr<MessageDisplay> _display;
    Ref<const Element> _over;
    Vector2 _relativePosition;
    Vector2 _place;
};

// Its tail points from the middle of the element by that much. Without a duration it stays as long as the element.
MessageDisplay& DisplayUIMessage(const Element& over, std::string_view message, Vector2 relativePosition,
                                 RealSeconds duration, std::optional<Color> color = {}, bool localized = true);

} // namespace warren
