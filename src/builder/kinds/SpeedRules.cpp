/*
 * Gives enemies, engines and rivers a default speed and an option to change it, and takes that
 * option away from skeletons. One rule class serves several kinds, which differ only in the values
 * passed to its constructor.
 */
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"

namespace warren {

namespace {

class SpeedRule final : public KindRule {
public:
    explicit SpeedRule(int32_t speed, bool turns = false) : _speed(speed), _turns(turns) {}

    // Overwrites any speed that the object already has.
    void ApplyTileObjectDefaults(TileObject& object) const override { object.speed = _speed; }
    bool Turns() const override { return _turns; }

    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        options.push_back(TileObjectOption::Speed);
    }

private:
    int32_t _speed;
    bool _turns;
};

// Skeletons walk in the direction that they face, and their speed can't be set. Other enemies can't be turned.
class SkeletonRule final : public KindRule {
public:
    bool Turns() const override { return true; }
    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        // Removes only what is already in the list, so this must run after the rule that adds
        // `Speed`. If the option isn't there, nothing happens.
        std::erase(options, TileObjectOption::Speed);
    }
};

} // namespace

const KindRule& ComponentRules::Enemy() {
    static const SpeedRule Rule(2);
    return Rule;
}

const KindRule& ComponentRules::Skeleton() {
    static const SkeletonRule Rule;
    return Rule;
}

const KindRule& ComponentRules::Engine() {
    static const SpeedRule Rule(2);
    return Rule;
}

const KindRule& ComponentRules::River() {
    // Starts at speed 1 instead of 2, and can be turned, unlike the enemies and engines above.
    static const SpeedRule Rule(1, true);
    return Rule;
}

} // namespace warren
