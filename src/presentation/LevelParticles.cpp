#include "presentation/LevelParticles.h"

#include "core/SharedRandom.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "presentation/wear/EquipperComponent.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"

#include <algorithm>

namespace warren {

namespace {

// In front of the entity itself and of what stands beside it.
constexpr int32_t OrderInFront = SortingOrderSeparation / 2;

} // namespace

void LevelParticles::Watch(LevelView& levelView) {
    _levelView = &levelView;
    _subscriptions.push_back(levelView.Environment().onCue.Add([this](const Cue& cue) { OnCue(cue); }));
    _subscriptions.push_back(levelView.Manager().onSetUpComplete.Add([this] { Clear(); }));
}

void LevelParticles::OnCue(const Cue& cue) {
    if (cue.kind != Cue::Kind::Particles || BurstsRing(cue))
        return;
    // A liquid splashes over whoever falls in.
    const SortingLayer layer = cue.entity->offGroundComponent
                                   ? SortingLayer::Top
                                   : std::max(ToSortingLayer(cue.entity->tileObject->layer), SortingLayer::Bottom);
    if (cue.name == "SpawnCloudParticles") // dust on the ground, under whoever landed
        Play(cue.name, cue.position, OrderIn(SortingLayer::Bottom, SortingOrderForY(cue.position.y) - 1));
    else
        Play(cue.name, cue.position, OrderIn(layer, SortingOrderForY(cue.position.y) + OrderInFront));
}

// Who dies with a ring on vanishes in its burst, not in the usual cloud.
bool LevelParticles::BurstsRing(const Cue& cue) const {
    const DestroyComponent* destroy = cue.entity->destroyComponent;
    const bool isDeath = destroy && cue.name == destroy->particleTemplateName;
    const EntityView* view = isDeath ? _levelView->FindView(*cue.entity) : nullptr;
    auto* equipper = view ? view->Owner().GetComponent<EquipperComponent>() : nullptr;
    return equipper && equipper->PlayBurst();
}

const ParticleTemplate* LevelParticles::FindTemplate(std::string_view name) const {
    const ParticleTemplates& templates = _levelView->GetMedia().Particles();
    const Theme theme = _levelView->Environment().GetTheme();
    const ParticleTemplate* ofTheme =
        templates.Find(std::string(name) + "_" + std::string(ThemeExtensions::ToAssetName(theme)));
    return ofTheme ? ofTheme : templates.Find(name);
}

ParticleSystem* LevelParticles::Play(std::string_view name, Vector2 position, DrawOrder order) {
    const ParticleTemplate* effect = FindTemplate(name);
    if (!effect)
        return nullptr;
    if (_idle.empty())
        _idle.push_back(std::make_unique<Effect>());
    _playing.push_back(std::move(_idle.back()));
    _idle.pop_back();
    Effect& begun = *_playing.back();
    begun.order = order;
    begun.system.position = position;
    begun.system.Play(*effect, SharedRandom::Generator());
    return &begun.system;
}

void LevelParticles::Clear() {
    std::ranges::move(_playing, std::back_inserter(_idle));
    _playing.clear();
}

void LevelParticles::LateUpdate() {
    const float seconds = _levelView->FrameSeconds();
    for (const auto& effect : _playing)
        effect->system.Advance(seconds);
    const auto ended = std::ranges::stable_partition(_playing, [](const auto& e) { return e->system.IsAlive(); });
    std::ranges::move(ended, std::back_inserter(_idle));
    _playing.erase(ended.begin(), ended.end());
}

void LevelParticles::Draw(DrawList& list) {
    for (const auto& effect : _playing)
        effect->system.Draw(list, effect->order);
}

} // namespace warren
