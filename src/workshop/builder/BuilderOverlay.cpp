/*
 * Draws the builder's marks over the level and shows held objects as temporary entities. Show
 * takes a new set of marks and updates the entities, their tints and the growth of the handles;
 * Draw then paints from the same stored marks. Update only advances the clocks for blinking and
 * moving marks. Views are recolored in Show alone, so Show has to keep being called for a blink to
 * appear and end. The entities come from the level's pool and go back to it through PutDown.
 */
#include "workshop/builder/BuilderOverlay.h"

#include "core/Device.h"
#include "core/EaseFunction.h"
#include "engine/Scene.h"
#include "engine/Wrapped.h"
#include "level/LevelDefinition.h"
#include "presentation/EntityView.h"
#include "presentation/LevelView.h"
#include "presentation/Media.h"
#include "presentation/background/EnvironmentBackground.h"
#include "simulation/LevelEnvironment.h"
#include "simulation/entities/EntityPool.h"
#include "simulation/entities/machines/RotationalMovementComponent.h"
#include "workshop/builder/EntityOutsideLevel.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

constexpr Color GridColor = {1, 1, 1, 0.16f};
constexpr Color EdgeColor = {1, 1, 1, 0.5f};
constexpr Color DimColor = {0.45f, 0.45f, 0.5f, 1};
constexpr Color LinkedColor = {1, 0.82f, 0.45f, 1};
constexpr Color MovingColor = {1, 0.88f, 0.5f, 1};
constexpr Color RefusedColor = {1, 0.55f, 0.5f, 1};
constexpr Color ThrownAwayColor = {0.6f, 0.6f, 0.65f, 0.6f};
constexpr Color ErrorColor = {1, 0.4f, 0.36f, 1};

constexpr float BlinkSeconds = 0.1f; // how long each of the two colours is shown
constexpr int Blinks = 3;

// `OnLand` is above the land, but below the objects on it.
constexpr DrawOrder OnLand = {static_cast<int32_t>(SortingLayer::Bottom), -1'000'000};
constexpr DrawOrder OverAll = OrderIn(SortingLayer::BuilderEntityDrag, -1'000'000);

constexpr Vector2 HeldHeight = {0, 0.16f}; // how far a held object is above its shadow, in tiles

// Returns the id of the entity's object. A paddle or a saw's blade has the id of its object plus a suffix.
std::string IdOfObject(const LevelEntity& entity) {
    const std::string& id = entity.Id();
    for (const std::string_view part : {"-paddle", "-saw"}) {
        if (id.ends_with(part))
            return id.substr(0, id.size() - part.size());
    }
    return id;
}

} // namespace

void BuilderOverlay::Show(BuilderMarks marks) {
    _marks = std::move(marks);
    // Objects over the interface get neither an entity nor a shadow, because Draw reads the same
    // list.
    std::erase_if(_marks.held, [](const BuilderMarks::Held& held) { return held.isOverInterface; });
    for (size_t i = 0; i < _marks.held.size(); ++i)
        Hold(i, _marks.held[i]);
    // Objects are matched by index, so entries beyond the new count are left from before.
    PutDown(_marks.held.size());
    ShowColors();
    GrowHandles();
}

// Handles grow while the pointer is on them. On touch screens they are always large, because a finger covers them.
void BuilderOverlay::GrowHandles() {
    constexpr float Seconds = 0.15f;
    const float step = GetScene().clock.unscaledDelta / Seconds;
    // New handles start at 0. Draw reads both lists with one index, so they must have the same
    // length.
    _handleGrowth.resize(_marks.handles.size());
    for (size_t i = 0; i < _handleGrowth.size(); ++i) {
        const bool isLarge = _marks.handles[i].isPointedAt || Device::IsMobile();
        _handleGrowth[i] = std::clamp(_handleGrowth[i] + (isLarge ? step : -step), 0.f, 1.f);
    }
}

