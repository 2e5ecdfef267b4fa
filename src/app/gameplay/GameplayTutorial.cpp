#include "app/gameplay/GameplayTutorial.h"

#include "core/Device.h"
#include "core/InputDeviceChangeListener.h"
#include "core/PlayerActionExtensions.h"
#include "core/VectorExtensions.h"
#include "engine/Hear.h"
#include "engine/Scene.h"
#include "engine/Wrapped.h"
#include "engine/input/KeyName.h"
#include "shell/levels/LevelPlay.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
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
    _tapped = Hear(*this, play.Game().Controls().onPrimaryTap, [this](Vector2) { OnTap(); });
    _deviceChanged =
        Hear(*this, InputDeviceChangeListener::OnInputDeviceChanged(), [this](auto, auto) { ShowDevice(); });
    _beginning = StartRoutine(Begin());
}

Routine GameplayTutorial::Begin() {
    using Seen = UserPreferences::Seen;
    constexpr Seconds TimeToLookAround = 1;
    co_await TimeToLookAround;
    Preferences stored;
    UserPreferences preferences(stored);
    if (_currentTutorial != Tutorial::None)
        co_return;
    if (!preferences.HasSeen(Seen::MovementTutorial) && _play->Game().Manager().IsRoundActive())
        preferences.SetSeen(Seen::MovementTutorial); // he knows
    else if (!preferences.HasSeen(Seen::MovementTutorial))
        Display(Tutorial::Move);
    else if (!preferences.HasSeen(Seen::ZoomTutorial))
        StartRoutine(TeachZoom());
}

// Until he hops he reads what the place is called, and what else it offers.
Routine GameplayTutorial::TeachZoom() {
    constexpr Seconds TimeToHop = 1;
    while (!_play->Game().Manager().IsRoundActive())
        co_await NextFrame();
    co_await TimeToHop;
    if (_currentTutorial == Tutorial::None && !_play->IsSeenWhole())
        Display(Tutorial::Zoom);
}

void GameplayTutorial::OnTap() {
    Preferences stored;
    const bool isPractised = UserPreferences(stored).HasSeen(UserPreferences::Seen::ZoomTutorial); // which comes later
    if (!isPractised && _currentTutorial != Tutorial::Move && !IsHopping())
        _reminding = StartRoutine(Remind());
}

// Whose swipe was only too short hops before he could read it. Some taps lead elsewhere.
Routine GameplayTutorial::Remind() {
    constexpr Seconds TimeToSwipeAgain = 0.4f;
    co_await TimeToSwipeAgain;
    if (_play->Game().Manager().ShouldAcceptPlayerInput())
        Display(Tutorial::Move);
}

// A level fills the middle of a wide screen from top to bottom.
void GameplayTutorial::FindRoom() {
    constexpr float WidthBeside = 320;
    Element& element = *GetComponent<Element>();
    Place& place = element.EditPlace();
    if (!Device::IsPortrait(element.GetCanvas()->GetScreen())) {
        place.x = AlignX::Left;
        place.maxWidth = WidthBeside;
    }
}

// Whatever the finger touched, it would seem to be about that.
bool GameplayTutorial::PointsAtNothing() const {
    constexpr float Tiles = 1.2f;
    constexpr Vector2 Fingertip = {0, 22}; // from the middle of the picture
    const Vector2 pixel = (_demonstration->MiddleOnCanvas() + Fingertip) * _demonstration->GetCanvas()->PixelsPerUnit();
    const Vector2 touched = _play->PlaceAt(pixel);
    return std::ranges::none_of(_play->Game().Environment().AllEntities(), [&](const LevelEntity* entity) {
        return !entity->groundComponent && VectorExtensions::DistanceTo(entity->WorldCenter(), touched) < Tiles;
    });
}

