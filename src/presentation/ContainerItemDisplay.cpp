#include "presentation/ContainerItemDisplay.h"

#include "engine/Record.h"
#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/animation/SkeletonAnimationComponent.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/items/ContainerComponent.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

constexpr float Height = 0.2f; // on its lid, so that it hides nobody behind
constexpr float BobHeight = 0.012f;
constexpr double BobsPerSecond = 0.5;
constexpr float UnfoldSeconds = 0.2f;
constexpr float ItemScale = 0.38f;

} // namespace

const Record<ContainerItemDisplay>& ContainerItemDisplay::Settings() {
    static const Record<ContainerItemDisplay> Fields = {
        Component::Settings(),
        {"containerDisplayShift", &ContainerItemDisplay::containerDisplayShift},
    };
    return Fields;
}

bool ContainerItemDisplay::IsDisplayed() const {
    const SkeletonAnimationComponent* animations = Entity().skeletonAnimationComponent;
    const bool isFalling = animations && animations->isSpawning;
    return Entity().containerComponent && !isFalling && !DestroyComponentExtensions::IsDestroyed(&Entity()) &&
           !Entity().containerComponent->CardName().empty();
}

void ContainerItemDisplay::Animate(float seconds) {
    _time += seconds;
    const float change = seconds / UnfoldSeconds;
    _size = std::clamp(_size + (IsDisplayed() ? change : -change), 0.f, 1.f);
    if (!IsDisplayed() || Entity().containerComponent->CardName() == _name)
        return;

    _name = Entity().containerComponent->CardName();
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
    const float bob = BobHeight * std::sin(Wrapped(_time * BobsPerSecond, 1) * 2 * std::numbers::pi_v<float>);
    const Transform2D place =
        Transform2D::Of(view->Center() + Vector2{0, Height + containerDisplayShift + bob}, 0, {_size, _size});
    const DrawOrder own = view->Order();
    const bool isTrodOn =
        GroundComponentExtensions::IsGround(&Entity()); // it floats, and whoever stands there hides it
    const DrawOrder order =
        isTrodOn ? DrawOrder{own.layer, own.order + 1} : OrderIn(view->layer.value_or(SortingLayer::Top), own.order);
    if (const Sprite* card = view->level->GetMedia().Sprites().Find("cards", "card"))
        list.Add(*card, place, order, view->tint);
    if (_item) {
        _item->color = view->tint;
        if (Entity().containerComponent->preDisplayContainedObject)
            _item->Draw(list, Transform2D::Of(view->Center()), {view->Order().layer, view->Order().order - 1});
        _item->Draw(list, place * Transform2D::Of({0, 0}, 0, {ItemScale, ItemScale}), order);
    }
}

} // namespace warren
