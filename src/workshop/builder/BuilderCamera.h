#pragma once

#include "core/Easer.h"
#include "engine/Vector.h"

#include <optional>

namespace warren {

struct BuilderContext;
class ZBCamera;

// Where the builder looks. Its place is kept for whoever comes back from trying the level out.
class BuilderCamera {
public:
    static constexpr float PanPaddingSize = 3; // tiles beyond the edge of the level

    BuilderCamera(ZBCamera& camera, BuilderContext& context);

    Vector2 Place() const;
    Vector2 Aim() const; // where it will be once it has come to rest
    void MoveTo(Vector2 place);
    void EaseTo(Vector2 place);
    // By the player's hand: no further than a little beyond the level.
    void PanTo(Vector2 place);

    // Something is carried there, from the middle of the screen, in halves of its height: near the edge of what is seen
    // the view goes along, unless it is only passing by or on its way back from there.
    void FollowHand(Vector2 onScreen, float seconds);

    // Out and in again. How it was left is how the next visit begins.
    void ToggleZoom();
    // At once, where the level has been built anew and is seen from near again.
    void RestoreZoom();
    bool IsZoomedOut() const { return _isZoomedOut; }

    // What the interface covers at the upper and the lower edge, in shares of the picture's height: the place is in the
    // middle of the rest.
    void SetCovered(float top, float bottom);

    void Advance(float seconds);

private:
    ZBCamera& _camera;
    BuilderContext& _context;
    std::optional<VectorEaser> _easer;
    float _coveredAbove = 0; // in heights of the picture
    float _coveredBelow = 0;
    Vector2 _hand;            // where it was last
    float _secondsAtEdge = 0; // that something is held there
    bool _isZoomedOut = false;
};

} // namespace warren
