#include "builder/kinds/CellOccupants.h"
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"

namespace warren {

namespace {

class PortalRule final : public KindRule {
public:
    bool IsValidPlacement(const EditedLevel& level, const TileObject& object, Coordinate cell) const override {
        return !object.IsObstacleType(ObstacleType::PortalGround) || CellOccupants::IsFreeToEnter(level, object, cell);
    }
};

class PortalWallRule final : public KindRule {
public:
    // Lets new gates start closed.
    void ApplyTileObjectDefaults(TileObject& object) const override { BeginOff(object); }

    // A gate's id says where it leads. There is one option for each type of destination.
    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        options.insert(options.end(), {TileObjectOption::LinkRealm, TileObjectOption::LinkLevelPack,
                                       TileObjectOption::LinkCommunityFilter});
    }
};

} // namespace

const KindRule& ComponentRules::Portal() {
    static const PortalRule Rule;
    return Rule;
}

const KindRule& ComponentRules::PortalWall() {
    static const PortalWallRule Rule;
    return Rule;
}

} // namespace warren
