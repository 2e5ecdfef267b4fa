#include "presentation/ContainerItemDisplay.h"

#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/items/ContainerComponent.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

constexpr float Height = 0.2f; // in its lid, so that it hides nobody behind
constexpr float BobHeight = 0.02f;
constexpr double BobsPerSecond = 0.5;
constexpr float UnfoldSeconds = 0.2f;
constexpr float ItemScale = 0.6f;

} // namespace

bool ContainerItemDisplay::IsDisplayed() const {
    const SkeletonAnimationComponent* animations = Entity().skeletonAnimationComponent;
    const bool isFalling = animations && animations->isSpawning;
    return Entity().containerComponent && !isFalling && !DestroyComponentExtensions::IsDestroyed(&Entity()) &&
           !Entity().containerComponent->SeenContents().empty();
}

void ContainerItemDisplay::OnShow() {
    const SpriteAtlas* pictures = view->level->GetMedia().Sprites().GetSpriteAtlas("rigs/" + Entity().entityName);
    _gap = SpriteCache::GetSpriteFromAtlas(pictures, "gap");
    _gapEdge = SpriteCache::GetSpriteFromAtlas(pictures, "gap_edge");
    _size = 0;
}

void ContainerItemDisplay::Animate(float seconds) {
    _time += seconds;
    const float change = seconds / UnfoldSeconds;
    _size = std::clamp(_size + (IsDisplayed() ? change : -change), 0.f, 1.f);
    if (!IsDisplayed() || Entity().containerComponent->SeenContents() == _name)
        return;

    _name = Entity().containerComponent->SeenContents();
    const bool isSilver = _name == "silver";
    Media& media = view->level->GetMedia();
    const std::string figure = isSilver ? "gold" : _name;
    const RigData* data = media.GetRig(figure);
    if (!data)
        data = media.GetRig(figure + "_front");
    _item.reset();
    if (data)
        _item.emplace(*data);
    if (_item && isSilver)
        _item->SetSkin("silver");
}

void ContainerItemDisplay::Draw(DrawList& list) {
    if (_size <= 0)
        return;
    const Transform2D place = PlaceInLid();
    const DrawOrder own = view->Order();
    const DrawOrder order = {own.layer, own.order + 1};
    if (_gap)
        list.Add(*_gap, place, order, view->color);
    if (_item && Entity().containerComponent->preDisplayContainedObject) {
        _item->color = view->color;
        _item->Draw(list, Transform2D::Of(view->Center()), {own.layer, own.order - 1});
    }
    DrawItem(list);
    if (_gapEdge)
        list.Add(*_gapEdge, place, order, view->color);
}

void ContainerItemDisplay::DrawItem(DrawList& list) {
    if (_size <= 0 || !_item)
        return;
    const float bob = BobHeight * std::sin(Wrapped(_time * BobsPerSecond, 1) * 2 * std::numbers::pi_v<float>);
    const DrawOrder own = view->Order();
    _item->color = view->color;
    _item->Draw(list, PlaceInLid() * Transform2D::Of({0, bob}, 0, {ItemScale, ItemScale}), {own.layer, own.order + 1});
}

Transform2D ContainerItemDisplay::PlaceInLid() const {
    return Transform2D::Of(view->Center() + Vector2{0, Height}, 0, {_size, _size});
}

} // namespace warren
