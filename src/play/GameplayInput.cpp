#include "play/GameplayInput.h"

#include "core/Device.h"
#include "core/InputExtensions.h"
#include "play/GameplayControls.h"

#include <algorithm>

namespace warren {

namespace {

// How far a finger must move to start a drag. At least a few pixels, for screens with an unknown density.
int PixelsForDrag(float dotsPerInch) {
    constexpr float Inches = 0.045f;
    constexpr int MinPixels = 5;
    return std::max(MinPixels, static_cast<int>(Inches * dotsPerInch));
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

// Ignores fingers that are left over from a gesture. Players who use both thumbs often put one down before
// they lift the other, which must not zoom out. After zooming with two fingers, the one that is lifted last
// must not move the rabbit.
void GameplayInput::UpdateFingers(const std::vector<Touch>& touches, const GameplayControls& controls) {
    const bool wasZooming = _fingers.size() > 1;
    const auto isIgnored = [this](const Touch& finger) { return finger.id == _ignoredFinger && !finger.hasBegun; };
    if (std::ranges::none_of(touches, isIgnored))
        _ignoredFinger = NoFinger; // forgets the id, because another finger may get it next
    _fingers = touches;
    std::erase_if(_fingers, isIgnored);
    if (wasZooming ? _fingers.size() == 1 : _fingers.size() == 2 && controls.HasSwiped()) {
        _ignoredFinger = _fingers.front().id;
        _fingers.erase(_fingers.begin());
    }
}

void GameplayInput::ReadPointers(const InputDevices& devices, GameplayControls& controls) {
    UpdateFingers(devices.Touches(), controls);
    const Mouse& mouse = devices.GetMouse();
    const int64_t finger = _fingers.empty() ? NoFinger : _fingers.front().id;
    const bool wasTouched = controls.primaryPointer.isDown;
    controls.primaryPointer = {.isDown = InputExtensions::IsOneFingerTouch(_fingers, mouse),
                               .position = InputExtensions::OneFingerPosition(_fingers, mouse),
                               .pressedAt = _fingers.empty() ? mouse.pressedAt : _fingers.front().begin,
                               .releasedAt = PlaceOfRelease(devices)};
    controls.secondaryPointer = {InputExtensions::IsMultiFingerTouch(_fingers, mouse),
                                 InputExtensions::MultiFingerPosition(_fingers, mouse)};

    // Keeps `isTouchScreen` when the finger is lifted, because the controls still need it to end a zoom. On a mobile
    // device it is always true, even if a mouse simulates the touches.
    if (controls.primaryPointer.isDown || controls.secondaryPointer.isDown)
        controls.isTouchScreen = finger != NoFinger || Device::IsMobile();

    // Releases the pointer for one frame when another finger takes over. Otherwise the jump would look like a swipe.
    if (wasTouched && finger != _finger)
        controls.primaryPointer.isDown = false;
    _finger = finger;
}

// Where the player lifted the finger that the pointer followed. Empty if that finger is still down. If the pointer
// followed no finger, returns the position of the mouse.
std::optional<Vector2> GameplayInput::PlaceOfRelease(const InputDevices& devices) const {
    if (_finger == NoFinger)
        return devices.GetMouse().position;
    const auto lifted = std::ranges::find(devices.LiftedTouches(), _finger, &Touch::id);
    return lifted == devices.LiftedTouches().end() ? std::nullopt : std::optional(lifted->position);
}

} // namespace warren
