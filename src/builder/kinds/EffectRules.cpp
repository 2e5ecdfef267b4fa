#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"

namespace warren {

namespace {

// An object that may begin under an effect.
class EffectRule final : public KindRule {
public:
    explicit EffectRule(TileObjectOption option) : _option(option) {}

    void AddOptions(const EditedLevel&, const TileObject&, std::vector<TileObjectOption>& options) const override {
        options.push_back(_option);
    }

private:
    TileObjectOption _option;
};

} // namespace

const KindRule& ComponentRules::Freezable() {
    static const EffectRule Rule(TileObjectOption::FreezeToggle);
    return Rule;
}

const KindRule& ComponentRules::Charmable() {
    static const EffectRule Rule(TileObjectOption::CharmToggle);
    return Rule;
}

} // namespace warren
