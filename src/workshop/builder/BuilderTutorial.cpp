/*
 * Teaches a new player to place, edit and move an object, one lesson after another. A routine
 * waits for the player's actions and sets the current step; the hint text and the animated sprite
 * are both derived from that step. The id of the placed object links the lessons: it ends the
 * first one and tells the later ones where to point. The routine polls once per frame, so a lesson
 * ends whichever way the player performs the action.
 */
#include "workshop/builder/BuilderTutorial.h"

#include "backend/accounts/UserPreferences.h"
#include "core/Device.h"
#include "core/EaseFunction.h"
#include "core/InputDeviceChangeListener.h"
#include "engine/Scene.h"
#include "engine/Wrapped.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Canvas.h"
#include "ui/Toggle.h"
#include "ui/panels/ModalDisplayer.h"
#include "ui/panels/NotificationPanel.h"
#include "workshop/builder/BuilderHud.h"
#include "workshop/builder/BuilderNavBar.h"
#include "workshop/builder/MainToolbox.h"
#include "workshop/builder/ZBPBuilderScene.h"
#include "workshop/editing/TileEditor.h"

#include <algorithm>
#include <array>
#include <utility>

namespace warren {

namespace {

constexpr auto ItemToPlace = "tree"; // every toolbox has its card on the first page

// A hint and its animation.
struct Lesson {
    std::string_view term;
    std::string_view picture;
    Vector2 way = {}; // how far the sprite moves, in canvas units
    // Factor on the common sprite size in Draw().
    float size = 1;
};

constexpr float Up = 130;
// The order in these arrays has to follow the values of Step, because LessonOf() uses the step
// less one as the index.
constexpr std::array MobileLessons = {Lesson{"Tutorial/Mobile/PLACE_ITEM", "ui/things/hand", {0, Up}},
                                      Lesson{"Tutorial/Mobile/EDIT_ITEM", "ui/things/hand"},
                                      Lesson{"Tutorial/Mobile/MOVE_ITEM", "ui/things/hand", {Up / 2, 0}}};
constexpr std::array PCLessons = {Lesson{"Tutorial/PC/PLACE_ITEM", "ui/things/mouse_left", {0, Up}},
                                  Lesson{"Tutorial/PC/EDIT_ITEM", "ui/things/mouse_right"},
                                  Lesson{"Tutorial/PC/MOVE_ITEM", "ui/things/mouse_left", {Up / 2, 0}}};
constexpr float Glyph = 0.45f; // makes button glyphs about as large as the other sprites
constexpr std::array ControllerLessons = {Lesson{"Tutorial/Mobile/PLACE_ITEM", "glyphs/action_1", {0, Up}, Glyph},
                                          Lesson{"Tutorial/Mobile/EDIT_ITEM", "glyphs/action_2", {}, Glyph},
                                          Lesson{"Tutorial/Mobile/MOVE_ITEM", "glyphs/action_1", {Up / 2, 0}, Glyph}};

// `step` counts from 1.
const Lesson& LessonOf(size_t step) {
    // A mobile device keeps its own lessons even if a controller was used last. Without a
    // listener, the choice falls to the PC lessons. Step::None has no lesson, so callers check for
    // it first.
    const InputDeviceChangeListener* devices = InputDeviceChangeListener::Instance();
    const bool isByController = devices && devices->lastDeviceClass == DeviceClass::Controller;
    return (Device::IsMobile() ? MobileLessons : isByController ? ControllerLessons : PCLessons).at(step - 1);
}

} // namespace

void BuilderTutorial::Teach(ZBPBuilderScene& scene) {
    // Set before the routine starts, because TeachAll() reads it for its subscription.
    _scene = &scene;
    StartRoutine(TeachAll());
}

Routine BuilderTutorial::TeachAll() {
    constexpr Seconds TimeToLookAround = 1;
    // Subscribes before the first wait, so an object placed during that wait already completes the
    // first lesson. The subscription lasts through the later lessons too: another new object
    // replaces the id, and the hints then point at that one.
    const Subscription placed =
        _scene->Hand().onNewEntityPlaced.Add([this](const TileObject& object) { _placedId = object.id; });
    co_await TimeToLookAround;
    while (ModalDisplayer::AnyModalDisplayed(GetScene()) || _scene->IsPulloutMenuDisplayed())
        co_await NextFrame();
    Preferences stored;
    // Noted before the first lesson, not after the last, so a player who leaves midway counts as
    // having seen the tutorial.
    UserPreferences(stored).SetSeen(UserPreferences::Seen::BuilderTutorial);

    while (IsErasing())
        co_await NextFrame();
    Show(Step::PlaceItem);
    // Taking an object in hand is enough to hide the hint; the next loop then waits until it is
    // placed.
    while (!_scene->Hand().IsMoving() && _placedId.empty())
        co_await NextFrame();
    Show(Step::None);
    while (_placedId.empty())
        co_await NextFrame();
    co_await TimeToLookAround;

    const TileEditor& editor = *_scene->Hud().tileEditor;
    while (IsErasing())
        co_await NextFrame();
    Show(Step::EditItem);
    // Also ends if the object is erased, because there would be nothing left to point at and the
    // lesson could never be completed.
    while (!editor.IsEditing() && IsPlacedObjectThere())
        co_await NextFrame();
    Show(Step::None);
    while (editor.IsEditing() || IsErasing())
        co_await NextFrame();

    Show(Step::MoveItem);
    while (!_scene->Hand().IsMoving() && IsPlacedObjectThere())
        co_await NextFrame();
    GetScene().Destroy(Owner());
    _scene->Guide().UpdateMessagePanel();
}

// Whether the eraser is active. Lessons pause until it is switched off, because they need the default tool.
bool BuilderTutorial::IsErasing() const {
    return _scene->Hud().navBar->eraseToggle->IsOn();
}

void BuilderTutorial::Show(Step step) {
    _step = step;
    // Lets the animation of the new lesson start with its press instead of somewhere in the
    // middle.
    _seconds = 0;
    _scene->Guide().UpdateMessagePanel();
}

TileObjectPtr BuilderTutorial::PlacedObject() const {
    return _scene->Manager().Definition().TileObjectWithId(_placedId, false);
}

// Whether the placed object still exists, in the level or in hand.
bool BuilderTutorial::IsPlacedObjectThere() const {
    // The hand counts as well, because a held object may be absent from the definition. It isn't
    // checked which object the hand holds.
    return PlacedObject() || _scene->Hand().IsMoving();
}

// Points at the placed object if the level has it, otherwise at the card to drag, or at the middle
// of the toolbox if that card isn't found. Draw() asks every frame, so the sprite follows when the
// view scrolls.
Vector2 BuilderTutorial::PlaceToAct() const {
    const Canvas& canvas = _scene->GetCanvas();
    if (const TileObjectPtr object = PlacedObject())
        return _scene->Stage().OnCanvas(LevelEnvironment::CenterForCoordinate(object->startCoordinate), canvas);
    const MainToolbox& toolbox = *_scene->Hud().toolbox;
    const EntityToolboxItem* card = toolbox.Toolbox().GetToolboxItem(ItemToPlace);
    return (card ? card->GetComponent<Element>() : toolbox.GetComponent<Element>())->MiddleOnCanvas();
}

// Shows the hint of the current lesson, worded for the player's input device.
void BuilderTutorial::ShowHint(NotificationPanel& panel) const {
    if (_step == Step::None)
        panel.Dismiss();
    else
        panel.DisplayInfoTerm(std::string(LessonOf(static_cast<size_t>(_step)).term));
}

void BuilderTutorial::Update() {
    _seconds += GetScene().clock.unscaledDelta;
    const std::string_view term = _step == Step::None ? "" : LessonOf(static_cast<size_t>(_step)).term;
    // The term can change within a lesson, when the player switches from mouse to controller:
    // Tutorial/PC/PLACE_ITEM becomes Tutorial/Mobile/PLACE_ITEM. The panel is updated only on such
    // a change, not every frame.
    if (std::exchange(_term, term) != term)
        _scene->Guide().UpdateMessagePanel();
}

// Repeats an animation of a press, a drag and a release.
void BuilderTutorial::Draw(const Painter& painter) {
    constexpr float SecondsOfALesson = 2;
    constexpr float Size = 150; // canvas units per tile
    constexpr float Depth = 0.18f;
    constexpr Vector2 FromFinger = {16, -32}; // from the fingertip to the center of the sprite
    if (_step == Step::None || _scene->Hand().IsMoving() || _scene->Hud().tileEditor->IsEditing() || IsErasing())
        return;
    // Position within the current repetition: after 3 seconds, 3 / 2 = 1.5 wraps to 0.5.
    const float share = Wrapped(_seconds / SecondsOfALesson, 1);
    // Gives 0 up to `from`, 1 beyond `to`, and an eased value between them.
    const auto isPast = [share](float from, float to) {
        return Easing::ApplyEaseToProgress(std::clamp((share - from) / (to - from), 0.f, 1.f),
                                           EaseFunction::SinusoidalInOut);
    };
    const Lesson& lesson = LessonOf(static_cast<size_t>(_step));
    // Rises to 1 as the press begins and falls back to 0 at the release. At share 0.5 it is 1 - 0
    // = 1, so a sprite of size factor 1 shrinks from 150 to 150 * 0.82 = 123.
    const float press = isPast(0.1f, 0.25f) - isPast(0.7f, 0.8f);
    const float size = Size * lesson.size * (1 - Depth * press);
    // The drag runs from 0.25 to 0.7, exactly while the press is held, so the sprite neither
    // slides before pressing nor after letting go.
    const Vector2 place = PlaceToAct() + FromFinger + lesson.way * isPast(0.25f, 0.7f);
    // Fades out over the last 15% of the repetition, which hides the jump back to the start.
    painter.list.Add(*FindSprite(*this, lesson.picture), painter.place * Transform2D::Of(place, 0, {size, size}),
                     painter.order, painter.tint * Color{1, 1, 1, 1 - isPast(0.85f, 1)});
}

} // namespace warren
