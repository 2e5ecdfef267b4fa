#include "presentation/weather/Shore.h"

#include "core/ListExtensions.h"
#include "core/RectExtensions.h"
#include "core/SharedRandom.h"
#include "engine/graphics/SpriteCache.h"
#include "play/GameplayManager.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/SameChances.h"
#include "presentation/SortingLayer.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/ground/Sand.h"
#include "simulation/entities/machines/PositionalMovementComponent.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <string>
#include <utility>

namespace warren {

namespace {

// Below all that anybody can stand on: what floats there later covers it.
constexpr DrawOrder BelowLand = OrderIn(SortingLayer::WaterSurface, std::numeric_limits<int32_t>::max());

constexpr float ChanceOnEdge = 0.5f; // of a tile
constexpr float ChanceInShallows = 0.22f;

constexpr float ChanceOfIslet = 0.8f;
constexpr int IsletSpacing = 4;
constexpr int IsletSize = 2;     // tiles, with the tree on it
constexpr int IsletMargin = 10;  // around the level; an upright screen shows so much
constexpr int IsletDistance = 2; // tiles between it and the level at least

bool Happens(float chance) {
    return SharedRandom::Between(0, 1) < chance;
}

} // namespace

void Shore::Watch(LevelView& levelView) {
    _levelView = &levelView;
    _setUps = levelView.Manager().onSetUpComplete.Add([this] { Grow(); });
}

void Shore::Grow() {
    _growths.clear();
    _isBufferOld = true;
    const LevelEnvironment& environment = _levelView->Environment();
    if (environment.isEdited)
        return; // who builds needs to see where there is room
    const SpriteAtlas* atlas = _levelView->GetMedia().Sprites().GetSpriteAtlas(
        "SpriteAtlases/Shore/" + std::string(ThemeExtensions::ToAssetName(environment.GetTheme())));
    if (!atlas)
        return;
    FindTiles();
    const SameChances chances(environment.Definition().GetHashCode() + 2); // not where the tufts are
    ChoosePictures(*atlas);
    GrowAroundLand();
    GrowIslets();
    std::ranges::stable_sort(_growths, std::greater(), [](const Growth& growth) { return growth.place.y; });
}

void Shore::ChoosePictures(const SpriteAtlas& atlas) {
    constexpr size_t Variety = 3;
    _pictures.clear();
    for (const std::string_view kind : {"behind", "under", "shallow", "islet"}) {
        std::vector<const Sprite*> fitting;
        for (const Sprite& picture : atlas.sprites) {
            if (picture.name.starts_with(kind))
                fitting.push_back(&picture);
        }
        KeepSome(fitting, Variety);
        _pictures.insert(_pictures.end(), fitting.begin(), fitting.end());
    }
}

void Shore::FindTiles() {
    _land.clear();
    _used.clear();
    _obstacles.clear();
    for (const LevelEntity* entity : _levelView->Environment().AllEntities()) {
        const Coordinate start = entity->tileObject->startCoordinate;
        _used.insert(start);
        if (entity->kind.IsObstacle() && !entity->kind.IsObstacleType(ObstacleType::Tree))
            _obstacles.insert(start);
        if (Sand::IsStillGround(_levelView->Environment(), start))
            _land.insert(start);
        // Old levels have ways for things that can't go anywhere.
        if (!entity->positionalMovementComponent ||
            !PositionalMovementComponentExtensions::HasPositionalMovement(entity))
            continue;
        const auto& [from, to] = entity->positionalMovementComponent->waypoints;
        const Coordinate first = LevelEnvironment::CoordinateAt(from);
        const Coordinate last = LevelEnvironment::CoordinateAt(to);
        for (int y = std::min(first.y, last.y); y <= std::max(first.y, last.y); ++y) {
            for (int x = std::min(first.x, last.x); x <= std::max(first.x, last.x); ++x)
                _used.insert({x, y});
        }
    }
}

// Whether nothing is there, and it is no gap in the level either.
bool Shore::IsInTheOpen(Coordinate tile) const {
    const auto isUsedTowards = [&](Direction side) {
        const Coordinate size = _levelView->Environment().Definition().gridSize;
        for (Coordinate at = tile; at.x >= 0 && at.y >= 0 && at.x < size.x && at.y < size.y;) {
            at = at.CoordinateInDirection(side);
            if (_used.contains(at))
                return true;
        }
        return false;
    };
    return !_used.contains(tile) && !(isUsedTowards(Direction::West) && isUsedTowards(Direction::East)) &&
           !(isUsedTowards(Direction::North) && isUsedTowards(Direction::South));
}

// Whether something may grow at a corner behind it without seeming a part of what stands there.
bool Shore::HasFreeEdge(Coordinate land) const {
    return _land.contains(land) && !_obstacles.contains(land) &&
           IsInTheOpen(land.CoordinateInDirection(Direction::North));
}

// Behind land it only grows between two tiles: whoever stands on one would wear it as a hat.
void Shore::GrowAroundLand() {
    constexpr float Edge = 0.5f;
    constexpr float BelowRim = 0.06f;
    std::set<Coordinate> shallows;
    for (const Coordinate land : _land) {
        const Vector2 center = LevelEnvironment::CenterForCoordinate(land);
        if (Happens(ChanceOnEdge) && HasFreeEdge(land) && HasFreeEdge(land.CoordinateInDirection(Direction::East)))
            Add("behind", center + Vector2{Edge, Edge});
        if (Happens(ChanceOnEdge) && !_used.contains(land.CoordinateInDirection(Direction::South)))
            Add("under", center + Vector2{SharedRandom::Between(-0.15f, 0.15f), -Edge - BelowRim});
        for (const Coordinate neighbour : land.AdjacentCoordinate8s())
            shallows.insert(neighbour);
    }
    for (const Coordinate shallow : shallows) {
        const bool isBehindSomebody = _used.contains(shallow.CoordinateInDirection(Direction::South));
        if (!Happens(ChanceInShallows) || !IsInTheOpen(shallow) || isBehindSomebody)
            continue;
        // Below land it stands before the cliff.
        const float down = _land.contains(shallow.CoordinateInDirection(Direction::North)) ? 0.4f : 0.15f;
        const Vector2 place = LevelEnvironment::CenterForCoordinate(shallow) +
                              Vector2{SharedRandom::Between(-0.2f, 0.2f), SharedRandom::Between(-0.1f, 0.1f) - down};
        Add("shallow", place);
    }
}

// Strewn evenly, so far out that nobody looks for a way there. The corners of a wide picture, and the
// ends of an upright one, belong to counters and buttons.
void Shore::GrowIslets() {
    const Coordinate size = _levelView->Environment().Definition().gridSize;
    for (int y = -IsletMargin; y < size.y + IsletMargin; y += IsletSpacing) {
        for (int x = -IsletMargin; x < size.x + IsletMargin; x += IsletSpacing) {
            const Coordinate tile = {x + SharedRandom::Generator().Next(IsletSpacing - IsletSize + 1),
                                     y + SharedRandom::Generator().Next(IsletSpacing - IsletSize + 1)};
            const bool isNearLand = std::ranges::any_of(_used, [&](Coordinate used) {
                return std::abs(used.x - tile.x) <= IsletDistance && std::abs(used.y - tile.y) <= IsletDistance;
            });
            const bool isBeside = tile.y >= 1 && tile.y < size.y - 2; // it is higher than a tile
            const bool isBelow = tile.x >= 0 && tile.x < size.x && tile.y >= -4 && tile.y < size.y - 2;
            if (!Happens(ChanceOfIslet) || isNearLand || !(isBeside || isBelow)) // above are the buttons and counters
                continue;
            const Vector2 place = LevelEnvironment::CenterForCoordinate(tile);
            Add("islet", place);
        }
    }
}

void Shore::Add(std::string_view kind, Vector2 place) {
    // Never the same twice in a row.
    const auto last = std::ranges::find_if(_growths.rbegin(), _growths.rend(),
                                           [&](const Growth& growth) { return growth.sprite->name.starts_with(kind); });
    std::vector<const Sprite*> fitting;
    for (const Sprite* picture : _pictures) {
        if (picture->name.starts_with(kind) && (last == _growths.rend() || last->sprite != picture))
            fitting.push_back(picture);
    }
    if (!fitting.empty())
        _growths.push_back({ListExtensions::RandomObject(fitting), place, Happens(0.5f) ? 1.f : -1.f});
}

bool Shore::Touches(const Rect& area) const {
    return std::ranges::any_of(_growths, [&area](const Growth& growth) {
        const Rect& bounds = growth.sprite->bounds;
        const float left = growth.place.x + (growth.side > 0 ? bounds.x : -bounds.XMax());
        return RectExtensions::Intersection(area, {left, growth.place.y + bounds.y, bounds.width, bounds.height}) !=
               Rect();
    });
}

void Shore::KeepIn(DrawBuffer& buffer) {
    _buffer = &buffer;
    _isBufferOld = true;
}

void Shore::Draw(DrawList& list) {
    const auto drawTo = [this](DrawList& pictures) {
        for (const Growth& growth : _growths)
            pictures.Add(*growth.sprite, Transform2D::Of(growth.place, 0, {growth.side, 1}), BelowLand);
    };
    if (!_buffer)
        return drawTo(list);
    if (std::exchange(_isBufferOld, false)) {
        DrawList pictures;
        drawTo(pictures);
        _buffer->Fill(pictures);
    }
    list.Add(*_buffer, BelowLand);
}

} // namespace warren
