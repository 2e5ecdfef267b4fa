#include "presentation/EffectParticlesComponent.h"

#include "core/SharedRandom.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

namespace warren {

namespace {

// In the order of EffectComponentExtensions::EffectComponents.
constexpr std::string_view Particles[] = {"BurningParticles", "FrozenParticles", "CharmedParticles",
                                          "PoisonedParticles"};

constexpr Vector2 BehindHead = {0, 0.35f};

// Many things carry an element by nature, the rabbit its charm among them, and show it by their pictures.
bool IsShown(const EffectComponent& effect) {
    if (!effect.isAffected)
        return false;
    const LevelEntity& entity = *effect.entity;
    const ElementalType element = effect.GetElementalType();
    return effect.isHurtByEffect || ItemInventoryComponentExtensions::HasCrown(&entity, element) ||
           (element == ElementalType::Charm && entity.kind.materialType == MaterialType::Enemy);
}

} // namespace

void EffectParticlesComponent::OnShow() {
    for (auto& [particles, isEmitting, isBehind] : _effects) {
        particles.Clear();
        isEmitting = false;
    }
}

void EffectParticlesComponent::Animate(float seconds) {
    const auto effects = EffectComponentExtensions::EffectComponents(Entity());
    for (size_t i = 0; i < effects.size(); ++i) {
        auto& [particles, isEmitting, isBehind] = _effects[i];
        const bool shouldEmit = effects[i] && IsShown(*effects[i]);
        if (shouldEmit != isEmitting) {
            isEmitting = shouldEmit;
            isBehind = shouldEmit ? !effects[i]->isHurtByEffect : isBehind;
            const ParticleTemplate* effect = view->level->GetMedia().Particles().Find(Particles[i]);
            if (shouldEmit && effect)
                particles.Play(*effect, SharedRandom::Generator());
            else
                particles.Stop();
        }
        particles.position = isBehind ? view->Center() + BehindHead : view->Center();
        particles.SetColor(view->tint);
        particles.Advance(seconds);
    }
}

void EffectParticlesComponent::Draw(DrawList& list) {
    for (const Shown& shown : _effects) {
        DrawOrder order = view->Order();
        if (shown.isBehind)
            --order.order;
        shown.particles.Draw(list, order);
    }
}

} // namespace warren
