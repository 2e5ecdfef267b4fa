#include "builder/kinds/ComponentRules.h"
#include "builder/kinds/KindRule.h"

namespace warren {

namespace {

// Lets objects start frozen or charmed. Kinds whose own element is ice or charm don't get that option.
class EffectRule final : public KindRule {
public:
    EffectRule(TileObjectOption option, ElementalType element) : _option(option), _element(element) {}

    void AddOptions(const EditedLevel&, const TileObject& object,
                    std::vector<TileObjectOption>& options) const override {
        if (object.elementalType != _element)
            options.push_back(_option);
    }

private:
    TileObjectOption _option;
    ElementalType _element;
};

} // namespace

const KindRule& ComponentRules::Freezable() {
    static const EffectRule Rule(TileObjectOption::FreezeToggle, ElementalType::Ice);
    return Rule;
}

const KindRule& ComponentRules::Charmable() {
    static const EffectRule Rule(TileObjectOption::CharmToggle, ElementalType::Charm);
    return Rule;
}

} // namespace warren