// A held object isn't in the level, so it gets a temporary entity that is only displayed.
void BuilderOverlay::Hold(size_t index, const BuilderMarks::Held& held) {
    // The index must not exceed the size of _held, so Show calls this in ascending order. When the
    // object at this index has changed, it and all later ones are put down: if A, B, C becomes A,
    // C, then B and C go and C gets a new entity.
    if (index < _held.size() && _held[index].object != held.object)
        PutDown(index);
    if (index == _held.size()) {
        // The entity gets a clone, so later turns of the held object don't reach it by themselves;
        // they are copied below.
        LevelEntity* entity = _view->Environment().entityPool->UnpoolEntity(held.object->Clone(), nullptr);
        _held.push_back({held.object, entity, held.center});
        // The layer also marks the view as held: ShowColors leaves views with a layer alone.
        ShowOutsideLevel(*_view, *entity).layer = SortingLayer::BuilderEntityDrag;
    }
    EntityView& view = *_view->FindView(*_held[index].entity);
    view.place = held.center + HeldHeight;
    // White where it can be placed, red over the level where it can't, and gray and translucent
    // outside the level.
    view.tint = held.isValid ? White : held.isOverLevel ? RefusedColor : ThrownAwayColor;
    // A new entry already stores this center, so its first frame has no movement and no tilt.
    Lean(view, held.center - std::exchange(_held[index].center, held.center));
    const LevelEntity& entity = *_held[index].entity;
    if (entity.tileObject->startRotation != held.object->startRotation) {
        entity.tileObject->startRotation = held.object->startRotation;
        if (entity.rotationalMovementComponent)
            entity.rotationalMovementComponent->RotateTo(held.object->StartRotation());
        view.Redraw();
    }
}

// Tilts a held object in the direction of its movement.
void BuilderOverlay::Lean(EntityView& view, Vector2 way) const {
    constexpr float DegreesPerSpeed = 2.2f; // tilt at a speed of one tile per second
    constexpr float Farthest = 16;
    constexpr float Haste = 14; // how fast the tilt follows the speed
    const float seconds = GetScene().clock.unscaledDelta;
    if (seconds <= 0)
        return;
    // Only sideways movement counts. At 3 tiles per second the tilt is 6.6 degrees; from about 7.3
    // on it stays at 16.
    const float wanted = std::clamp(way.x / seconds * DegreesPerSpeed, -Farthest, Farthest);
    // The exponential makes the tilt approach at the same pace at any frame rate; at 60 frames per
    // second it covers about 21 percent of the rest in each.
    view.lean += (wanted - view.lean) * (1 - std::exp(-Haste * seconds));
}

void BuilderOverlay::PutDown() {
    PutDown(0);
}

void BuilderOverlay::PutDown(size_t count) {
    // Removes from the end, so the entries before `count` keep their indices. Each entity is
    // hidden before it returns to the pool.
    for (; _held.size() > count; _held.pop_back()) {
        _view->Hide(*_held.back().entity);
        _view->Environment().entityPool->PoolEntity(*_held.back().entity);
    }
}

void BuilderOverlay::Blink(std::string_view objectId) {
    _blinkingId = objectId;
    // 0.6 seconds in all. A new call replaces the object and starts over.
    _blinkSeconds = 2 * Blinks * BlinkSeconds;
}

void BuilderOverlay::Update() {
    const float seconds = GetScene().clock.unscaledDelta;
    _time += seconds;
    _blinkSeconds = std::max(_blinkSeconds - seconds, 0.f);
}

