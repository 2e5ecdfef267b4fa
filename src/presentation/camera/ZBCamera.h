#pragma once

#include "core/CameraShake.h"
#include "core/Coordinate.h"
#include "core/Easer.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Rect.h"
#include "engine/Routine.h"
#include "engine/graphics/Renderer.h"
#include "engine/input/Impact.h"

#include <functional>
#include <optional>
#include <span>
#include <vector>

namespace warren {

class AudioSystem;
class LevelEntity;
class LevelView;
struct MoveOperation;

// The camera above a level: follows the rabbit, zooms, and shakes at explosions. Belongs to the same
// object as the LevelView.
class ZBCamera final : public Component {
public:
    static constexpr float ZoomOutScale = 1.5f;

    float tilesHeight = 10; // visible rows of tiles
    bool autoPanCamera = true;
    bool disableZoom = false;
    float maxShakeAmplitude = 0.25f;
    float shakeDuration = 0.5f;
    float smoothingTimeX = 0.3f;
    float smoothingTimeY = 0.3f;

    // The level and its surroundings. If this area fits on the screen, the camera shows its centre instead
    // of following the rabbit.
    std::optional<Rect> room;
    // The share of the screen's height that buttons cover at the top. They cover the same share at the bottom.
    float covered = 0;

    // Whether the player wants the camera to shake.
    bool screenShakeEnabled = true;

    // Raised each time the camera has moved by a tile, with the coordinates on the screen and two tiles around it.
    Event<std::span<const Coordinate>> onVisibleCoordinatesUpdated;

    // Raised when a shake begins that is strong enough to let the device vibrate.
    Event<Impact> onImpact;

    // Sets the width of the picture divided by its height. Call this before each frame.
    void SetAspect(float aspect);

    // Call this after LevelView::Watch(). Without an audio system, explosions shake the camera equally at any distance.
    void Watch(LevelView& levelView, AudioSystem* audioSystem);

    View GetView() const { return {_position + _shakeOffset, _halfHeight, _aspect}; }

    // Whether the zoom is changing, or differs from the normal one.
    bool IsZooming() const { return _zoomEaser || _halfHeight != _baseHalfHeight; }
    void Zoom(bool zoomOut, float seconds);
    void ZoomTo(float scaleOfBaseZoom, float seconds);
    Routine WaitForZoomEnd();

    // Stops following the rabbit until FollowRabbit() is called. `onComplete` isn't called if another call
    // interrupts the movement.
    void MoveCameraTo(Vector2 position, float seconds, std::function<void()> onComplete = {});
    // Follows the rabbit again after MoveCameraTo().
    void FollowRabbit();
    // Moves immediately to the position to which the camera would otherwise glide.
    void JumpToTarget();

    // The current position of the rabbit, or its last position if the rabbit has left the level.
    Vector2 PlaceOfRabbit();
    // Sets the position of a rabbit that has left the level, but is still drawn.
    void SetPlaceOfRabbit(Vector2 place) { _placeOfRabbit = place; }

    // Shakes the camera. If it is already shaking, adds up the new amplitudes. The next shake starts when their sum
    // exceeds the current amplitude, or when the current shake ends.
    void QueueShakeAmplitude(float amplitude);

    struct TileSize {
        int width = 0;
        int height = 0;

        bool operator==(const TileSize&) const = default;
    };
    TileSize GetCameraTileSize() const;
    Coordinate GetVisibleMinCoordinate() const; // the lower left tile
    const std::vector<Coordinate>& GetVisibleCoordinates() const { return _visibleCoordinates; }
    // The visible coordinates without ground.
    std::vector<Coordinate> GetOffGroundCoordinates() const;
    void UpdateVisibleCoordinates();

    // Fades to a saturation between 0 (unchanged) and -100 (grey).
    void FadeColorSaturation(float value, float seconds);
    float GetColorSaturation() const { return _colorSaturation; }

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }

private:
    void UpdateResolution() { _halfHeight = _baseHalfHeight = tilesHeight * 0.5f; }
    float VolumeAt(Vector2 position) const;
    void UpdateListener();
    bool IsRoomSeenWhole() const;
    Vector2 DesiredCameraPosition();
    void UpdateCameraPosition(float seconds);
    void AdvanceShake(float seconds);
    void OnEntityWillDestroy(const LevelEntity* destroyer, const LevelEntity& destroyed);
    void OnEntityDidDestroy(const LevelEntity* destroyer, const LevelEntity& destroyed);
    void OnExplosions(std::span<const Vector2> positions);

    std::vector<Subscription> _subscriptions;
    LevelView* _levelView = nullptr;
    AudioSystem* _audioSystem = nullptr;

    const LevelEntity* _followed = nullptr;
    Vector2 _placeOfRabbit;
    Vector2 _position;
    Vector2 _velocity;
    Vector2 _shakeOffset;
    float _baseHalfHeight = 5; // half the height of the view without zoom, in tiles
    float _halfHeight = 5;
    float _aspect = 16.f / 9;
    std::optional<FloatEaser> _zoomEaser;
    std::optional<VectorEaser> _moveEaser;
    std::function<void()> _onMoveComplete;
    std::vector<Coordinate> _visibleCoordinates;
    Vector2 _visibleFrom; // position of the camera when `_visibleCoordinates` was computed
    TileSize _visibleSize;
    std::optional<CameraShake> _shake;
    float _queuedShakeAmplitude = 0;
    float _colorSaturation = 0;
    std::optional<FloatEaser> _saturationEaser;
};

} // namespace warren
