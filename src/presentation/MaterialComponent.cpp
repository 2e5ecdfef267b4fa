/*
 * Chooses a particle effect when an entity is shown, then keeps the particles at the view's
 * position and in its tint, and draws them in the view's order.
 */
#include "presentation/MaterialComponent.h"

#include "core/SharedRandom.h"
#include "engine/Record.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/entities/LevelEntity.h"

namespace warren {

namespace {

std::string_view GetDefaultParticlesTemplateName(const LevelEntity& entity) {
    // Gold is checked first, so an item made of gold gets the gold effect and not the one for
    // items.
    if (entity.kind.materialType == MaterialType::Gold)
        return "GoldParticles";
    return entity.itemComponent ? "IdleItemParticles" : "";
}

} // namespace

const Record<MaterialComponent>& MaterialComponent::Settings() {
    static const Record<MaterialComponent> Fields = {
        Component::Settings(),
        {"particlesTemplate", &MaterialComponent::particlesTemplate},
        {"displaysParticles", &MaterialComponent::displaysParticles},
        {"particlesPosition", &MaterialComponent::particlesPosition},
    };
    return Fields;
}

void MaterialComponent::OnShow() {
    const ParticleTemplate* effect = view->level->GetMedia().Particles().Find(
        particlesTemplate.empty() ? GetDefaultParticlesTemplateName(Entity()) : particlesTemplate);
    if (effect && displaysParticles)
        _particles.Play(*effect, SharedRandom::Generator());
    else
        _particles.Stop();
}

void MaterialComponent::Animate(float seconds) {
    _particles.position = view->Center() + particlesPosition;
    _particles.SetColor(view->tint);
    // LevelView passes 0 seconds in a pause, unless the view ignores it, so the particles normally
    // freeze with the level.
    _particles.Advance(seconds);
}

void MaterialComponent::Draw(DrawList& list) {
    _particles.Draw(list, view->Order());
}

} // namespace warren
