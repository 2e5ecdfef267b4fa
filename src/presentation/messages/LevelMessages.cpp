/*
 * Keeps up to two message displays per entity and draws them so that they avoid each other and the
 * gates of portals. Messages come from direct calls or from cues of the level; both end in
 * DisplayMessage, which reuses the temporary display of the entity. FixedUpdate and LateUpdate
 * advance all displays, and Draw then places the visible ones from the bottom up. The map is keyed
 * by entity address, so an entry must go when its entity is removed, which a subscription made in
 * OnStart takes care of.
 */
#include "presentation/messages/LevelMessages.h"

#include "engine/Scene.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/Passage.h"
#include "presentation/messages/MessageStyle.h"
#include "simulation/DestroySystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"

#include <algorithm>
#include <utility>

namespace warren {

namespace {

// How far a figure reaches above its tile. Messages must be higher, or they would cover its face.
float HeightOverTile(const EntityView& view) {
    constexpr float Roof = 0.9f;
    constexpr float Ears = 0.3f;
    auto* figure = view.Owner().GetComponent<FigureComponent>();
    const Rig* rig = figure ? figure->ActiveRig() : nullptr;
    // The awning is tested first, so a rig with both slots gets the greater height. Without a
    // figure or an active rig, the height is 0.
    if (rig && rig->Data().FindSlot("awning") >= 0)
        return Roof;
    return rig && rig->Data().FindSlot("ear_r") >= 0 ? Ears : 0;
}

// False while the entity is inside a portal.
bool IsSeen(const EntityView& view) {
    const auto* figure = view.Owner().GetComponent<FigureComponent>();
    // An entity without a figure is judged by its passage alone.
    return !(figure && figure->isHidden) && Passage::SizeOf(*view.entity, 1) > 0;
}

Rect GateOf(const EntityView& view) {
    constexpr float Height = 1.2f;
    const Vector2 center = view.Center();
    const bool isGate = view.entity->kind.IsObstacleType(ObstacleType::PortalWall);
    // One tile wide, from 0.5 below the centre to 0.7 above it, so it rises 0.2 over the tile.
    // Other entities get an empty area, which keeps the list of places in step with the list of
    // messages.
    return isGate ? Rect{center.x - 0.5f, center.y - 0.5f, 1, Height} : Rect();
}

} // namespace

std::unique_ptr<MessageDisplay> LevelMessages::MakeDisplay() const {
    Media& media = _level->GetMedia();
    return std::make_unique<MessageDisplay>(media.GetFonts(), media.GetTerms());
}

MessageDisplay* LevelMessages::DisplayMessage(const LevelEntity& entity, std::string_view message, float duration,
                                              std::optional<Color> color, bool localized) {
    const EntityView* view = _level->FindView(entity);
    // Checked before the map is touched, so that an entity that isn't shown gets no entry.
    if (!view)
        return nullptr;
    std::unique_ptr<MessageDisplay>& display = _displays[&entity].activeMessageDisplay;
    if (!display)
        display = MakeDisplay();
    // The display may be left from an earlier cue that changed its scale.
    display->scale = 1;
    display->baseYPosition = HeightOverTile(*view);
    display->Bounce({0, 1}, {0, 0.95f});
    display->DisplayMessage(message, color, localized);
    if (duration > 0)
        display->FadeOutAfterDelay(duration);
    return display.get();
}

MessageDisplay* LevelMessages::DisplayPermanentMessage(const LevelEntity& entity, std::string_view message, bool bounce,
                                                       std::optional<Color> color, bool localized) {
    const EntityView* view = _level->FindView(entity);
    if (!view)
        return nullptr;
    // Also deletes the temporary display, so pointers returned earlier for this entity become
    // invalid. The message mustn't refer to text owned by one of these displays, because it is
    // read only afterwards. A temporary message can still be added later beside the permanent one.
    RemoveAllMessageDisplays(entity);
    std::unique_ptr<MessageDisplay>& display = _displays[&entity].permanentMessageDisplay;
    display = MakeDisplay();
    display->baseYPosition = HeightOverTile(*view);
    // Without the bounce, both vectors are equal.
    display->Bounce({0, 0.9f}, {0, bounce ? 0.85f : 0.9f});
    display->DisplayMessage(message, color, localized);
    return display.get();
}

MessageDisplay* LevelMessages::FindPermanentMessageDisplay(const LevelEntity& entity) const {
    const auto found = _displays.find(&entity);
    return found == _displays.end() ? nullptr : found->second.permanentMessageDisplay.get();
}

void LevelMessages::RemoveMessageDisplay(const LevelEntity& entity) {
    // Keeps the entry, because it may still hold a permanent message.
    if (const auto found = _displays.find(&entity); found != _displays.end())
        found->second.activeMessageDisplay.reset();
}

void LevelMessages::RemovePermanentMessageDisplay(const LevelEntity& entity) {
    if (const auto found = _displays.find(&entity); found != _displays.end())
        found->second.permanentMessageDisplay.reset();
}

void LevelMessages::OnStart() {
    _level = GetComponent<LevelView>();
    LevelEnvironment& environment = _level->Environment();
    _subscriptions.push_back(environment.onCue.Add([this](const Cue& cue) { OnCue(cue); }));
    // ForEach dereferences the keys of _displays, so an entry that outlived its entity would leave
    // a dangling pointer.
    _subscriptions.push_back(
        environment.onEntityRemoved.Add([this](const LevelEntity& entity) { RemoveAllMessageDisplays(entity); }));
    _subscriptions.push_back(environment.destroySystem->onEntityWillDestroy.Add(
        [this](LevelEntity*, const LevelEntity& entity) { OnDestroyed(entity); }));
}

// When the player has lost, hides all messages, because they might cover what destroyed the rabbit.
void LevelMessages::OnDestroyed(const LevelEntity& entity) {
    RemoveMessageDisplay(entity);
    if (&entity != _level->Environment().localPlayer)
        return;
    for (auto& [speaker, displays] : _displays) {
        // Only temporary messages fade here. Permanent ones stay until they are removed, and so do
        // the entries themselves, which keeps the loop valid.
        if (displays.activeMessageDisplay)
            displays.activeMessageDisplay->FadeOutAfterDelay(0);
    }
}

void LevelMessages::OnCue(const Cue& cue) {
    if (cue.kind != Cue::Kind::Message)
        return;
    const MessageStyle style = MessageStyle::Of(cue);
    // The scale has to be set after the call, because DisplayMessage resets it to 1. A message cue
    // must carry an entity, since it is dereferenced unchecked.
    if (MessageDisplay* display = DisplayMessage(*cue.entity, cue.name, style.seconds, style.color, style.isLocalized))
        display->scale = style.scale;
}

// Visits the permanent message of an entity before its temporary one and skips empty slots. The
// visitor mustn't add or remove entries of _displays, because that could invalidate the loop.
template<class Visit> void LevelMessages::ForEach(Visit visit) {
    for (auto& [entity, displays] : _displays) {
        for (MessageDisplay* display : {displays.permanentMessageDisplay.get(), displays.activeMessageDisplay.get()}) {
            if (display)
                visit(*entity, *display);
        }
    }
}

void LevelMessages::FixedUpdate() {
    ForEach([](const LevelEntity&, MessageDisplay& display) { display.FixedStep(); });
}

void LevelMessages::LateUpdate() {
    const float seconds = GetScene().clock.unscaledDelta;
    ForEach([seconds](const LevelEntity&, MessageDisplay& display) { display.Update(seconds); });
}

// Draws the lowest bubbles first, because each bubble moves up to avoid those before it.
void LevelMessages::Draw(DrawList& list) {
    constexpr float Margin = 0.15f;
    const View& seen = _level->view;
    // With a half height of 5 and an aspect of 1.6, the reach is 7.85 by 4.85 tiles, so the room
    // for bubbles measures 15.7 by 9.7.
    const Vector2 reach = {seen.halfHeight * seen.aspect - Margin, seen.halfHeight - Margin};
    const Rect room = {seen.center.x - reach.x, seen.center.y - reach.y, 2 * reach.x, 2 * reach.y};
    _shown.clear();
    ForEach([this](const LevelEntity& entity, MessageDisplay& display) {
        const EntityView* view = _level->FindView(entity);
        // A message that is left out here still advances in LateUpdate, so its time can run out
        // while its entity is inside a portal.
        if (view && IsSeen(*view))
            _shown.push_back({view->Center(), GateOf(*view), &display});
    });
    // Sorts by height, then from left to right. Both messages of one entity have the same centre,
    // so the stable sort keeps the permanent one first.
    std::ranges::stable_sort(_shown, {}, [](const Shown& each) { return std::pair(each.center.y, each.center.x); });
    _places.clear();
    // All gates are entered before anything is drawn, so that a low bubble also avoids the gate of
    // an entity whose turn comes later. Entry i belongs to message i, which the loop below relies
    // on.
    for (const Shown& each : _shown)
        _places.push_back(each.gate);
    for (size_t i = 0; i < _shown.size(); ++i) {
        const Shown& each = _shown[i];
        _places[i] = {}; // lets this message cover its own gate, but no other gate
        each.display->room = room;
        // Converts pixels to tiles: 12 pixels at 48 pixels per tile are 0.25 tiles.
        each.display->leastTextSize = leastTextPixels / _level->pixelsPerTile;
        const DrawOrder order = OrderIn(SortingLayer::Messages, SortingOrderForY(each.center.y));
        each.display->Draw(list, each.center, order, _level->pixelsPerTile, _places);
        // Puts the gate back, so that the messages that follow avoid it again.
        _places[i] = each.gate;
    }
}

} // namespace warren
