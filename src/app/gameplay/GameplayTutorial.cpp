/*
 * Shows a panel with a key demonstration and a note, and removes it once the player acts. Teach()
 * starts a routine that waits a second, picks the movement or the zoom tutorial from the stored
 * preferences and sets _currentTutorial. Until then, Update() returns at once, so it doesn't touch
 * _play or _demonstration before they are set. Afterwards, _seconds drives both the fade and the
 * pressing of the keys, and the key names are renewed in each frame. A change of the input device
 * runs ShowDevice(), whose _isByController decides what NameKey() draws next.
 */
#include "app/gameplay/GameplayTutorial.h"

#include "backend/accounts/UserPreferences.h"
#include "core/Device.h"
#include "core/InputDeviceChangeListener.h"
#include "core/PlayerActionExtensions.h"
#include "engine/ListenWhileAlive.h"
#include "engine/Scene.h"
#include "engine/Wrapped.h"
#include "engine/input/KeyName.h"
#include "shell/levels/LevelPlay.h"
#include "ui/Canvas.h"
#include "ui/Child.h"
#include "ui/Element.h"
#include "ui/Label.h"
#include "ui/Picture.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

void GameplayTutorial::OnCreate() {
    GetComponent<Element>()->tint.a = 0;
}

void GameplayTutorial::Teach(LevelPlay& play) {
    _play = &play;
    StartRoutine(BeginTutorial());
}

Routine GameplayTutorial::BeginTutorial() {
    using Seen = UserPreferences::Seen;
    constexpr Seconds TimeToLookAround = 1;
    co_await TimeToLookAround;
    Preferences stored;
    UserPreferences preferences(stored);
    // With nothing seen, the first visit teaches moving and the second one zooming. On the third,
    // both are seen and the panel destroys itself.
    const bool canMove = preferences.HasSeen(Seen::MovementTutorial);
    if (canMove && preferences.HasSeen(Seen::ZoomTutorial)) {
        Dismiss();
        co_return;
    }
    // Recorded as soon as the tutorial is chosen, not when the player has done it.
    preferences.SetSeen(canMove ? Seen::ZoomTutorial : Seen::MovementTutorial);
    _currentTutorial = canMove ? Tutorial::Zoom : Tutorial::Move;
    DisplayActiveTutorial();
}

void GameplayTutorial::DisplayActiveTutorial() {
    constexpr float WidthBeside = 320;
    const bool isMove = _currentTutorial == Tutorial::Move;
    _demonstration =
        &Child<Element>(*this, Device::IsMobile() ? (isMove ? "swipe" : "touch_and_hold") : (isMove ? "wasd" : "hold"));
    _demonstration->Owner().SetActive(true);
    Element& element = *GetComponent<Element>();
    // On a wide screen, the tutorial stands at the left of the level.
    if (!Device::IsPortrait(element.GetCanvas()->GetScreen())) {
        element.EditPlace().x = AlignX::Left;
        element.EditPlace().maxWidth = WidthBeside;
    }
    _deviceChanged = ListenWhileAlive(*this, InputDeviceChangeListener::OnInputDeviceChanged(),
                                      [this](auto, auto) { ShowDevice(); });
    // The listener above waits for a change, so the device in use now needs this first call.
    ShowDevice();
}

void GameplayTutorial::ShowDevice() {
    const InputDeviceChangeListener* devices = InputDeviceChangeListener::Instance();
    // True only if a listener exists, which NameKey() relies on when it asks for the icon of a
    // controller button.
    _isByController = !Device::IsMobile() && devices && devices->lastDeviceClass == DeviceClass::Controller;
    const std::string device = Device::IsMobile() ? "Mobile" : _isByController ? "Controller" : "PC";
    auto& note = Child<Label>(*this, "note/text");
    note.SetTerm("Tutorial/" + device + (_currentTutorial == Tutorial::Move ? "/MOVE" : "/ZOOM"));
    note.SetRichParam("BUTTON", "<sprite=glyphs/action_1>"); // the button that hops where the stick points
}

void GameplayTutorial::Update() {
    constexpr float FadeSeconds = 0.3f;
    if (_currentTutorial == Tutorial::None)
        return;
    // Unscaled time keeps the fade and the key presses independent of the speed of the game clock.
    _seconds += GetScene().clock.unscaledDelta;
    GetComponent<Element>()->tint.a = std::min(static_cast<float>(_seconds) / FadeSeconds, 1.f);
    NameKeys();
    PressNext();
    // Moving counts as learnt once a round is active. This check comes last in the frame, because
    // Dismiss() destroys the object.
    if (_currentTutorial == Tutorial::Move ? _play->Game().Manager().IsRoundActive()
                                           : _play->Game().Controls().IsZooming())
        Dismiss();
}

// Called in each frame, because the player may change the key bindings at any time.
void GameplayTutorial::NameKeys() const {
    // Names the keys of both demonstrations, whichever is shown, so the template needs all five
    // paths on every device.
    const GameplayActionSet& actions = _play->Game().Controls().actionSet;
    NameKey("wasd/up", "UP", actions.moveUp);
    NameKey("wasd/left", "LEFT", actions.moveLeft);
    NameKey("wasd/down", "DOWN", actions.moveDown);
    NameKey("wasd/right", "RIGHT", actions.moveRight);
    NameKey("hold/zoom", "KEY", actions.zoomOut);
}

void GameplayTutorial::NameKey(std::string_view drawnKey, std::string_view param, const PlayerAction& action) const {
    const Key bound = PlayerActionExtensions::GetPrimaryKeyboardBinding(action).value_or(Key::None);
    const std::string name = NameOfKey(bound, MediaOf(*this).terms);
    const auto& key = Child<Element>(*this, drawnKey);
    // With a controller, the key's text is emptied and its glyph shown; otherwise the reverse.
    Child<Label>(key, "text").SetText(_isByController ? std::string() : name);
    Child<Label>(*this, "note/text").SetParam(param, name);
    auto& glyph = Child<Picture>(key, "glyph");
    glyph.Owner().SetActive(_isByController);
    const auto control = PlayerActionExtensions::GetPrimaryControllerBinding(action);
    if (const InputDeviceChangeListener* devices = InputDeviceChangeListener::Instance(); _isByController && control)
        glyph.SetSprite(devices->GetDeviceIconManager()->GetSprite(devices->lastDeviceStyle, *control));
}

void GameplayTutorial::PressNext() {
    constexpr float SecondsOfAPress = 0.7f;
    constexpr float Depth = 0.16f;
    const auto& keys = _demonstration->Owner().Children();
    if (keys.empty())
        return; // the touch demonstrations have an animation of their own
    // The whole part is the index of the pressed key, the fraction how far its press has come.
    // With four keys, 3.15 seconds give 4.5 presses, wrapped to 0.5: the first key is halfway and
    // at its smallest, 0.84.
    const float presses = Wrapped(_seconds / SecondsOfAPress, static_cast<double>(keys.size()));
    const auto pressed = static_cast<size_t>(presses);
    for (size_t i = 0; i < keys.size(); ++i) {
        // Half a sine wave starts and ends at 0, so the size doesn't jump when the next key takes
        // over.
        const float share = i == pressed ? std::sin(std::numbers::pi_v<float> * (presses - std::floor(presses))) : 0;
        const float size = 1 - Depth * share;
        keys[i]->scale = {size, size, 1};
    }
}

void GameplayTutorial::Dismiss() {
    GetScene().Destroy(Owner());
}

} // namespace warren
