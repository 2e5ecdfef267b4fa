#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

namespace warren {

class Canvas;

// For what only adorns a page: it is away while the screen is so low that it would push something useful out of sight.
class SparedWhenLow final : public Component {
public:
    // As on a phone held sideways.
    static bool IsLow(const Canvas& canvas);

    void OnCreate() override;

private:
    void Refresh() const;

    Subscription _screen;
};

} // namespace warren
