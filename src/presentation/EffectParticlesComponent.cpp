/*
 * Keeps one particle system for each of four effects and switches it on and off as the entity's
 * effects change. Animate() compares what the simulation says with what is already emitting, acts
 * only on a difference, and then moves all four systems along with the view. Draw() places them
 * before or behind the entity. The effects, their settings and the systems are matched by index
 * alone, so the three arrays must keep the same order.
 */
#include "presentation/EffectParticlesComponent.h"

#include "core/SharedRandom.h"
#include "engine/Record.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/EffectComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"

namespace warren {

namespace {

constexpr Vector2 BehindHead = {0, 0.35f};

// Whether an effect is shown by particles. Entities that have an element by nature don't need them, because their
// sprites already show it.
bool IsShown(const EffectComponent& effect) {
    if (!effect.isAffected)
        return false;
    const LevelEntity& entity = *effect.entity;
    const ElementalType element = effect.GetElementalType();
    // A harmless effect is still shown if the entity wears the crown of that element, or if it is
    // a charmed enemy.
    return effect.isHurtByEffect || ItemInventoryComponentExtensions::HasCrown(&entity, element) ||
           (element == ElementalType::Charm && entity.kind.materialType == MaterialType::Enemy);
}

} // namespace

template<> Record<EffectParticles> Describe() {
    return {
        {"particlesTemplate", &EffectParticles::particlesTemplate},
        {"immuneParticlesTemplate", &EffectParticles::immuneParticlesTemplate},
        {"displaysParticles", &EffectParticles::displaysParticles},
        {"particlesPosition", &EffectParticles::particlesPosition},
        {"particleLayer", &EffectParticles::particleLayer},
    };
}

const Record<EffectParticlesComponent>& EffectParticlesComponent::Settings() {
    static const Record<EffectParticlesComponent> Fields = {
        Component::Settings(),
        {"burn", &EffectParticlesComponent::burn},
        {"freeze", &EffectParticlesComponent::freeze},
        {"charm", &EffectParticlesComponent::charm},
        {"poison", &EffectParticlesComponent::poison},
    };
    return Fields;
}

void EffectParticlesComponent::OnShow() {
    // Removes leftover particles of the entity that was shown before. isBehind can keep its value,
    // because it is set again whenever an effect starts.
    for (auto& [particles, isEmitting, isBehind] : _effects) {
        particles.Clear();
        isEmitting = false;
    }
}

void EffectParticlesComponent::Animate(float seconds) {
    const auto effects = EffectComponentExtensions::EffectComponents(Entity());
    const auto settings = ParticlesByEffect();
    for (size_t i = 0; i < effects.size(); ++i) {
        const EffectParticles& setting = *settings[i];
        auto& [particles, isEmitting, isBehind] = _effects[i];
        const bool shouldEmit = effects[i] && setting.displaysParticles && IsShown(*effects[i]);
        // Acts only when the state flips; otherwise Play() would be called anew every frame.
        // Whether the effect does harm is therefore read once, at its start.
        if (shouldEmit != isEmitting) {
            isEmitting = shouldEmit;
            // Keeps the old value when an effect ends, so that particles still in the air don't
            // jump to the other side of the entity. The effect component may also be null at that
            // point.
            isBehind = shouldEmit ? !effects[i]->isHurtByEffect : isBehind;
            const bool isImmune = isBehind && !setting.immuneParticlesTemplate.empty();
            const ParticleTemplate* effect = view->level->GetMedia().Particles().Find(
                isImmune ? setting.immuneParticlesTemplate : setting.particlesTemplate);
            // If the template isn't found, the system is stopped but isEmitting stays true, so the
            // lookup isn't repeated in every frame.
            if (shouldEmit && effect)
                particles.Play(*effect, SharedRandom::Generator());
            else
                particles.Stop();
        }
        // Updated even after emission has stopped, because the remaining particles still have to
        // move and fade along with the view.
        particles.position = view->Center() + setting.particlesPosition + (isBehind ? BehindHead : Vector2());
        particles.SetColor(view->tint);
        particles.Advance(seconds);
    }
}

void EffectParticlesComponent::Draw(DrawList& list) {
    const auto settings = ParticlesByEffect();
    for (size_t i = 0; i < _effects.size(); ++i) {
        DrawOrder order = view->Order();
        if (_effects[i].isBehind)
            --order.order;
        // Replaces only the layer: the order within it, including the step back for harmless
        // effects, still comes from the entity.
        if (settings[i]->particleLayer)
            order.layer = static_cast<int32_t>(*settings[i]->particleLayer);
        _effects[i].particles.Draw(list, order);
    }
}

} // namespace warren
