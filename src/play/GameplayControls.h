#pragma once

#include "play/Controls.h"
#include "play/GameplayActionSet.h"

namespace warren {

class GameplayManager;

// All input of the player during play: touches, mouse, keyboard and controller. Must come before GameplayManager on the
// same object, so that the rabbit moves in the same frame as the input.
class GameplayControls final : public Controls {
public:
    GameplayActionSet actionSet;
    bool controllerEnabled = true; // if false, only swipes move the rabbit

    float minInchesForSwipe = 0.055f;
    float screenDotsPerInch = 96;
    bool isTouchScreen = false; // if true, a long press or a second finger zooms out

    void OnStart() override;
    void Update() override;

    // Whether the current touch has already been used for a swipe.
    bool HasSwiped() const { return primaryTouchInfo.isActive && primaryTouchInfo.id == _lastSwipeTouchId; }

    // The move that the player wants to make in this frame, or None.
    Direction CurrentMoveDirection() const;
    // Discards the last swipe. Otherwise it is kept until it can be used.
    void ClearInput() { _swipeDirection = Direction::None; }

    // While zoomed out, the player sees more of the level but can't move.
    bool IsZooming() const { return _isZooming; }
    void BeginZoom() { _isZooming = true; }
    void EndZoom() { _isZooming = false; }

    // How far the player has dragged the view away from the rabbit while zoomed out, in tiles.
    Vector2 CurrentPanTranslation() const;

protected:
    void PrimaryLongPressBegin(const TouchInfo&) override { BeginTouchZoom(); }
    void PrimaryLongPressEnd(const TouchInfo&) override { EndTouchZoom(); }
    void PrimaryDragDidUpdate(const TouchInfo& touch) override { UpdateSwipeDirection(touch); }
    void PrimaryDragDidEnd(const TouchInfo& touch) override { UpdateSwipeDirection(touch); }
    void SecondaryTouchDidBegin(const TouchInfo&) override { BeginTouchZoom(); }
    void SecondaryTouchDidEnd(const TouchInfo&) override { EndTouchZoom(); }

private:
    void BeginTouchZoom();
    void EndTouchZoom();
    void UpdateSwipeDirection(const TouchInfo& touch);
    Direction SwipeDirectionOf(const TouchInfo& touch) const;

    GameplayManager* _gameplayManager = nullptr;
    Direction _swipeDirection = Direction::None;
    int _lastSwipeTouchId = -1;
    bool _isZooming = false;
};

} // namespace warren
