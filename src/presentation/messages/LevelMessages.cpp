#include "presentation/messages/LevelMessages.h"

#include "core/ReadingTime.h"
#include "core/RectExtensions.h"
#include "core/VectorExtensions.h"
#include "engine/Scene.h"
#include "engine/text/Terms.h"
#include "level/GameState.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/LevelSorting.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/Passage.h"
#include "simulation/DestroySystem.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/MovementSystem.h"
#include "simulation/entities/Cues.h"
#include "simulation/entities/LevelEntity.h"
#include "simulation/entities/destruction/FreezableComponent.h"
#include "simulation/entities/ground/GroundComponent.h"
#include "simulation/entities/items/ContainerComponent.h"
#include "simulation/entities/items/ItemInventoryComponent.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"
#include "simulation/entities/movement/MovementComponentExtensions.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <limits>
#include <utility>

namespace warren {

using MovementComponentExtensions::FacingDirection;
using MovementComponentExtensions::ProjectedLandingPosition;

namespace {

constexpr Color Fire{0.80f, 0.29f, 0.07f, 1};
constexpr Color Ice{0.10f, 0.47f, 0.68f, 1};
constexpr Color Poison{0.49f, 0.24f, 0.73f, 1};

struct TermColor {
    std::string_view ending;
    Color color;
};
constexpr TermColor TermColors[] = {
    {"_FIRE", Fire},
    {"_ICE", Ice},
    {"_CHARM", LevelMessages::Charm},
    {"_POISON", Poison},
    {"/CROWN", LevelMessages::Gold},
    {"/KEY", LevelMessages::Gold},
    {"/REWARD", LevelMessages::Gold},
};

std::optional<Color> ColorOf(std::string_view term, ElementalType element) {
    switch (element) {
    case ElementalType::Fire:
        return Fire;
    case ElementalType::Ice:
        return Ice;
    case ElementalType::Charm:
        return LevelMessages::Charm;
    case ElementalType::Poison:
        return Poison;
    default:
        break;
    }
    for (const TermColor& each : TermColors) {
        if (term.ends_with(each.ending))
            return each.color;
    }
    return std::nullopt;
}

std::optional<Color> ColorOfSign(std::string_view sign) {
    if (sign == "!")
        return Fire;
    const size_t slash = sign.find('/');
    const bool isComplete = sign.substr(0, slash) == sign.substr(slash + 1);
    return isComplete ? std::optional(LevelMessages::Gold) : std::nullopt;
}

// Only quests count in a level.
std::string WordsOfSign(std::string_view sign, const Terms& terms) {
    const bool isCount = std::isdigit(static_cast<unsigned char>(sign.front()));
    return isCount ? terms.Get("Quest/COUNT") + " " + std::string(sign) : std::string(sign);
}

constexpr std::string_view PickupTerms = "Items/Pickup/";

// Null once it is used.
const ItemComponent* FindExplained(const LevelEntity& carrier, std::string_view term) {
    const auto& items = carrier.itemInventoryComponent->Items();
    const auto found = std::ranges::find(items, term, [](const ItemComponent* item) { return item->pickupMessageKey; });
    return found == items.end() ? nullptr : *found;
}

// The way out speaks for itself where one sees it.
const LevelEntity& SpeakerOf(std::string_view term, const LevelEntity& carrier, const LevelView& level) {
    const LevelEntity* opened =
        term == "Items/Pickup/GEM_PORTAL" ? level.Environment().EntityWithName("portal_ground") : nullptr;
    return opened && level.IsSeen(opened->WorldCenter(), 0) ? *opened : carrier;
}

constexpr float EffectDuration = 1;  // one sees it, too
constexpr float PickupDelay = 0.42f; // so long the item is held up, and who has it jumps for joy
constexpr float SignDuration = 2;
constexpr float SignScale = 1.5f;

constexpr float CostOfNeeded = 100;
constexpr float CostOfThing = 7;
constexpr float CostOfGround = 0.5f; // on the water it hides nothing at all

// A long tail is hard to follow, and lies over what is between.
float CostOfDistance(float tiles) {
    return tiles * (1.5f + 0.3f * tiles);
}

constexpr float Flat = 0.4f;
constexpr float Ears = 0.85f;

constexpr float NameOverRoof = 0.9f; // from behind which the stallholder looks

// Names hide no face.
float HeightOfName(const EntityView& view) {
    auto* figure = view.Owner().GetComponent<FigureComponent>();
    const Rig* rig = figure ? figure->ActiveRig() : nullptr;
    if (rig && rig->Data().FindSlot("awning") >= 0)
        return NameOverRoof;
    return rig && rig->Data().FindSlot("ear_r") >= 0 ? LevelMessages::NameOverEars : 0;
}

constexpr float HardlySeen = 0.01f; // what isn't drawn has no place, and would hide nobody
constexpr float SignFadeSeconds = 0.12f;

// From his feet to the tips of his ears.
bool IsCovered(Vector2 player, Rect sign, float height = Ears) {
    constexpr float HalfWidth = 0.35f;
    constexpr float Feet = 0.4f;
    return sign.x < player.x + HalfWidth && sign.XMax() > player.x - HalfWidth && sign.y < player.y + height &&
           sign.YMax() > player.y - Feet;
}

// Of a bubble, from there to who speaks.
class Tail {
public:
    Tail(Vector2 root, Vector2 speaker) : _root(root), _way(speaker - root), _length(std::hypot(_way.x, _way.y)) {}

