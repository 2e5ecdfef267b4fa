#pragma once

#include "play/Controls.h"
#include "play/GameplayActionSet.h"

namespace warren {

class GameplayManager;

// Everything the player does with fingers, mouse, keyboard or controller during play. Stands on the object of the
// gameplay manager, before it, so that a move is made in the frame in which it was asked for.
class GameplayControls final : public Controls {
public:
    GameplayActionSet actionSet;
    bool controllerEnabled = true; // otherwise only swipes move

    float minInchesForSwipe = 0.055f;
    float screenDotsPerInch = 96;
    bool isTouchScreen = false; // where a long press or a second finger zooms

    void OnStart() override;
    void Update() override;

    // The touch that goes on has given its swipe.
    bool HasSwiped() const { return primaryTouchInfo.isActive && primaryTouchInfo.id == _lastSwipeTouchId; }

    // The move wanted this frame.
    Direction CurrentMoveDirection() const;
    // Forgets the swipe, which otherwise waits.
    void ClearInput() { _swipeDirection = Direction::None; }

    // The player looks at the level from afar, and makes no moves.
    bool IsZooming() const { return _isZooming; }
    void BeginZoom() { _isZooming = true; }
    void EndZoom() { _isZooming = false; }

    // How far from the rabbit the player has dragged the view meanwhile, in tiles.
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
