/*
 * Remembers an offset from the centre of a ground and adds it to the centre of that ground's view,
 * so that something placed there follows the ground as it is shown.
 */
#include "presentation/decals/PlaceOnGround.h"

#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

PlaceOnGround::PlaceOnGround(Vector2 position, LevelEntity* ground)
    : _ground(ground), _isOnGround(ground), _offset(ground ? position - ground->WorldCenter() : Vector2()),
      _position(position) {}

const EntityView* PlaceOnGround::GroundView(const LevelView& levelView) const {
    const LevelEntity* ground = _ground.Get();
    return ground ? levelView.FindView(*ground) : nullptr;
}

Vector2 PlaceOnGround::Position(const LevelView& levelView) {
    // With an offset of (0.5, 0), a view centred at (6, 2) gives (6.5, 2). Without a view, the
    // result of the last call stands.
    if (const EntityView* view = GroundView(levelView))
        _position = view->Center() + _offset;
    return _position;
}

} // namespace warren