    // Who stands where the speaker does isn't taken for somebody else.
    bool Crosses(Vector2 place) const {
        constexpr float HalfThing = 0.4f;
        const Vector2 there = place - _root;
        const float along = there.x * _way.x + there.y * _way.y;
        const float beside = std::abs(there.x * _way.y - there.y * _way.x);
        return along > 0 && along < (_length - HalfThing) * _length && beside < HalfThing * _length;
    }

private:
    Vector2 _root;
    Vector2 _way;
    float _length;
};

Rect Around(Rect box, Vector2 point) {
    const float left = std::min(box.x, point.x);
    const float bottom = std::min(box.y, point.y);
    return {left, bottom, std::max(box.XMax(), point.x) - left, std::max(box.YMax(), point.y) - bottom};
}

Rect Around(Rect a, Rect b) {
    return Around(Around(a, Vector2{b.x, b.y}), Vector2{b.XMax(), b.YMax()});
}

bool BreaksCrates(const LevelEntity& entity) {
    constexpr std::array Breakers = {ObstacleType::Spikes, ObstacleType::Saw, ObstacleType::SawRotating,
                                     ObstacleType::ElementPit, ObstacleType::Turret};
    return std::ranges::any_of(Breakers, [&](ObstacleType type) { return entity.kind.IsObstacleType(type); });
}

// Ice and rivers are so wide that no bubble could get around them.
bool IsThing(const LevelEntity& entity) {
    if (entity.projectileComponent) // gone before anybody looks for it
        return false;
    const bool isWide =
        entity.kind.IsObstacleType(ObstacleType::GroundIce) || entity.kind.IsObstacleType(ObstacleType::River);
    const bool breaks = GroundComponentExtensions::GetGroundType(&entity) == GroundType::Breakable;
    return breaks || entity.kind.IsItem() || (entity.kind.IsObstacle() && !isWide);
}

// What one fetches, uses or has to reach.
bool IsWanted(const LevelEntity& entity) {
    constexpr std::array Used = {ObstacleType::Lever, ObstacleType::Plate, ObstacleType::Lock,
                                 ObstacleType::PortalGround};
    const ContainerComponent* container = entity.containerComponent;
    return entity.kind.IsItem() || (container && !container->SeenContents().empty()) ||
           std::ranges::any_of(Used, [&](ObstacleType type) { return entity.kind.IsObstacleType(type); });
}

bool GoesToAndFro(const LevelEntity& speaker) {
    return PositionalMovementComponentExtensions::HasActivePositionalMovement(&speaker);
}

// By himself, to and fro in his row. What he says stays where it hides nothing of that.
bool Patrols(const LevelEntity& speaker) {
    return speaker.isMoving && speaker.characterComponent && &speaker != speaker.environment->localPlayer &&
           !FreezableComponentExtensions::IsAnimationFrozen(&speaker);
}

float HeightOf(const LevelEntity& entity) {
    return GroundComponentExtensions::IsGround(&entity) ? Flat : Ears;
}

Rect GateOf(const LevelEntity& entity, Vector2 center) {
    constexpr float Height = 1.2f;
    const bool isGate = entity.kind.IsObstacleType(ObstacleType::PortalWall);
    return isGate ? Rect{center.x - 0.5f, center.y - 0.5f, 1, Height} : Rect();
}

} // namespace

std::unique_ptr<MessageDisplay> LevelMessages::MakeDisplay() const {
    Media& media = _level->GetMedia();
    return std::make_unique<MessageDisplay>(media.GetFonts(), media.GetTerms());
}

// Where it is, and where it will come.
void LevelMessages::LookForSpeaker(const LevelEntity& speaker) {
    const Vector2 place = ProjectedLandingPosition(&speaker);
    _seen.push_back({place, CostOfNeeded, Ears});
    if (Patrols(speaker)) {
        constexpr int Tiles = 4;
        const Vector2 step = DirectionExtensions::ToVector2(FacingDirection(speaker));
        for (int i = -Tiles; i <= Tiles; ++i) {
            const Vector2 tile = place + step * static_cast<float>(i);
            if (speaker.environment->GroundEntityAtPosition(tile))
                _seen.push_back({tile, CostOfNeeded, Ears});
        }
    }
    if (!GoesToAndFro(speaker))
        return;
    const auto& [start, end] = speaker.positionalMovementComponent->waypoints;
    const int tiles = std::max(static_cast<int>(std::lround(VectorExtensions::DistanceTo(start, end))), 1);
    for (int i = 0; i <= tiles; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(tiles);
        _seen.push_back({start + (end - start) * share, CostOfNeeded, HeightOf(speaker)});
    }
}

// All that a bubble and its tail may hide that lie within the box.
void LevelMessages::FindNear(Rect box) {
    constexpr float Margin = 2; // of a thing, and of the gap that it may leave in the south
    const Rect wide = {box.x - Margin, box.y - Margin, box.width + 2 * Margin, box.height + 2 * Margin};
    _near.clear();
    for (const EntityView* view : _level->Views()) {
        if (wide.Contains(view->entity->WorldCenter()))
            _near.push_back(view->entity);
    }
}

void LevelMessages::LookForWanted(const LevelEntity& speaker) {
    constexpr float Height = 0.5f;
    for (const LevelEntity* entity : _near) {
        if (entity != &speaker && IsWanted(*entity))
            _seen.push_back({entity->WorldCenter(), CostOfNeeded, Height});
    }
}

// Nobody understands what is said without the speaker, the rabbit and the tile where it would hop next; nor without
// what breaks a crate open, if that one speaks. And nothing that is said matters more than what one is here for.
void LevelMessages::LookForNeeded(const LevelEntity& speaker) {
    const LevelEnvironment& environment = _level->Environment();
    const LevelEntity* player = environment.localPlayer;
    _seen.clear();
    LookForSpeaker(speaker);
    if (player) {
        const Vector2 place = ProjectedLandingPosition(player);
        const Vector2 next = place + DirectionExtensions::ToVector2(FacingDirection(*player));
        _seen.push_back({place, CostOfNeeded, Ears});
        if (environment.GroundEntityAtPosition(next))
            _seen.push_back({next, CostOfNeeded, Flat});
    }
    LookForWanted(speaker);
    if (!speaker.kind.IsObstacleType(ObstacleType::Crate))
        return;
    for (const LevelEntity* entity : _near) {
        if (BreaksCrates(*entity))
            _seen.push_back({entity->WorldCenter(), CostOfNeeded, HeightOf(*entity)});
    }
}

// What else is seen if possible: things, the other tiles around the rabbit, and gaps in the land, into which one falls
// or pushes a crate.
void LevelMessages::LookForOthers(const LevelEntity& speaker) {
    const LevelEnvironment& environment = _level->Environment();
    const LevelEntity* player = environment.localPlayer;
    const bool isCrate = speaker.kind.IsObstacleType(ObstacleType::Crate);
    for (const Direction way : DirectionHelper::Enumerator()) {
        if (!player || way == FacingDirection(*player))
            continue;
        const Vector2 next = ProjectedLandingPosition(player) + DirectionExtensions::ToVector2(way);
        if (environment.GroundEntityAtPosition(next))
            _seen.push_back({next, CostOfThing, Flat});
    }
    for (const LevelEntity* entity : _near) {
        const LevelEntity& other = *entity;
        const float height = HeightOf(other);
        if (&other == &speaker)
            continue;
        if (IsWanted(other))
            continue;
        if (IsThing(other) && !(isCrate && BreaksCrates(other)))
            _seen.push_back({other.WorldCenter(), CostOfThing, height});
        else if (height == Flat && !IsThing(other))
            _seen.push_back({other.WorldCenter(), CostOfGround, height});
        const Vector2 south = other.WorldCenter() - Vector2{0, 1};
        if (height == Flat && !environment.GroundEntityAtPosition(south) &&
            environment.GroundEntityAtPosition(south - Vector2{0, 1}))
            _seen.push_back({south, CostOfThing, Flat});
    }
}

// Once it is too much, nobody needs to know how much it is.
float LevelMessages::CostOf(Vector2 speaker, Rect bubble, float tooMuch) const {
    const Tail tail({std::clamp(speaker.x, bubble.x, bubble.XMax()), std::clamp(speaker.y, bubble.y, bubble.YMax())},
                    speaker);
    float cost = bubble.y < _level->view.center.y - _level->view.halfHeight ? CostOfNeeded : 0;
    for (const Seen& each : _seen) {
        if (cost >= tooMuch)
            break;
        if (IsCovered(each.place, bubble, each.height) || tail.Crosses(each.place))
            cost += each.cost;
    }
    return cost;
}

// The nearest one where it hides nothing, on whichever side of the speaker that is. Low and wide it fits between two
// rows, but elsewhere it is in the way.
float LevelMessages::FindPlace(const LevelEntity& speaker, Displays& displays) {
    constexpr Vector2 Sides[] = {{0, 1},  {-0.5f, 1}, {0.5f, 1},  {0, -1},   {-0.5f, -1}, {0.5f, -1},
                                 {-1, 0}, {1, 0},     {-1, 0.5f}, {1, 0.5f}, {-1, -0.5f}, {1, -0.5f},
                                 {-1, 1}, {1, 1},     {-1, -1},   {1, -1}};
    constexpr float LongestLines[] = {2.9f, 3.5f};
    constexpr float Farthest = 4;
    constexpr float Step = 0.5f;
    constexpr float Nearest = 0.85f;
    constexpr float OverEars = 0.3f; // and crowns, and what is held up
    constexpr float MiddleOfBody = 0.05f;
    constexpr float NameOverMiddle = 0.55f;
    constexpr float Bob = 0.05f;
    MessageDisplay& display = *displays.active;
    FitIntoPicture(display);
    const Vector2 center = ProjectedLandingPosition(&speaker);
    const float name = displays.permanent ? displays.permanent->Position().y - NameOverMiddle : 0;
    const Vector2 middle = {0, std::max(MiddleOfBody, name)};
    const float ears = HeightOfName(*_level->FindView(speaker));
    const auto moveTo = [&](Place place) {
        const Vector2 position = middle + place.side * (Nearest + place.away);
        const float above = std::max(place.side.y, 0.f);
        display.longestLine = place.longestLine;
        display.side = place.side;
        display.speaker = middle + Vector2{0, above * ears};
        display.baseYPosition = position.y + above * OverEars;
        display.Bounce({position.x, 0}, {position.x, -Bob});
    };
    _candidates.clear();
    Rect reach = {center.x, center.y, 0, 0};
    for (const float longestLine : LongestLines) {
        display.longestLine = longestLine;
        display.Write();
        for (float away = 0; away <= Farthest; away += Step) {
            for (const Vector2 side : Sides) {
                const Place place = {longestLine, side, away};
                moveTo(place);
                _candidates.push_back({place, display.BoxAt(center)});
                reach = Around(reach, _candidates.back().box);
            }
        }
    }
    FindNear(reach);
    LookForNeeded(speaker);
    LookForOthers(speaker);
    Place best;
    float leastCost = std::numeric_limits<float>::max();
    for (const auto& [place, box] : _candidates) {
        const float costOfDistance = CostOfDistance(place.away * std::hypot(place.side.x, place.side.y));
        if (costOfDistance >= leastCost)
            continue;
        const float cost = CostOf(center, box, leastCost) + costOfDistance;
        if (cost < leastCost) {
            leastCost = cost;
            best = place;
        }
    }
    moveTo(best);
    display.staysAt = GoesToAndFro(speaker) || Patrols(speaker) ? std::optional(center) : std::nullopt;
    displays.place = best;
    displays.hasRoom = leastCost < CostOfNeeded;
    return leastCost;
}

MessageDisplay* LevelMessages::DisplayMessage(const LevelEntity& entity, std::string_view message, float duration,
                                              std::optional<Color> color, bool localized) {
    if (!_level->FindView(entity))
        return nullptr;
    Displays& displays = _displays[&entity];
    displays.ForgetWhatPasses();
    std::unique_ptr<MessageDisplay>& display = displays.active;
    if (!display)
        display = MakeDisplay();
    display->scale = 1;
    display->DisplayMessage(message, color, localized);
    FindPlace(entity, displays);
    if (duration > 0)
        display->FadeOutAfterDelay(duration);
    return display.get();
}

void LevelMessages::Explain(const LevelEntity& entity, std::string_view term, std::optional<Color> color) {
    if (DisplayMessage(entity, term, SecondsToRead(_level->GetMedia().GetTerms().Get(term)), color))
        _displays[&entity].isExplanation = true;
}

bool LevelMessages::IsAnythingExplained() const {
    return std::ranges::any_of(_displays, [](const auto& each) {
        const Displays& displays = each.second;
        return displays.pickup ||
               (displays.isExplanation && displays.active->IsShown() && !displays.active->IsCaption());
    });
}

std::optional<float> LevelMessages::CostOfExplaining(const LevelEntity& entity, std::string_view term) {
    Displays tried;
    tried.active = MakeDisplay();
    tried.active->DisplayMessage(term);
    const float cost = FindPlace(entity, tried);
    return cost < CostOfNeeded ? std::optional(cost) : std::nullopt;
}

MessageDisplay* LevelMessages::DisplayPermanentMessage(const LevelEntity& entity, std::string_view message, bool bounce,
                                                       std::optional<Color> color, bool localized) {
    if (!_level->FindView(entity))
        return nullptr;
    RemoveAllMessageDisplays(entity);
    std::unique_ptr<MessageDisplay>& display = _displays[&entity].permanent;
    display = MakeDisplay();
    display->baseYPosition = HeightOfName(*_level->FindView(entity));
    display->Bounce({0, 0.9f}, {0, bounce ? 0.85f : 0.9f});
    display->DisplayMessage(message, color, localized);
    return display.get();
}

MessageDisplay* LevelMessages::FindPermanentMessageDisplay(const LevelEntity& entity) const {
    const auto found = _displays.find(&entity);
    return found == _displays.end() ? nullptr : found->second.permanent.get();
}

void LevelMessages::RemoveMessageDisplay(const LevelEntity& entity) {
    if (const auto found = _displays.find(&entity); found != _displays.end()) {
        found->second.active.reset();
        found->second.ForgetWhatPasses();
    }
}

void LevelMessages::RemovePermanentMessageDisplay(const LevelEntity& entity) {
    if (const auto found = _displays.find(&entity); found != _displays.end())
        found->second.permanent.reset();
}

void LevelMessages::RemoveAllMessageDisplays(const LevelEntity& entity) {
    _displays.erase(&entity);
}

void LevelMessages::OnStart() {
    _level = GetComponent<LevelView>();
    LevelEnvironment& environment = _level->Environment();
    _subscriptions.push_back(environment.onCue.Add([this](const Cue& cue) { OnCue(cue); }));
    _subscriptions.push_back(
        environment.onEntityRemoved.Add([this](const LevelEntity& entity) { RemoveAllMessageDisplays(entity); }));
    _subscriptions.push_back(environment.movementSystem->onMoveOperationDidStart.Add(
        [this](const LevelEntity& entity, const MoveOperation&) { MakeWayFor(entity); }));
    _subscriptions.push_back(environment.destroySystem->onEntityWillDestroy.Add(
        [this](LevelEntity*, const LevelEntity& entity) { OnDestroyed(entity); }));
}

// Who drowns has nothing to say about a key. And a player who has lost looks for what it was, from nearby, where there
// is less room beside it.
void LevelMessages::OnDestroyed(const LevelEntity& entity) {
    RemoveMessageDisplay(entity);
    if (&entity == _level->Environment().localPlayer)
        FallSilent();
}

void LevelMessages::FallSilent() {
    for (auto& [speaker, displays] : _displays) {
        if (displays.active)
            displays.active->FadeOutAfterDelay(0);
    }
}

// Everybody looks at the winner.
void LevelMessages::WatchForWin() {
    const GameState* round = _level->Environment().gameState.get();
    const bool hasWon = round && round->roundResult.endResult == EndResult::Win;
    if (std::exchange(_hasWon, hasWon) != hasWon && hasWon)
        FallSilent();
}

// What a quest asks for needs no more words once it counts.
bool LevelMessages::IsExplaining(const LevelEntity& entity) const {
    const auto found = _displays.find(&entity);
    return found != _displays.end() && found->second.isExplanation && found->second.active->IsShown() &&
           !found->second.active->Message().starts_with("Quest/");
}

void LevelMessages::OnCue(const Cue& cue) {
    if (cue.kind != Cue::Kind::Message)
        return;
    // Neither a count, like 2/3, nor an exclamation is a term.
    if (!std::isalpha(static_cast<unsigned char>(cue.name.front()))) {
        if (IsExplaining(*cue.entity))
            return;
        const float seconds = cue.seconds > 0 ? cue.seconds : SignDuration;
        const std::string sign = WordsOfSign(cue.name, _level->GetMedia().GetTerms());
        if (MessageDisplay* display = DisplayMessage(*cue.entity, sign, seconds, ColorOfSign(cue.name), false))
            display->scale = SignScale;
        return;
    }
    if (cue.name.starts_with(PickupTerms)) {
        Displays& displays = _displays[&SpeakerOf(cue.name, *cue.entity, *_level)];
        displays.pickup = {std::string(cue.name), PickupDelay};
        if (displays.active)
            displays.active->FadeOutAfterDelay(0);
        return;
    }
    DisplayMessage(*cue.entity, cue.name, cue.seconds > 0 ? cue.seconds : EffectDuration,
                   ColorOf(cue.name, cue.element));
}

void LevelMessages::TellPickups() {
    const float seconds = _level->FrameSeconds();
    for (auto& [entity, displays] : _displays) {
        if (!displays.pickup || (displays.pickup->secondsToWait -= seconds) > 0)
            continue;
        const std::string term = std::exchange(displays.pickup, std::nullopt)->term;
        Explain(*entity, term, ColorOf(term, ElementalType::None));
        displays.isPickup = true;
        if (entity->isMoving) // he has hopped on already
            MakeWayFor(*entity);
    }
}

void LevelMessages::ForgetWhatIsUsed() {
    for (auto& [entity, displays] : _displays) {
        const std::string_view term = displays.active ? displays.active->Message() : "";
        if (entity->itemInventoryComponent && term.starts_with(PickupTerms) && !FindExplained(*entity, term))
            displays.active->FadeOutAfterDelay(0);
    }
}

// Whoever hops on wants to see the way, over which the words would lie. They go on as a caption, over the picture of
// what he carries if there is one.
void LevelMessages::MakeWayFor(const LevelEntity& walker) {
    const auto found = _displays.find(&walker);
    if (&walker != _level->Environment().localPlayer || found == _displays.end() ||
        !std::exchange(found->second.isPickup, false))
        return;
    MessageDisplay& words = *found->second.active;
    const ItemComponent* item = FindExplained(walker, words.Message());
    words.BecomeCaption(item && item->displayInHUD ? TextAlign::Left : TextAlign::Center);
}

// What others say goes elsewhere as soon as the player comes there, or they slide below what they speak of. A ferry has
// said enough once he rides on it.
void LevelMessages::ClearTheWay() {
    constexpr int TicksUntilRoom = 8; // where there was none, for looking everywhere takes long
    const Moment now = {_level->Environment().gameplayTick, _level->view};
    if (std::exchange(_cleared, now) == now)
        return;
    const LevelEntity* player = _level->Environment().localPlayer;
    const LevelEntity* ride = player ? GroundedComponentExtensions::GroundEntityToCenterTo(player, false) : nullptr;
    for (auto& [entity, displays] : _displays) {
        if (displays.active && entity == ride && GoesToAndFro(*entity))
            displays.active->FadeOutAfterDelay(0);
        if (!displays.active || !displays.active->IsShown() || entity == player || !_level->FindView(*entity))
            continue;
        if (!displays.hasRoom && now.tick % TicksUntilRoom != 0)
            continue;
        const Vector2 center = displays.active->staysAt.value_or(ProjectedLandingPosition(entity));
        displays.active->Write();
        const Rect box = displays.active->BoxAt(center);
        FindNear(Around(box, center));
        LookForNeeded(*entity);
        if (CostOf(center, box, CostOfNeeded) < CostOfNeeded)
            continue;
        const Place before = displays.place;
        FindPlace(*entity, displays);
        if (displays.place != before)
            displays.active->FadeInAgain();
    }
}

template<class Visit> void LevelMessages::ForEach(Visit visit) {
    for (auto& [entity, displays] : _displays) {
        for (MessageDisplay* display : {displays.active.get(), displays.permanent.get()}) {
            if (display)
                visit(*entity, *display);
        }
    }
}

void LevelMessages::FixedUpdate() {
    ForEach([](const LevelEntity&, MessageDisplay& display) { display.FixedStep(); });
}

void LevelMessages::LateUpdate() {
    WatchForWin();
    TellPickups();
    ForgetWhatIsUsed();
    ClearTheWay();
    const float seconds = GetScene().clock.unscaledDelta;
    ForEach([seconds](const LevelEntity&, MessageDisplay& display) { display.Update(seconds); });
    FadeSigns();
}

// At the edge of the picture signs that point beyond it may find no other room.
bool LevelMessages::HidesGateOfAnother(const MessageDisplay& sign) const {
    constexpr float Much = 0.25f;
    return std::ranges::any_of(_shown, [&sign](const Shown& other) {
        const Rect& gate = other.gate;
        const Rect hidden = RectExtensions::Intersection(gate, sign.drawnAt);
        return other.display != &sign && hidden.width * hidden.height > Much * gate.width * gate.height;
    });
}

// A name comes and goes with its bearer through a portal, and no sign hides the player or a gate.
float LevelMessages::WantedAlphaOf(const LevelEntity& entity, const MessageDisplay& sign) const {
    const EntityView* view = _level->FindView(entity);
    const auto* figure = view ? view->Owner().GetComponent<FigureComponent>() : nullptr;
    if (!view || (figure && figure->isHidden) || Passage::SizeOf(entity, 1) <= 0)
        return 0;
    const LevelEntity* player = _level->Environment().localPlayer;
    const EntityView* playerView = player && player != &entity ? _level->FindView(*player) : nullptr;
    const bool isInTheWay = (playerView && IsCovered(playerView->Center(), sign.drawnAt)) || HidesGateOfAnother(sign);
    return isInTheWay ? HardlySeen : 1;
}

void LevelMessages::FadeSigns() {
    for (auto& [entity, displays] : _displays) {
        if (Passage::StandsInPortal(*entity) && Passage::SizeOf(*entity, 1) <= 0)
            RemoveMessageDisplay(*entity);
        if (!displays.permanent)
            continue;
        const float alpha = WantedAlphaOf(*entity, *displays.permanent);
        if (std::exchange(displays.wantedAlpha, alpha) != alpha)
            displays.permanent->EaseAlphaTo(alpha, SignFadeSeconds, EaseFunction::Linear);
    }
}

void LevelMessages::FitIntoPicture(MessageDisplay& display) const {
    constexpr float Margin = 0.15f;
    const View& seen = _level->view;
    const float reach = seen.halfHeight * seen.aspect - Margin;
    display.room = {seen.center.x - reach, seen.center.x + reach, seen.center.y + seen.halfHeight - Margin,
                    coveredCorners * (2 * seen.halfHeight)};
    const float height = 2 * seen.halfHeight;
    display.captionPlace = {seen.center.x - seen.halfHeight * seen.aspect + captionPlace.x * height,
                            seen.center.y - seen.halfHeight + captionPlace.y * height, captionPlace.width * height, 0};
    display.leastTextSize = leastTextPixels / _level->pixelsPerTile;
    display.ordersPerUnit = SortingOrderSeparation;
}

// From below: what goes out of the way moves up.
void LevelMessages::Draw(DrawList& list) {
    _shown.clear();
    ForEach([this](const LevelEntity& entity, MessageDisplay& display) {
        if (const EntityView* view = _level->FindView(entity)) // others were only shown for a while, and never joined
            _shown.push_back({view->Center(), &display, GateOf(entity, view->Center())});
    });
    std::ranges::sort(_shown, {}, [](const Shown& each) {
        return std::pair(each.center.y + each.display->baseYPosition, each.center.x);
    });
    _places.clear();
    for (const Shown& each : _shown)
        _places.push_back(each.gate);
    for (size_t i = 0; i < _shown.size(); ++i) {
        const Shown& each = _shown[i];
        _places[i] = Rect(); // it may hang over its own
        FitIntoPicture(*each.display);
        const DrawOrder order = OrderIn(SortingLayer::Messages, SortingOrderForY(each.center.y));
        each.display->Draw(list, each.center, order, _level->pixelsPerTile, _places);
        _places[i] = each.gate;
    }
}

} // namespace warren
