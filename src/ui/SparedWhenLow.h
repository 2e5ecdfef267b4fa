#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

namespace warren {

class Canvas;

// Hides a decoration while the screen is so low that the decoration would push useful content out of sight.
class SparedWhenLow final : public Component {
public:
    // Whether the screen is too low for decorations, like that of a phone held sideways.
    static bool IsLow(const Canvas& canvas);

    void OnCreate() override;

private:
    void Refresh() const;

    Subscription _screen;
};

} // namespace warren