Color BuilderOverlay::ColorOf(const LevelEntity& entity) const {
    const std::string id = IdOfObject(entity);
    // Blinking wins over links, and links over dimming. With 0.55 seconds left, 0.55 / 0.1 is cut
    // to 5, which is odd and red; 4 is white. So red shows at 5, 3 and 1, three times, and the
    // blink ends on white.
    if (_blinkSeconds > 0 && id == _blinkingId)
        return static_cast<int>(_blinkSeconds / BlinkSeconds) % 2 == 1 ? ErrorColor : White;
    if (_marks.linkedIds.contains(id))
        return LinkedColor;
    return _marks.highlightedIds.empty() || _marks.highlightedIds.contains(id) ? White : DimColor;
}

void BuilderOverlay::ShowColors() {
    const bool isDimmed = !_marks.highlightedIds.empty();
    const bool isColored = isDimmed || !_marks.linkedIds.empty() || _blinkSeconds > 0;
    // When the last color is gone, runs once more to turn the views white again, then returns
    // early until there is a new color.
    if (!isColored && !std::exchange(_isColored, false))
        return;
    _isColored = isColored;
    for (EntityView* view : _view->Views())
        if (!view->layer) // only objects in the level: held objects have a tint of their own
            view->tint = ColorOf(*view->entity);
    if (auto* background = GetComponent<EnvironmentBackground>())
        background->SetLiquidMaterialColor(isDimmed ? DimColor : White);
}

const Sprite& BuilderOverlay::Picture(std::string_view name) const {
    // Returned by reference, so it has to outlive the call. Callers needn't check for a missing
    // picture.
    static const Sprite None;
    const Sprite* sprite = _view->GetMedia().Sprites().Find("builder", name);
    return sprite ? *sprite : None;
}

void BuilderOverlay::Draw(DrawList& list) {
    DrawGrid(list);
    for (const Coordinate cell : _marks.reachableCells) {
        constexpr float Rim = 0.05f;
        const Vector2 corner = cell.ToVector2();
        list.AddRect({corner.x + Rim, corner.y + Rim, 1 - 2 * Rim, 1 - 2 * Rim}, OverAll, {1, 0.97f, 0.84f, 0.3f});
    }
    for (const BuilderMarks::Path& path : _marks.paths)
        DrawPath(list, path);
    for (const BuilderMarks::Link& link : _marks.links)
        DrawLink(list, link);
    DrawCells(list);
    for (const BuilderMarks::Held& held : _marks.held)
        DrawShadow(list, held);
    for (const BuilderMarks::Selection& selection : _marks.selections)
        DrawSelection(list, selection);
    for (size_t i = 0; i < _marks.handles.size(); ++i) {
        // Grows from 1 to 1.5; halfway, at 0.5, the easing gives 0.75 and a size of 1.375.
        const float size = 1 + Easing::ApplyEaseToProgress(_handleGrowth[i], EaseFunction::QuadraticOut) / 2;
        list.Add(Picture("handle"), Transform2D::Of(_marks.handles[i].place, 0, {size, size}), OverAll);
    }
}

// Draws the shadow on the cell where the object would be placed, or below the object if it's outside the level.
void BuilderOverlay::DrawShadow(DrawList& list, const BuilderMarks::Held& held) const {
    constexpr Vector2 Foot = {0, -0.3f};
    list.Add(Picture("shadow"), Transform2D::Of((held.isOverLevel ? held.landing : held.center) + Foot), OverAll);
}

void BuilderOverlay::DrawSelection(DrawList& list, const BuilderMarks::Selection& selection) {
    constexpr float Width = 0.08f;
    const Rect& area = selection.area;
    if (!selection.isFrame)
        list.AddRect(area, OverAll, {1, 1, 1, selection.isMoving ? 0.1f : 0.2f});
    const Vector2 corners[] = {
        {area.x, area.y}, {area.XMax(), area.y}, {area.XMax(), area.YMax()}, {area.x, area.YMax()}};
    for (size_t i = 0; i < 4; ++i)
        list.AddLine(corners[i], corners[(i + 1) % 4], Width, OverAll, selection.isMoving ? MovingColor : White);
}

