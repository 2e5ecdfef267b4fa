/*
 * Fades in the way through a burrow while the rabbit is beside its hole, and out again afterwards.
 * LateUpdate looks in the four directions and moves the strength of each way towards 1 or 0; Draw
 * then shows those above 0, with the strength as opacity. A way keeps the id of its hole rather
 * than a pointer and looks the hole up again for each drawing, so it can still be shown while it
 * fades.
 */
#include "presentation/signs/BurrowWay.h"

#include "engine/SceneObject.h"
#include "engine/Wrapped.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/signs/Foothold.h"
#include "presentation/signs/RunningLights.h"
#include "presentation/signs/SignOrder.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/DestroyComponent.h"
#include "simulation/entities/ground/HoleComponent.h"
#include "simulation/entities/items/LinkableComponent.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace warren {

namespace {

// Runs in step with _ways: the same index means the same direction in both, so they need the same
// length.
constexpr std::array WaysOut = DirectionHelper::Enumerator();

const LevelEntity* OtherEnd(const LevelEntity* hole) {
    return hole && hole->linkableComponent ? hole->linkableComponent->NextLinkedEntity() : nullptr;
}

} // namespace

const LevelEntity* BurrowWay::HoleBesideRabbit(Direction direction) const {
    const LevelEnvironment& environment = _view->Environment();
    const LevelEntity* rabbit = environment.localPlayer;
    // With no rabbit, a destroyed one or a spawn that is not complete, no hole is found, and
    // LateUpdate lets the ways fade out.
    if (!rabbit || !environment.IsSpawnComplete() || DestroyComponentExtensions::IsDestroyed(rabbit))
        return nullptr;
    const Vector2 beside = rabbit->WorldCenter() + DirectionExtensions::ToVector2(direction);
    return HoleExtensions::GetHoleEntity(environment.GroundEntityAtPosition(beside));
}

void BurrowWay::LateUpdate() {
    constexpr float UnfoldSeconds = 0.3f;
    // A frame of 0.03 seconds changes the strength by 0.1, so a full fade takes ten of them.
    const float change = _view->FrameSeconds() / UnfoldSeconds;
    for (size_t i = 0; i < _ways.size(); ++i) {
        Way& way = _ways[i];
        const LevelEntity* hole = HoleBesideRabbit(WaysOut[i]);
        // Another hole starts again from 0. With no hole the old id stays, for the fade-out.
        if (hole && hole->Id() != way.holeId)
            way = {.holeId = std::string(hole->Id())};
        way.strength = std::clamp(way.strength + (hole ? change : -change), 0.f, 1.f);
    }
}

void BurrowWay::Draw(DrawList& list) {
    for (size_t i = 0; i < _ways.size(); ++i) {
        if (_ways[i].strength > 0)
            DrawWay(list, WaysOut[i], _ways[i]);
    }
}

void BurrowWay::DrawWay(DrawList& list, Direction direction, const Way& way) const {
    constexpr float Mouth = 0.42f; // nothing is seen inside of the burrows
    const LevelEntity* hole = _view->Environment().EntityWithObjectId(way.holeId);
    const LevelEntity* exit = OtherEnd(hole);
    EntityView* from = hole ? _view->FindView(*hole) : nullptr;
    EntityView* to = exit ? _view->FindView(*exit) : nullptr;
    // The hole or its other end may be gone by now, or have no view; then nothing is drawn.
    const Rig* rig = from && to ? from->Owner().GetComponent<FigureComponent>()->ActiveRig() : nullptr;
    if (!rig)
        return;
    const std::string pictures = "rigs/hole_" + rig->Skin().name;
    const Color color = {1, 1, 1, way.strength};
    if (const Sprite* light = _view->GetMedia().Sprites().Find(pictures, "light"))
        RunningLights::Draw(list, *light, {from->Center(), to->Center(), Mouth},
                            {.seconds = _view->Time(), .color = color});
    if (const Sprite* arrow = _view->GetMedia().Sprites().Find(pictures, "arrow"))
        DrawExit(list, *arrow, to->Center(), direction, color);
}

void BurrowWay::DrawExit(DrawList& list, const Sprite& arrow, Vector2 exit, Direction direction, Color color) const {
    constexpr float ArrowDistance = 0.72f;
    // Without this picture the arrow is not drawn either.
    const Sprite* fall = _view->GetMedia().Sprites().Find("signs", "fall");
    const LevelEntity* rabbit = _view->Environment().localPlayer;
    if (!fall || !rabbit)
        return;
    const Vector2 ahead = DirectionExtensions::ToVector2(direction);
    // Swings once a second: the cross scales between 0.92 and 1.08, and the arrow moves between
    // 0.64 and 0.80 tiles from the exit.
    const float push = 0.08f * std::sin(Wrapped(_view->Time(), 1) * 2 * std::numbers::pi_v<float>);
    // One tile past the exit, in the same direction in which the rabbit would enter.
    const LevelEntity* land = Foothold::At(exit + ahead, *rabbit);
    if (!land && !Foothold::BringsLand(*rabbit))
        list.Add(*fall, Transform2D::Of(exit + ahead, 0, {1 + push, 1 + push}), SignOrder, color);
    else if (!land || !Foothold::IsBarred(*land, *rabbit))
        list.Add(arrow, Transform2D{ahead, {-ahead.y, ahead.x}, exit + ahead * (ArrowDistance + push)}, SignOrder,
                 color);
}

} // namespace warren
