#include "play/GameplayInput.h"

#include "core/Device.h"
#include "core/InputExtensions.h"
#include "play/GameplayControls.h"

#include <algorithm>

namespace warren {

namespace {

// A finger that rests moves less than that. On a screen without density it is a few pixels.
int PixelsForDrag(float dotsPerInch) {
    constexpr float Inches = 0.045f;
    constexpr int Least = 5;
    return std::max(Least, static_cast<int>(Inches * dotsPerInch));
}

} // namespace

void GameplayInput::Read(const InputDevices& devices, GameplayControls& controls) {
    for (PlayerAction* action : controls.actionSet.All())
        action->ReadFrom(devices);
    const Controller* controller = devices.ActiveController();
    controls.actionSet.leftStick = controller ? controller->leftStick : Vector2{};
    controls.screenDotsPerInch = devices.screen.dotsPerInch;
    controls.minPixelsForDrag = PixelsForDrag(devices.screen.dotsPerInch);
    ReadPointers(devices, controls);
}

// Who plays with both thumbs puts one down before he lifts the other: that is no look from afar. Of two fingers that
// have looked, the one that stays a little longer asks for no hop.
void GameplayInput::FindFingers(const std::vector<Touch>& touches, const GameplayControls& controls) {
    const bool haveLooked = _fingers.size() > 1;
    const auto isSpent = [this](const Touch& finger) { return finger.id == _spentFinger && !finger.hasBegun; };
    if (std::ranges::none_of(touches, isSpent))
        _spentFinger = NoFinger; // the next one may get its number
    _fingers = touches;
    std::erase_if(_fingers, isSpent);
    if (haveLooked ? _fingers.size() == 1 : _fingers.size() == 2 && controls.HasSwiped()) {
        _spentFinger = _fingers.front().id;
        _fingers.erase(_fingers.begin());
    }
}

void GameplayInput::ReadPointers(const InputDevices& devices, GameplayControls& controls) {
    FindFingers(devices.Touches(), controls);
    const Mouse& mouse = devices.GetMouse();
    const int64_t finger = _fingers.empty() ? NoFinger : _fingers.front().id;
    const bool wasTouched = controls.primaryPointer.isDown;
    controls.primaryPointer = {.isDown = InputExtensions::IsOneFingerTouch(_fingers, mouse),
                               .position = InputExtensions::OneFingerPosition(_fingers, mouse),
                               .pressedAt = _fingers.empty() ? mouse.pressedAt : _fingers.front().begin,
                               .releasedAt = PlaceOfRelease(devices)};
    controls.secondaryPointer = {InputExtensions::IsMultiFingerTouch(_fingers, mouse),
                                 InputExtensions::MultiFingerPosition(_fingers, mouse)};

    // A long press is told to end after the finger has left: until the mouse is used, this stays a touch screen.
    if (controls.primaryPointer.isDown || controls.secondaryPointer.isDown)
        controls.isTouchScreen = finger != NoFinger || Device::IsMobile(); // which may be tried with the mouse

    // The step from one finger to the next is no swipe: the pointer leaves the screen for a frame between the two.
    if (wasTouched && finger != _finger)
        controls.primaryPointer.isDown = false;
    _finger = finger;
}

// Of what the pointer followed until now.
std::optional<Vector2> GameplayInput::PlaceOfRelease(const InputDevices& devices) const {
    if (_finger == NoFinger)
        return devices.GetMouse().position;
    const auto lifted = std::ranges::find(devices.LiftedTouches(), _finger, &Touch::id);
    return lifted == devices.LiftedTouches().end() ? std::nullopt : std::optional(lifted->position);
}

} // namespace warren
