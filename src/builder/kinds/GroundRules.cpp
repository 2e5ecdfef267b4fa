/*
 * Offers options for grounds by their type: solid and breakable ones get a freezing option of
 * their own and music, others get none.
 */
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"

namespace warren {

namespace {

class GroundRule final : public KindRule {
public:
    void AddOptions(const EditedLevel&, const TileObject& object,
                    std::vector<TileObjectOption>& options) const override {
        if (object.IsGroundType(GroundType::Solid))
            options.push_back(TileObjectOption::FreezeGroundToggle);
        else if (object.IsGroundType(GroundType::Breakable) || object.IsGroundType(GroundType::BreakableIce))
            options.push_back(TileObjectOption::FreezeGroundBreakableToggle);
        else
            return;
        // Reached only by solid and breakable grounds, because the others have returned.
        options.push_back(TileObjectOption::Music);
    }
};

} // namespace

const KindRule& ComponentRules::Ground() {
    static const GroundRule Rule;
    return Rule;
}

} // namespace warren
