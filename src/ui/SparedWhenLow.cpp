/*
 * Switches its own object off while the canvas's root is less than 600 high, and on again from
 * 600.
 */
#include "ui/SparedWhenLow.h"

#include "engine/ListenWhileAlive.h"
#include "ui/Canvas.h"

namespace warren {

bool SparedWhenLow::IsLow(const Canvas& canvas) {
    constexpr float EnoughForAll = 600;
    return canvas.Root().GetPlace().height < EnoughForAll;
}

void SparedWhenLow::OnCreate() {
    // The listening must go on while the object is inactive, or nothing here would bring it back.
    _screen = ListenWhileAlive(*this, GetComponent<Element>()->GetCanvas()->onScreenChanged, [this] { Refresh(); });
    Refresh();
}

void SparedWhenLow::Refresh() const {
    Owner().SetActive(!IsLow(*GetComponent<Element>()->GetCanvas()));
}

} // namespace warren
