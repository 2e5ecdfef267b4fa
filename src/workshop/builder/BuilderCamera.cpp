/*
 * Keeps the builder's view at a place in the level and moves the camera there. Jumps, pans, edge
 * scrolling and easing change the place, but the camera itself only follows in Advance, which has
 * to run every frame. Until a place is stored, the view is at the origin. Zoom is separate: it is
 * read from the preferences on construction, but applied only by ToggleZoom or RestoreZoom.
 */
#include "workshop/builder/BuilderCamera.h"

#include "builder/BuilderContext.h"
#include "engine/Preferences.h"
#include "presentation/camera/ZBCamera.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <utility>

namespace warren {

namespace {

constexpr std::string_view ZoomPreference = "mobile_zoom_out";
constexpr float EaseSeconds = 0.4f;
constexpr float ZoomSeconds = 0.15f;

Vector3 InSpace(Vector2 place) {
    return {place.x, place.y, 0};
}

} // namespace

BuilderCamera::BuilderCamera(ZBCamera& camera, BuilderContext& context)
    : _camera(camera), _context(context), _isZoomedOut(Preferences().GetInt(ZoomPreference) != 0) {}

Vector2 BuilderCamera::Place() const {
    return _context.lastBuilderCameraPosition.value_or(Vector2());
}

Vector2 BuilderCamera::Aim() const {
    return _easer ? Vector2{_easer->end.x, _easer->end.y} : Place();
}

void BuilderCamera::MoveTo(Vector2 place) {
    // Ends a running animation, which would otherwise overwrite the new place in the next Advance.
    _easer.reset();
    _context.lastBuilderCameraPosition = place;
}

void BuilderCamera::EaseTo(Vector2 place) {
    _easer.emplace(InSpace(Place()), InSpace(place), EaseSeconds, EaseFunction::CubicOut);
}

void BuilderCamera::PanTo(Vector2 place) {
    const Coordinate size = _context.definition->gridSize;
    MoveTo({std::clamp(place.x, -PanPaddingSize, static_cast<float>(size.x) + PanPaddingSize),
            std::clamp(place.y, -PanPaddingSize, static_cast<float>(size.y) + PanPaddingSize)});
}

void BuilderCamera::FollowHand(Vector2 onScreen, float seconds) {
    constexpr float EdgeWidth = 0.2f;
    constexpr float SecondsToPass = 0.25f;
    constexpr float TilesPerSecond = 9; // scrolling speed at the edge of the screen
    // Returns 0 away from the edges, and up to -1 or 1 at them. With max 1.6, a pointer at 1.5
    // gives (1.5 - 1.6 + 0.2) / 0.2 = 0.5, half the full speed.
    const auto beyond = [](float place, float min, float max) {
        const float way = std::min(place - min - EdgeWidth, 0.f) + std::max(place - max + EdgeWidth, 0.f);
        return std::clamp(way / EdgeWidth, -1.f, 1.f);
    };
    const float aspect = _camera.GetView().aspect;
    const Vector2 way = {beyond(onScreen.x, -aspect, aspect),
                         beyond(onScreen.y, 2 * _coveredBelow - 1, 1 - 2 * _coveredAbove)};
    const Vector2 moved = onScreen - std::exchange(_hand, onScreen);
    const auto isLeaving = [seconds](float edge, float movement) {
        constexpr float LeastSpeed = 0.1f;
        return edge * movement < 0 && std::abs(movement) > LeastSpeed * seconds;
    };
    // A pointer that moves back towards the middle restarts the wait, as does a call with no time.
    const bool isPassing = way == Vector2() || isLeaving(way.x, moved.x) || isLeaving(way.y, moved.y);
    _secondsAtEdge = isPassing || seconds <= 0 ? 0 : _secondsAtEdge + seconds;
    if (_secondsAtEdge > SecondsToPass)
        PanTo(Place() + way * (TilesPerSecond * seconds));
}

void BuilderCamera::ToggleZoom() {
    _isZoomedOut = !_isZoomedOut;
    _camera.Zoom(_isZoomedOut, ZoomSeconds);
    Preferences().SetInt(ZoomPreference, _isZoomedOut ? 1 : 0);
}

void BuilderCamera::RestoreZoom() {
    _camera.Zoom(_isZoomedOut, 0);
}

void BuilderCamera::SetCovered(float top, float bottom) {
    _coveredAbove = top;
    _coveredBelow = bottom;
}

void BuilderCamera::Advance(float seconds) {
    if (_easer) {
        const Vector3 place = _easer->Update(seconds);
        // Aim needs the easer, so the exact end is stored before the easer is reset.
        _context.lastBuilderCameraPosition = _easer->IsComplete() ? Aim() : Vector2{place.x, place.y};
        if (_easer->IsComplete())
            _easer.reset();
    }
    const float height = 2 * _camera.GetView().halfHeight;
    // With 0.2 covered above and 0.1 below, the camera goes up by 0.05 of the height, so the place
    // appears in the middle of the free part.
    _camera.MoveCameraTo(Place() + Vector2{0, (_coveredAbove - _coveredBelow) / 2 * height}, 0);
}

} // namespace warren