void GameplayTutorial::PointElsewhere() const {
    constexpr float Step = 20;
    constexpr int Sideways = 6;
    constexpr int Up = 14;
    SceneObject& hand = _demonstration->Owner();
    for (int up = 0; up <= Up; ++up) {
        for (int aside = 0; aside <= 2 * Sideways; ++aside) {
            const int steps = aside % 2 == 0 ? aside / 2 : -(aside + 1) / 2;
            hand.SetLocalPosition({Step * static_cast<float>(steps), Step * static_cast<float>(up), 0});
            if (PointsAtNothing())
                return;
        }
    }
    hand.SetLocalPosition({});
}

void GameplayTutorial::Display(Tutorial tutorial) {
    if (_demonstration)
        _demonstration->Owner().SetActive(false);
    const bool isMove = tutorial == Tutorial::Move;
    _currentTutorial = tutorial;
    _seconds = 0;
    _demonstration =
        &Child<Element>(*this, Device::IsMobile() ? (isMove ? "swipe" : "touch_and_hold") : (isMove ? "wasd" : "hold"));
    _demonstration->Owner().SetActive(true);
    FindRoom();
    ShowDevice();
}

void GameplayTutorial::ShowDevice() {
    if (_currentTutorial == Tutorial::None)
        return;
    const InputDeviceChangeListener* devices = InputDeviceChangeListener::Instance();
    _isByController = !Device::IsMobile() && devices && devices->lastDeviceClass == DeviceClass::Controller;
    const std::string device = Device::IsMobile() ? "Mobile" : _isByController ? "Controller" : "PC";
    auto& note = Child<Label>(*this, "note/text");
    note.SetTerm("Tutorial/" + device + (_currentTutorial == Tutorial::Move ? "/MOVE" : "/ZOOM"));
    note.SetRichParam("BUTTON", "<sprite=glyphs/action_1>"); // that hops to where the stick points
}

void GameplayTutorial::Update() {
    constexpr float FadeSeconds = 0.3f;
    if (IsHopping())
        _reminding.Stop();
    if (_currentTutorial == Tutorial::None)
        return;
    _seconds += GetScene().clock.unscaledDelta;
    GetComponent<Element>()->tint.a = std::min(static_cast<float>(_seconds) / FadeSeconds, 1.f);
    NameKeys();
    PressNext();
    if (_currentTutorial == Tutorial::Zoom && Device::IsMobile() && !PointsAtNothing())
        PointElsewhere();
    if (IsLearnt())
        Dismiss();
}

bool GameplayTutorial::IsHopping() const {
    const LevelEntity* rabbit = _play ? _play->Game().Environment().localPlayer : nullptr;
    return rabbit && rabbit->isMoving;
}

bool GameplayTutorial::IsLearnt() const {
    constexpr float SecondsToRead = 7;
    if (_currentTutorial == Tutorial::Move)
        return IsHopping();
    const EndResult result = _play->Game().Manager().gameState->roundResult.endResult;
    const bool isWon = result == EndResult::Win || result == EndResult::UseHint;
    const bool playsOn =
        _seconds > SecondsToRead && _play->Game().Manager().IsRoundActive(); // and wants to see his way
    return _play->Game().Controls().IsZooming() || isWon || playsOn;
}

// The player may choose others meanwhile.
void GameplayTutorial::NameKeys() const {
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
        return; // a hand that moves by itself
    const float presses = Wrapped(_seconds / SecondsOfAPress, static_cast<double>(keys.size()));
    const auto pressed = static_cast<size_t>(presses);
    for (size_t i = 0; i < keys.size(); ++i) {
        const float share = i == pressed ? std::sin(std::numbers::pi_v<float> * (presses - std::floor(presses))) : 0;
        const float size = 1 - Depth * share;
        keys[i]->scale = {size, size, 1};
    }
}

void GameplayTutorial::Dismiss() {
    using Seen = UserPreferences::Seen;
    Preferences stored;
    UserPreferences(stored).SetSeen(_currentTutorial == Tutorial::Move ? Seen::MovementTutorial : Seen::ZoomTutorial);
    _currentTutorial = Tutorial::None;
    GetComponent<Element>()->tint.a = 0;
}

} // namespace warren
