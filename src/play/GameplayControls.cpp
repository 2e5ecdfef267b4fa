/*
 * Combines touches, keys and controller into one move direction, a zoom state and a pan of the
 * view. The drag callbacks of Controls store a swipe, which stays until ClearInput() or a newer
 * swipe, while keys and buttons count only in the frame in which they are pressed.
 */
#include "play/GameplayControls.h"

#include "core/VectorExtensions.h"
#include "play/GameplayManager.h"
#include "play/Steering.h"

#include <algorithm>

namespace warren {

namespace {

bool IsDiagonal(Direction8 direction) {
    return DirectionExtensions::ToDirections(direction).size() == 2;
}

} // namespace

void GameplayControls::OnStart() {
    _gameplayManager = GetComponent<GameplayManager>();
}

void GameplayControls::Update() {
    Controls::Update();
    actionSet.Update();
    // The release isn't tied to `isEnabled`, so a zoom can still end if the actions are disabled
    // while the key is held.
    if (actionSet.zoomOut.WasPressed() && actionSet.isEnabled)
        BeginZoom();
    else if (actionSet.zoomOut.WasReleased())
        EndZoom();
}

Direction GameplayControls::CurrentMoveDirection() const {
    if (!controllerEnabled)
        return _swipeDirection;
    if (!actionSet.isEnabled)
        return Direction::None;
    if (const Direction direction = actionSet.MoveDirection(); direction != Direction::None)
        return direction;
    const LevelEntity* player = _gameplayManager ? _gameplayManager->Environment().localPlayer : nullptr;
    // Reached when the stick is near its centre: the button then moves the rabbit the way it
    // looks.
    if (actionSet.moveInDirection.WasPressed() && player)
        return Steering::LookDirection(*player);
    return _swipeDirection;
}

void GameplayControls::BeginTouchZoom() {
    if (isTouchScreen && _gameplayManager && _gameplayManager->ShouldAcceptPlayerInput())
        BeginZoom();
}

void GameplayControls::EndTouchZoom() {
    // Doesn't ask ShouldAcceptPlayerInput(), which is false during a zoom and would keep the zoom
    // from ending.
    if (isTouchScreen)
        EndZoom();
}

// Dragging moves the level, so the view moves in the opposite direction.
Vector2 GameplayControls::CurrentPanTranslation() const {
    constexpr float PanPerDrag = -1.25f;
    const TouchInfo& touch = primaryTouchInfo.isActive ? primaryTouchInfo : secondaryTouchInfo;
    if (!_isZooming || !_gameplayManager || !touch.dragTotalTranslation)
        return {};
    const Vector2 pan = *touch.dragTotalTranslation * PanPerDrag;
    const Coordinate half = _gameplayManager->Environment().Definition().gridSize / 2;
    const Vector2 farthest = {static_cast<float>(half.x), static_cast<float>(half.y)};
    // Limits the pan to half the grid. On a grid 10 tiles wide, a drag of 6 gives -7.5, which
    // becomes -5.
    return {std::clamp(pan.x, -farthest.x, farthest.x), std::clamp(pan.y, -farthest.y, farthest.y)};
}

// Each touch gives only one swipe, however long it lasts.
void GameplayControls::UpdateSwipeDirection(const TouchInfo& touch) {
    if (touch.id == _lastSwipeTouchId)
        return;
    const Direction direction = SwipeDirectionOf(touch);
    if (direction == Direction::None)
        return;
    _swipeDirection = direction;
    _lastSwipeTouchId = touch.id;
}

// Usually the last few positions decide the direction, so that a quick turn of the finger is noticed. If they are too
// close together or diagonal, the whole way since the start of the touch decides.
Direction GameplayControls::SwipeDirectionOf(const TouchInfo& touch) const {
    const auto& positions = touch.recentTouchPositions;
    // Takes an older position if there is one, and a nearer one while the touch is still young.
    const auto& reference = positions[3] ? positions[3] : positions[2] ? positions[2] : positions[1];
    if (!reference)
        return Direction::None;

    // With the default values this is 0.055 * 96 = 5.28 pixels.
    const float minPixelsForSwipe = minInchesForSwipe * screenDotsPerInch;
    const Vector2 current = touch.CurrentTouchPosition();
    const Vector2 begin = *touch.touchBeginPosition;
    if (VectorExtensions::DistanceTo(*reference, current) >= minPixelsForSwipe) {
        // A diagonal gives no clear direction, so the start of the touch replaces the reference.
        const bool isSlanting = IsDiagonal(DirectionExtensions::Direction8Towards(*reference, current));
        return DirectionExtensions::DirectionTowards(isSlanting ? begin : *reference, current);
    }
    if (VectorExtensions::DistanceTo(begin, current) >= minPixelsForSwipe)
        return DirectionExtensions::DirectionTowards(begin, current);
    return Direction::None;
}

} // namespace warren
