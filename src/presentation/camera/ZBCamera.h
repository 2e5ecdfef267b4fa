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

// Looks at a level from above: follows the rabbit, zooms out and in, and trembles when something blows up. It stands
// beside the LevelView, which draws what it sees.
class ZBCamera final : public Component {
public:
    static constexpr float ZoomOutScale = 1.5f;

    float tilesHeight = 10; // rows of tiles on the screen
    bool autoPanCamera = true;
    bool disableZoom = false;
    float maxShakeAmplitude = 0.25f;
    float shakeDuration = 0.5f;
    float smoothingTimeX = 0.3f;
    float smoothingTimeY = 0.3f;

    // The level with what is seen around it. When all of it fits on the screen, the camera shows its middle instead of
    // following the rabbit.
    std::optional<Rect> room;
    // Buttons lie at the upper and at the lower edge: a share of the picture's height each.
    float covered = 0;

    // The player's wish.
    bool screenShakeEnabled = true;

    // Raised after each tile of movement, with the coordinates on the screen and two tiles around it.
    Event<std::span<const Coordinate>> onVisibleCoordinatesUpdated;

    // A shake began that hands should feel.
    Event<Impact> onImpact;

    // Set by whoever owns the picture, before each frame: width by height.
    void SetAspect(float aspect);

    // After the LevelView has begun to watch; without sound everything is equally near.
    void Watch(LevelView& levelView, AudioSystem* audioSystem);

    View GetView() const { return {_position + _shakeOffset, _halfHeight, _aspect}; }

    // Also while it stays zoomed out.
    bool IsZooming() const { return _zoomEaser || _halfHeight != _baseHalfHeight; }
    void Zoom(bool zoomOut, float seconds);
    void ZoomTo(float scaleOfBaseZoom, float seconds);
    Routine WaitForZoomEnd();

    // Stops following the rabbit until `FollowRabbit`. `onComplete` isn't called when another call interrupts the way.
    void MoveCameraTo(Vector2 position, float seconds, std::function<void()> onComplete = {});
    // Wherever it has been sent.
    void FollowRabbit();
    // To where it would go by itself, without a way.
    void JumpToTarget();

    // Where it is, or was last.
    Vector2 PlaceOfRabbit();
    // Where it is seen once it has left the level.
    void SetPlaceOfRabbit(Vector2 place) { _placeOfRabbit = place; }

    // Requests that come while it shakes add up until they are stronger than what is left of it.
    void QueueShakeAmplitude(float amplitude);

    struct TileSize {
        int width = 0;
        int height = 0;

        bool operator==(const TileSize&) const = default;
    };
    TileSize GetCameraTileSize() const;
    Coordinate GetVisibleMinCoordinate() const; // of the lower left tile
    const std::vector<Coordinate>& GetVisibleCoordinates() const { return _visibleCoordinates; }
    // The visible coordinates without ground.
    std::vector<Coordinate> GetOffGroundCoordinates() const;
    void UpdateVisibleCoordinates();

    // 0 is as it is, -100 grey.
    void FadeColorSaturation(float value, float seconds);
    float GetColorSaturation() const { return _colorSaturation; }

    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }

private:
    void UpdateResolution() { _halfHeight = _baseHalfHeight = tilesHeight * 0.5f; }
    float VolumeAt(Vector2 position) const;
    void TellListener();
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
    float _baseHalfHeight = 5; // while it isn't zoomed
    float _halfHeight = 5;
    float _aspect = 16.f / 9;
    std::optional<FloatEaser> _zoomEaser;
    std::optional<VectorEaser> _moveEaser;
    std::function<void()> _onMoveComplete;
    std::vector<Coordinate> _visibleCoordinates;
    Vector2 _visibleFrom; // where it was when these were found
    TileSize _visibleSize;
    std::optional<CameraShake> _shake;
    float _queuedShakeAmplitude = 0;
    float _colorSaturation = 0;
    std::optional<FloatEaser> _saturationEaser;
};

} // namespace warren
