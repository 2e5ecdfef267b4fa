#include "workshop/builder/BuilderCamera.h"

#include "builder/BuilderContext.h"
#include "engine/Preferences.h"
#include "presentation/camera/ZBCamera.h"

#include <algorithm>
#include <string_view>

namespace warren {

namespace {

constexpr std::string_view ZoomPreference = "mobile_zoom_out";
constexpr float EaseSeconds = 0.4f;
constexpr float ZoomSeconds = 0.15f;

Vector3 InSpace(Vector2 place) {
    return {place.x, place.y, 0};
}

} // namespace

BuilderCamera::BuilderCamera(ZBCamera& camera, BuilderContext& context) : _camera(camera), _context(context) {
    if (Preferences().GetInt(ZoomPreference) != 0)
        Zoom(true);
}

Vector2 BuilderCamera::Place() const {
    return _context.cameraPosition.value_or(Vector2());
}

void BuilderCamera::MoveTo(Vector2 place) {
    _easer.reset();
    _context.cameraPosition = place;
}

void BuilderCamera::EaseTo(Vector2 place) {
    _easer.emplace(InSpace(Place()), InSpace(place), EaseSeconds, EaseFunction::CubicOut);
}

void BuilderCamera::PanTo(Vector2 place) {
    const Coordinate size = _context.definition->gridSize;
    MoveTo({std::clamp(place.x, -PanPadding, static_cast<float>(size.x) + PanPadding),
            std::clamp(place.y, -PanPadding, static_cast<float>(size.y) + PanPadding)});
}

void BuilderCamera::ToggleZoom() {
    Zoom(!_isZoomedOut);
    Preferences().SetInt(ZoomPreference, _isZoomedOut ? 1 : 0);
}

void BuilderCamera::Zoom(bool isZoomedOut) {
    _isZoomedOut = isZoomedOut;
    _camera.Zoom(isZoomedOut, ZoomSeconds);
}

void BuilderCamera::SetCovered(float top, float bottom) {
    _shiftOfMiddle = (top - bottom) / 2;
}

void BuilderCamera::Advance(float seconds) {
    if (_easer) {
        const Vector3 place = _easer->Update(seconds);
        _context.cameraPosition = {place.x, place.y};
        if (_easer->IsComplete())
            _easer.reset();
    }
    const float height = 2 * _camera.GetView().halfHeight;
    _camera.MoveCameraTo(Place() + Vector2{0, _shiftOfMiddle * height}, 0);
}

} // namespace warren
