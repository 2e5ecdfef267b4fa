#pragma once

#include "core/Easer.h"
#include "engine/Vector.h"

#include <optional>

namespace warren {

struct BuilderContext;
class ZBCamera;

// Controls the builder's view. The position is stored in the BuilderContext, so it's kept while the player
// tries the level out.
class BuilderCamera {
public:
    static constexpr float PanPaddingSize = 3; // tiles beyond the edge of the level

    BuilderCamera(ZBCamera& camera, BuilderContext& context);

    Vector2 Place() const;
    Vector2 Aim() const; // position after the current animation
    void MoveTo(Vector2 place);
    void EaseTo(Vector2 place);
    // Moves to a position chosen by the player: at most a little beyond the edge of the level.
    void PanTo(Vector2 place);

    // Call while the player drags something. Scrolls the view if the pointer stays near the edge, but not if it only
    // passes there. `onScreen` is relative to the center of the screen; 1 is half the screen's height.
    void FollowHand(Vector2 onScreen, float seconds);

    // Zooms out, or in again. The setting is stored for the next visit.
    void ToggleZoom();
    // Restores the zoom without an animation, after the level has been rebuilt.
    void RestoreZoom();
    bool IsZoomedOut() const { return _isZoomedOut; }

    // How much of the screen the interface covers at the top and at the bottom, from 0 to 1. The view is
    // centered in the rest.
    void SetCovered(float top, float bottom);

    void Advance(float seconds);

private:
    ZBCamera& _camera;
    BuilderContext& _context;
    std::optional<VectorEaser> _easer;
    float _coveredAbove = 0; // share of the screen's height
    float _coveredBelow = 0;
    Vector2 _hand;            // last position of the pointer
    float _secondsAtEdge = 0; // how long the pointer has been near the edge
    bool _isZoomedOut = false;
};

} // namespace warren
