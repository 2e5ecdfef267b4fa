/*
 * Gives containers their option in the builder, and names what exploding and character containers
 * can't hold; `KindRules::Containables` takes these names off its list.
 */
#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"

namespace warren {

namespace {

class ContainerRule final : public KindRule {
public:
    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        options.push_back(TileObjectOption::Container);
    }
};

// Containers that explode can't hold bombs or crates, because the explosion would hit them, too.
class ExplosionRule final : public KindRule {
public:
    // The names must match those of the containables group exactly, or nothing is removed.
    std::vector<std::string> ContainableEntityNamesToRemove() const override {
        return {"bomb", "crate_tnt", "crate_wood"};
    }
};

class CharacterRule final : public KindRule {
public:
    std::vector<std::string> ContainableEntityNamesToRemove() const override { return {"goat", "snowman"}; }
};

} // namespace

const KindRule& ComponentRules::Container() {
    // Static, because the table in `KindRules.cpp` keeps a reference to it.
    static const ContainerRule Rule;
    return Rule;
}

const KindRule& ComponentRules::Explosion() {
    static const ExplosionRule Rule;
    return Rule;
}

const KindRule& ComponentRules::Character() {
    static const CharacterRule Rule;
    return Rule;
}

} // namespace warren
