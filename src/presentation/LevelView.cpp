/*
 * Gives each shown entity an EntityView and recycles the display objects. Events of the
 * environment lead to Show() and Hide(), which move views between `_views` and the pools in
 * `_idle`, while `_viewByEntity` finds a view by its entity. Shown views follow the ticks in
 * FixedUpdate(), are animated in LateUpdate() and drawn in Draw(). Watch() has to come first,
 * because it sets the pointers that Show() and the time methods use.
 */
#include "presentation/LevelView.h"

#include "core/ListExtensions.h"
#include "engine/ObjectTemplates.h"
#include "engine/Scene.h"
#include "play/GameplayManager.h"
#include "presentation/EntityView.h"
#include "presentation/LevelEntityDisplayHelper.h"
#include "presentation/Media.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

// The template that draws entities without a template of their own in `content/displays`.
constexpr std::string_view UsualDisplay = "figure";

} // namespace

void LevelView::Watch(GameplayManager& manager, Media& media, const ObjectTemplates& displays) {
    _manager = &manager;
    _media = &media;
    _displays = &displays;

    LevelEnvironment& environment = manager.Environment();
    _subscriptions.push_back(environment.onEntityAdded.Add([this](const LevelEntity& entity) {
        if (!IsDestroyed()) // shows nothing new while the scene is being destroyed
            Show(entity);
    }));
    _subscriptions.push_back(environment.onEntityRemoved.Add([this](const LevelEntity& entity) { Hide(entity); }));
    _subscriptions.push_back(media.onRigReplaced.Add([this] { TakeNewFigures(); }));
}

LevelEnvironment& LevelView::Environment() const {
    return _manager->Environment();
}

float LevelView::TickProgress() const {
    // No tick comes closer while the game stands still, so the last one counts as complete then.
    return _manager->IsStandingStill() ? 1 : GetScene().clock.stepProgress;
}

// The level's time also passes while the rabbit waits for the guide of a hint, so that smoke clears and the player sees
// what has happened.
float LevelView::FrameSeconds() const {
    return _manager->IsPaused() ? 0 : GetScene().clock.delta * Environment().TimeScale();
}

EntityView* LevelView::FindView(const LevelEntity& entity) const {
    const auto found = _viewByEntity.find(&entity);
    return found == _viewByEntity.end() ? nullptr : found->second;
}

void LevelView::OnStart() {
    Owner().ForEachComponent<LevelDrawable>([this](LevelDrawable& drawable) { _drawables.push_back(&drawable); });
}

// Idle displays are destroyed, and Show() makes new ones when needed. Displays in use are updated
// in place. The pools must be emptied too, or Show() would take a destroyed display from them.
void LevelView::TakeNewFigures() {
    for (const auto& [name, views] : _idle) {
        for (EntityView* idle : views)
            GetScene().Destroy(idle->Owner());
    }
    _idle.clear();
    for (const EntityView* entityView : _views)
        LevelEntityDisplayHelper::UpdateDisplaySkeletonData(*this, *entityView->entity);
}

EntityView& LevelView::Show(const LevelEntity& entity, std::string_view displayName) {
    // An entity has at most one view. If it is shown already, for example because it was dragged
    // before it joined the level, its old view goes back to its pool first.
    Hide(entity);
    // A display is only reused for entities of the same kind.
    const std::string poolName = entity.entityName + std::string(displayName);
    auto& idle = _idle[poolName];
    EntityView* entityView = nullptr;
    if (idle.empty()) {
        auto display = MakeDisplay(displayName.empty() ? entity.entityName : displayName);
        entityView = GetScene().Add(std::move(display), &Owner()).GetComponent<EntityView>();
        entityView->level = this;
        entityView->poolName = poolName;
    } else {
        entityView = ListExtensions::Pop(idle);
    }
    entityView->Owner().SetActive(true);
    _views.push_back(entityView);
    _viewByEntity[&entity] = entityView;
    // The view is registered by now, so FindView() already finds it during this call.
    entityView->Show(entity);
    return *entityView;
}

std::unique_ptr<SceneObject> LevelView::MakeDisplay(std::string_view name) const {
    const auto names = _displays->Names();
    return _displays->Make(std::ranges::find(names, name) == names.end() ? UsualDisplay : name);
}

// Does nothing for an entity that isn't shown, so Show() can call it without a check. The display
// is kept, inactive, in the pool that it was made for.
void LevelView::Hide(const LevelEntity& entity) {
    const auto found = _viewByEntity.find(&entity);
    if (found == _viewByEntity.end())
        return;
    EntityView* entityView = found->second;
    _viewByEntity.erase(found);
    ListExtensions::EraseLast(_views, entityView);
    entityView->Hide();
    entityView->Owner().SetActive(false);
    _idle[entityView->poolName].push_back(entityView);
}

void LevelView::FixedUpdate() {
    for (EntityView* entityView : _views)
        entityView->FollowTick();
}

void LevelView::LateUpdate() {
    const float seconds = FrameSeconds();
    _time += seconds;
    // Views that ignore the pause need their own duration. With a frame of 0.02 s at time scale
    // 0.5, they advance by 0.01 s even in a pause, while the others get 0.
    const float secondsWithoutPause = GetScene().clock.delta * Environment().TimeScale();
    for (EntityView* entityView : _views) {
        if (entityView->animateOffscreen || IsSeen(entityView->Center(), entityView->reach))
            entityView->Animate(entityView->ignorePause ? secondsWithoutPause : seconds);
    }
}

void LevelView::Draw(DrawList& list) {
    for (LevelDrawable* drawable : _drawables)
        drawable->Draw(list);
    for (EntityView* entityView : _views) {
        if (!IsSeen(entityView->Center(), entityView->reach))
            continue;
        if (!entityView->layer) {
            entityView->Draw(list);
            continue;
        }
        // The pictures of a view with a layer are collected first and then added together with the
        // order of the view. Without clearing, those of the previous view would be added again.
        _carried.Clear();
        entityView->Draw(_carried);
        list.Add(_carried, entityView->Order());
    }
}

bool LevelView::IsSeen(Vector2 center, float reach) const {
    // With a half height of 5, an aspect of 2 and a reach of 1, the centre may be up to 11 tiles
    // away in x and 6 in y.
    const Vector2 way = center - view.center;
    return std::abs(way.x) < view.halfHeight * view.aspect + reach && std::abs(way.y) < view.halfHeight + reach;
}

} // namespace warren
