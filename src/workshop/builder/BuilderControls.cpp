#include "workshop/builder/BuilderControls.h"

#include "core/InputExtensions.h"
#include "engine/Scene.h"
#include "engine/input/InputDevices.h"
#include "simulation/LevelEnvironment.h"
#include "ui/Canvas.h"
#include "workshop/builder/BuilderStage.h"

#include <algorithm>

namespace warren {

namespace {

// What a finger carries is seen that far above it, whether the level is large or small.
constexpr float Lift = 0.6f;
constexpr float LiftZoomedOut = 0.9f;

BuilderPointer::Button ButtonOf(MouseButton button) {
    switch (button) {
    case MouseButton::Right:
        return BuilderPointer::Button::Right;
    case MouseButton::Middle:
        return BuilderPointer::Button::Middle;
    default:
        return BuilderPointer::Button::Left;
    }
}

} // namespace

void BuilderControls::Watch(BuilderStage& stage, const InputDevices& devices) {
    _stage = &stage;
    _devices = &devices;
}

void BuilderControls::SetTool(BuilderTool& tool) {
    if (_tool)
        _tool->Cancel();
    _tool = &tool;
    for (Press& press : _presses)
        press.role = press.role == Role::Pan ? Role::Pan : Role::Nothing;
}

BuilderPointer BuilderControls::PointerAt(const PointerEvent& event) const {
    const Canvas& canvas = *GetComponent<Element>()->GetCanvas();
    const Vector2 size = canvas.Root().Size();
    const std::vector<SceneObject*> hits = canvas.HitsAt(event.position);

    BuilderPointer pointer;
    pointer.id = static_cast<int>(event.pointer);
    pointer.world = _stage->PlaceInLevel((event.position - size * 0.5f) * (2 / size.y));
    pointer.cell = LevelEnvironment::CoordinateAt(pointer.world);
    pointer.button = ButtonOf(event.button);
    pointer.isTouch = event.IsTouch();
    pointer.isOverInterface = hits.empty() || hits.front() != &Owner();
    if (pointer.isTouch)
        pointer.lift = _stage->Camera().IsZoomedOut() ? LiftZoomedOut : Lift;
    pointer.command = InputExtensions::IsCommandPressed(*_devices);
    pointer.alt = InputExtensions::IsAltPressed(*_devices);
    pointer.shift = InputExtensions::IsShiftPressed(*_devices);
    return pointer;
}

BuilderControls::Press* BuilderControls::Find(const PointerEvent& event) {
    const auto found = std::ranges::find_if(_presses, [&](const Press& press) {
        return press.event.pointer == event.pointer && press.event.button == event.button;
    });
    return found == _presses.end() ? nullptr : &*found;
}

bool BuilderControls::IsOtherFingerDown(const Press& press) const {
    return std::ranges::any_of(_presses, [&](const Press& other) {
        return &other != &press && other.event.IsTouch() && press.event.IsTouch();
    });
}

void BuilderControls::OnPointerDown(const PointerEvent& event) {
    _isMouseInUse = !event.IsTouch();
    std::erase_if(_presses, [&](const Press& press) { // whose end was never told
        return press.event.pointer == event.pointer && press.event.button == event.button;
    });
    _presses.push_back({event});
    _tool->Press(PointerAt(event));
}

// It begins where it was pressed; the way from there is the first drag.
void BuilderControls::OnBeginDrag(const PointerEvent& event) {
    Press* press = Find(event);
    if (!press || press->role == Role::Nothing)
        return;
    press->event = event;
    press->event.position = event.pressedAt;
    const BuilderPointer pointer = PointerAt(press->event);
    const bool isRight = event.button == MouseButton::Right;
    const bool isPan = press->role != Role::Holding &&
                       (isRight || (event.IsTouch() && IsOtherFingerDown(*press)) || !_tool->WantsDrag(pointer));
    if (isPan) {
        BeginPan(*press);
    } else if (event.button == MouseButton::Left) {
        press->role = press->role == Role::Holding ? Role::Holding : Role::Drag;
        _tool->BeginDrag(pointer);
    }
}

// With all fingers, whatever they were about: nobody draws with two.
void BuilderControls::BeginPan(Press& press) {
    press.role = Role::Pan;
    for (Press& other : _presses) {
        if (!press.event.IsTouch() || !other.event.IsTouch() || other.role == Role::Holding)
            continue;
        if (other.role == Role::Drag)
            _tool->EndDrag(PointerAt(other.event));
        other.role = Role::Pan;
    }
    RememberPan();
}

void BuilderControls::RememberPan() {
    _panStart = MiddleOfPan();
    _viewStart = _stage->Camera().Place();
}

Vector2 BuilderControls::MiddleOfPan() const {
    Vector2 sum;
    float count = 0;
    for (const Press& press : _presses) {
        if (press.role != Role::Pan)
            continue;
        sum = sum + press.event.position;
        ++count;
    }
    return count > 0 ? sum * (1 / count) : sum;
}

void BuilderControls::OnDrag(const PointerEvent& event) {
    Press* press = Find(event);
    if (!press)
        return;
    press->event = event;
    if (press->role == Role::Drag || press->role == Role::Holding) {
        _tool->Drag(PointerAt(event));
    } else if (press->role == Role::Pan) {
        const float height = GetComponent<Element>()->GetCanvas()->Root().Size().y;
        const Vector2 way = (MiddleOfPan() - _panStart) * (2 / height);
        _stage->Camera().PanTo(_viewStart - (_stage->PlaceInLevel(way) - _stage->PlaceInLevel({})));
    }
}

void BuilderControls::OnPointerUp(const PointerEvent& event) {
    const Press* found = Find(event);
    if (!found)
        return;
    const Role role = found->role;
    _presses.erase(_presses.begin() + (found - _presses.data()));
    if (role == Role::Nothing)
        return;
    const BuilderPointer pointer = PointerAt(event);
    _tool->Release(pointer);
    if (role == Role::Drag || role == Role::Holding)
        _tool->EndDrag(pointer);
    else if (role == Role::Click && !pointer.isOverInterface)
        _tool->Click(pointer);
    else if (role == Role::Pan)
        RememberPan();
}

void BuilderControls::OnWheel(const PointerEvent& event) {
    if (event.wheel.y != 0 && _stage->Camera().IsZoomedOut() == (event.wheel.y > 0))
        _stage->Camera().ToggleZoom();
}

void BuilderControls::Update() {
    if (!_tool)
        return; // the level is still to come
    for (size_t i = 0; i < _presses.size(); ++i)
        AwaitLongPress(_presses[i], GetScene().clock.unscaledDelta);
    Hover();
}

// The mouse has other buttons instead, and whoever clicks slowly clicks.
void BuilderControls::AwaitLongPress(Press& press, float seconds) {
    if (!press.event.IsTouch() || press.role != Role::Click)
        return;
    press.seconds += seconds;
    if (press.seconds < SecondsToLongPress)
        return;
    press.role = Role::Nothing;
    const auto other = std::ranges::find_if(
        _presses, [](const Press& each) { return each.event.IsTouch() && each.role == Role::Click; });
    if (other != _presses.end()) {
        if (_tool->LongPress(PointerAt(press.event), PointerAt(other->event)))
            press.role = other->role = Role::Holding;
        return;
    }
    if (_tool->LongPress(PointerAt(press.event)))
        press.role = Role::Holding;
    else
        _stage->Camera().ToggleZoom();
}

// In every frame: the level may move under a mouse that lies still.
void BuilderControls::Hover() {
    const Mouse& mouse = _devices->GetMouse();
    _isMouseInUse |= mouse.movement != Vector2();
    if (!_isMouseInUse || !_presses.empty())
        return;
    PointerEvent event;
    event.position = GetComponent<Element>()->GetCanvas()->FromPixels(mouse.position);
    _tool->Hover(PointerAt(event));
}

} // namespace warren
