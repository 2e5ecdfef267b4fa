/*
 * Moves one child behind a window, driven by a small state machine. Layout determines the greatest
 * position, input events choose the motion, and Update carries it on each frame: a drag measures
 * the finger's speed, a throw spends that speed, and a glide lets a spring end the movement.
 * Position changes go through MoveTo, which shifts the child and tells subclasses through OnMoved.
 */
#include "ui/Scroll.h"

#include "engine/Record.h"
#include "engine/Scene.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace warren {

const Record<Scroll>& Scroll::Settings() {
    static const Record<Scroll> Fields = {Component::Settings(), {"isHorizontal", &Scroll::_isHorizontal}};
    return Fields;
}

Element* Scroll::Content() const {
    const auto& children = Owner().Children();
    return children.empty() ? nullptr : children.front()->GetComponent<Element>();
}

float Scroll::WishWidth(const Element&) const {
    const Element* content = Content();
    return content ? content->WishWidth() : 0;
}

float Scroll::WishHeight(const Element& element, float width) const {
    return ContentHeight(element, width);
}

float Scroll::ContentHeight(const Element&, float width) const {
    const Element* content = Content();
    return content ? content->WishHeight(width) : 0;
}

void Scroll::Arrange(Element& element, Rect room) {
    Element* content = Content();
    if (!content)
        return;
    if (_isHorizontal) {
        const float width = std::max(content->WishWidth(), room.width);
        content->PutInto({room.x, room.y, width, room.height});
        _size = width - room.width;
    } else {
        const float height = ContentHeight(element, room.width);
        // Aligns the upper edges, as y grows upwards: content 500 high in a room from 0 to 300
        // starts at -200, and the greatest position is 200.
        content->PutInto({room.x, room.YMax() - height, room.width, height});
        _size = std::max(0.f, height - room.height);
    }
    // A drag or a throw may hold the content beyond its ends, so only the other motions are
    // limited here.
    if (_motion == Motion::None || _motion == Motion::Glide)
        MoveTo(std::clamp(_position, 0.f, _size));
}

// Only moves the child, which needs no new layout.
void Scroll::MoveTo(float position) {
    // Comes before the comparison, so that a call from Arrange, which has just placed the content,
    // applies the offset even if the position is unchanged.
    if (Element* content = Content())
        content->Owner().SetLocalPosition(_isHorizontal ? Vector3{-position, 0, 0} : Vector3{0, position, 0});
    if (position == _position)
        return;
    _position = position;
    OnMoved();
}

void Scroll::SetScrollPosition(float position) {
    // Also ends a drag: further OnDrag calls do nothing until the next OnBeginDrag.
    _motion = Motion::None;
    MoveTo(std::clamp(position, 0.f, _size));
}

void Scroll::ScrollTo(float position) {
    // A glide under way keeps its speed and only gets a new target.
    if (_motion != Motion::Glide) {
        _glide.value = _position;
        _glide.velocity = 0;
    }
    _glide.target = std::clamp(position, 0.f, _size);
    _motion = Motion::Glide;
}

bool Scroll::Follows(Vector2 way) const {
    return (std::abs(way.x) > std::abs(way.y)) == _isHorizontal;
}

void Scroll::OnBeginDrag(const PointerEvent&) {
    _motion = Motion::Drag;
    _moved = _speed = _restedFor = 0;
}

// Moves the content with the finger, but only half as far when the content is beyond its ends.
void Scroll::OnDrag(const PointerEvent& event) {
    if (_motion != Motion::Drag)
        return;
    constexpr float Resistance = 0.5f;
    const float way = Along(event.movement) * (IsBeyondEnds() ? Resistance : 1);
    MoveTo(_position + way);
    _moved += way;
}

void Scroll::OnEndDrag(const PointerEvent&) {
    if (_motion != Motion::Drag)
        return;
    constexpr float Resting = 0.08f; // in seconds; a finger that rested longer doesn't throw the content
    if (_restedFor > Resting)
        _speed = 0;
    _motion = Motion::Throw;
}

void Scroll::OnWheel(const PointerEvent& event) {
    constexpr float Step = 60;
    // Counts from the target of a running glide, so that quick turns add up: two steps from 0 lead
    // to 120.
    const float from = _motion == Motion::Glide ? _glide.target : _position;
    // Most mice have only a vertical wheel, so the vertical wheel also scrolls sideways.
    const float sideways = _isHorizontal ? event.wheel.x : 0;
    ScrollTo(from + (sideways != 0 ? sideways : -event.wheel.y) * Step);
}

void Scroll::OnDisable() {
    _motion = Motion::None;
}

void Scroll::Update() {
    const float seconds = GetScene().clock.unscaledDelta;
    if (_motion == Motion::None || seconds <= 0)
        return;
    if (_motion == Motion::Drag) {
        // Smooths the speed, because fingers tremble.
        constexpr float Memory = 0.4f;
        // Takes the sum of all drag events since the last frame.
        const float moved = std::exchange(_moved, 0.f);
        _restedFor = moved == 0 ? _restedFor + seconds : 0;
        // From a speed of 0, 10 units in 0.02 seconds give 500 * 0.6 = 300.
        if (moved != 0)
            _speed = _speed * Memory + moved / seconds * (1 - Memory);
        return;
    }
    if (_motion == Motion::Throw) {
        constexpr float Slowing = 2.5f;
        constexpr float Slowest = 15;
        // The exponential slows equally at any frame rate: after 0.4 seconds about 37% of the
        // speed is left.
        _speed *= std::exp(-Slowing * seconds);
        if (!IsBeyondEnds() && std::abs(_speed) > Slowest) {
            MoveTo(_position + _speed * seconds);
            return;
        }
        // The throw is too slow or has passed an end. Beyond an end, the spring takes over the
        // speed and pulls back to that end; otherwise its target is the present position, so the
        // content stops there.
        _glide.value = _position;
        _glide.velocity = IsBeyondEnds() ? _speed : 0;
        _glide.target = std::clamp(_position, 0.f, _size);
        _motion = Motion::Glide;
    }
    _glide.Advance(seconds);
    MoveTo(_glide.value);
    if (_glide.IsAtRest())
        _motion = Motion::None;
}

} // namespace warren