void BuilderOverlay::DrawGrid(DrawList& list) const {
    constexpr float LineWidth = 0.025f;
    constexpr float EdgeWidth = 0.06f;
    const Coordinate size = _view->Environment().Definition().gridSize;
    const auto width = static_cast<float>(size.x);
    const auto height = static_cast<float>(size.y);
    for (int x = 0; x <= size.x; ++x) {
        const bool isEdge = x == 0 || x == size.x;
        const auto place = static_cast<float>(x);
        list.AddLine({place, 0}, {place, height}, isEdge ? EdgeWidth : LineWidth, OnLand,
                     isEdge ? EdgeColor : GridColor);
    }
    for (int y = 0; y <= size.y; ++y) {
        const bool isEdge = y == 0 || y == size.y;
        const auto place = static_cast<float>(y);
        list.AddLine({0, place}, {width, place}, isEdge ? EdgeWidth : LineWidth, OnLand,
                     isEdge ? EdgeColor : GridColor);
    }
}

void BuilderOverlay::DrawCells(DrawList& list) const {
    constexpr float Breath = 0.03f;
    constexpr double BreathsPerSecond = 1.2;
    // Sizes swing between 0.97 and 1.03. Wrapping the time first keeps the sine's argument small,
    // so it stays precise after a long time.
    const float scale = 1 + Breath * std::sin(Wrapped(_time * BreathsPerSecond, 1) * 2 * std::numbers::pi_v<float>);
    for (const BuilderMarks::Cell& cell : _marks.cells)
        list.Add(Picture(cell.isValid ? "cell_valid" : "cell_invalid"),
                 Transform2D::Of(LevelEnvironment::CenterForCoordinate(cell.coordinate), 0, {scale, scale}), OverAll);
}

void BuilderOverlay::DrawLink(DrawList& list, const BuilderMarks::Link& link) const {
    constexpr Color Gold = {0.96f, 0.72f, 0.25f, 1};
    constexpr Color Rim = {0.2f, 0.15f, 0.31f, 0.7f};
    constexpr float Width = 0.07f;
    list.AddLine(link.from, link.to, 2 * Width, OverAll, Rim);
    list.AddLine(link.from, link.to, Width, OverAll, Gold);
    for (const Vector2 end : {link.from, link.to})
        list.Add(Picture("knot"), Transform2D::Of(end), OverAll);
}

// Draws dots that move along the path, faster for faster objects.
void BuilderOverlay::DrawPath(DrawList& list, const BuilderMarks::Path& path) const {
    constexpr float Gap = 0.3f;
    constexpr double TilesPerSecond = 0.4; // speed of the dots for an object with speed 1
    const Vector2 way = path.to - path.from;
    const float length = std::hypot(way.x, way.y);
    const Color color = {1, 1, 1, path.isHighlighted ? 1 : 0.7f};
    const DrawOrder order = path.isHighlighted ? OverAll : OnLand;
    // Moves from 0 to Gap and starts over; a dot that reaches Gap stands where the next one was,
    // so the jump isn't seen.
    const float start = Wrapped(_time * TilesPerSecond * path.speed, Gap);
    // A path of length 0 gets no dots, and so no division by zero.
    for (float place = start; place < length; place += Gap)
        list.Add(Picture("dot"), Transform2D::Of(path.from + way * (place / length)), order, color);
    if (path.speed <= 0)
        return;
    constexpr float PipGap = 0.12f;
    list.Add(Picture("speed"), Transform2D::Of(path.to), order, color);
    for (int pip = 0; pip < path.speed; ++pip) {
        // Centers the row: speed 3 gives -0.12, 0 and 0.12, and speed 2 gives -0.06 and 0.06.
        const float side = (static_cast<float>(pip) - static_cast<float>(path.speed - 1) / 2) * PipGap;
        list.Add(Picture("pip"), Transform2D::Of(path.to + Vector2{side, 0}), order, color);
    }
}

} // namespace warren
