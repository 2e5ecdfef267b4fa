/*
 * Keeps a tree of elements that is laid out in units, then drawn and hit-tested from one root.
 * SetScreen() derives the scale and the root's size from the window and marks the elements as
 * changed; the layout itself waits for UpdateLayout(), which Draw() and SceneObjectHits() call
 * first. Drawing passes place, tint and mask down the tree, while the hit test visits the last
 * children first. Handle() offers an event to the selected text field, then to the pointers.
 */
#include "ui/Canvas.h"

#include "core/Device.h"
#include "core/Logger.h"
#include "engine/ObjectTemplates.h"
#include "engine/Scene.h"
#include "engine/graphics/SpriteCache.h"
#include "ui/Graphic.h"
#include "ui/TextField.h"

#include <SDL2/SDL.h>
#include <algorithm>
#include <optional>

namespace warren {

namespace {

// No mask means no limit, so `other` is returned whole. Spans 0 to 100 and 60 to 150 give x = 60
// and width 40. Spans 0 to 50 and 80 to 100 would give -30, which becomes 0, so callers can test
// for an empty area.
std::optional<Rect> Overlap(const std::optional<Rect>& one, Rect other) {
    if (!one)
        return other;
    const float x = std::max(one->x, other.x);
    const float y = std::max(one->y, other.y);
    return Rect{x, y, std::max(0.f, std::min(one->XMax(), other.XMax()) - x),
                std::max(0.f, std::min(one->YMax(), other.YMax()) - y)};
}

void DrawElement(const Element& element, Painter painter, const std::optional<Rect>& mask) {
    painter.size = element.Size();
    // `painter` is a copy, so size and tint don't leak to siblings. Tints multiply on the way
    // down, so an element with alpha 0 hides everything below it, too.
    painter.tint = painter.tint * element.tint;
    if (painter.tint.a <= 0)
        return;
    std::optional<Rect> inner = mask;
    if (element.clips) {
        inner = Overlap(mask, BoxAround(painter.place, painter.size));
        // Returns before the list's mask is changed, so there is nothing to put back.
        if (inner->width <= 0 || inner->height <= 0)
            return;
        painter.list.SetMask(inner);
    }
    for (const auto& component : element.Owner().Components()) {
        if (!component->IsActiveAndEnabled())
            continue;
        if (Graphic* graphic = ComponentCast<Graphic>(*component))
            graphic->Draw(painter);
    }
    element.ForEachChild([&](const Element& child) {
        Painter below = painter;
        below.place = painter.place * child.ToParent();
        DrawElement(child, below, inner);
    });
    // The mask belongs to the shared list, so the parent's must be put back before the next
    // sibling is drawn.
    if (element.clips)
        painter.list.SetMask(mask);
}

// At least 1 pixel each way, so that a window of size 0 doesn't lead to a scale of 0, by which
// FromPixels() would divide.
Vector2 PixelsOf(const Screen& screen) {
    return {static_cast<float>(std::max(screen.width, 1)), static_cast<float>(std::max(screen.height, 1))};
}

// The height of the screen in units. On phones and tablets it is smaller, so that text is larger. There is enough space
// for that, because their menu has no bar at the bottom.
float HeightInUnits(const Screen& screen) {
    // On a computer, 1080 pixels at 2 pixels per point give 1.3 * 540 = 702 units. On a phone,
    // 1170 pixels at 3 per point give 1.1 * 390 = 429, which is raised to 430.
    const float least = Device::IsMobile() ? 430 : 500;
    const float unitsPerPoint = Device::IsMobile() ? 1.1f : 1.3f;
    return std::clamp(unitsPerPoint * static_cast<float>(screen.height) / screen.pixelsPerPoint, least,
                      Canvas::WideHeight);
}

// Scales an upright phone by its width. A tablet is wider in relation to its height, so it is scaled by its height.
float PixelsPerUnitUpright(Vector2 pixels) {
    // This is about 675.6 units. A phone of 1170 x 2532 pixels gets min(3.08, 3.75), so it is 380
    // units wide. A tablet of 1536 x 2048 gets min(4.04, 3.03), so it is about 507 units wide.
    constexpr float LeastHeight = Canvas::UprightWidth * 16 / 9; // height of the broadest phones, in units
    return std::min(pixels.x / Canvas::UprightWidth, pixels.y / LeastHeight);
}

bool CanBeHit(const SceneObject& object) {
    return std::ranges::any_of(object.Components(), [](const auto& component) {
        return component->IsActiveAndEnabled() &&
               (ComponentCast<Graphic>(*component) || ComponentCast<InputListener>(*component));
    });
}

// Adds all objects at `point` to `hits`. The point is relative to the element's lower left corner.
void CollectHits(const Element& element, Vector2 point, std::vector<SceneObject*>& hits) {
    const Vector2 size = element.Size();
    const bool isInside = Rect{0, 0, size.x, size.y}.Contains(point);
    // Skips the children, too. Without clipping, children that stick out of the element can still
    // be hit, so a point outside doesn't end the search.
    if (!element.isTouchable || (element.clips && !isInside))
        return;
    const auto& children = element.Owner().Children();
    // Goes backwards and adds the element itself after its children, which puts the topmost object
    // first.
    for (size_t i = children.size(); i-- > 0;) {
        const Element* child = children[i]->IsActive() ? children[i]->GetComponent<Element>() : nullptr;
        if (child)
            CollectHits(*child, Inverse(child->ToParent(), point), hits);
    }
    if (isInside && CanBeHit(element.Owner()))
        hits.push_back(&element.Owner());
}

} // namespace

void CanvasMedia::OpenInBrowser(const std::string& address) {
    SDL_OpenURL(address.c_str());
}

// The part's object must have an Element that already belongs to a canvas.
const CanvasMedia& MediaOf(const Component& part) {
    return part.GetComponent<Element>()->GetCanvas()->Media();
}

const Sprite* FindSprite(const Component& part, std::string_view folderAndName) {
    // Splits at the last slash: "ui/buttons/gold/normal" is the sprite "normal" in the folder
    // "ui/buttons/gold". A name without a slash is never found.
    const size_t slash = folderAndName.rfind('/');
    const Sprite* sprite = slash == folderAndName.npos ? nullptr
                                                       : MediaOf(part).sprites.Find(folderAndName.substr(0, slash),
                                                                                    folderAndName.substr(slash + 1));
    if (!sprite)
        LogError(part, "there is no picture named " + std::string(folderAndName));
    return sprite;
}

Canvas& Canvas::Create(Scene& scene, const CanvasMedia& media, const Screen& screen) {
    auto object = std::make_unique<SceneObject>("canvas");
    object->AddComponent<Element>();
    auto& canvas = object->AddComponent<Canvas>();
    // Set before the object enters the scene, so that Media() works from then on. SetScreen()
    // needs the Element added above.
    canvas._media = std::make_unique<CanvasMedia>(media);
    scene.Add(std::move(object));
    canvas.SetScreen(screen);
    return canvas;
}

std::unique_ptr<SceneObject> Canvas::MakeObject(std::string_view templateName) const {
    if (std::unique_ptr<SceneObject> object = _media->templates.Make(templateName))
        return object;
    auto object = std::make_unique<SceneObject>(std::string(templateName));
    object->AddComponent<Element>();
    return object;
}

void Canvas::Add(std::unique_ptr<SceneObject> object, SceneObject* parent) {
    GetScene().Add(std::move(object), parent ? parent : &Owner());
}

SceneObject& Canvas::Make(std::string_view templateName, SceneObject* parent) {
    return GetScene().Add(MakeObject(templateName), parent ? parent : &Owner());
}

float Canvas::PixelsPerUnitOn(const Screen& screen) {
    const Vector2 pixels = PixelsOf(screen);
    // A square screen counts as wide.
    return pixels.x < pixels.y ? PixelsPerUnitUpright(pixels) : pixels.y / HeightInUnits(screen);
}

void Canvas::SetScreen(const Screen& screen) {
    _screen = screen;
    _pixelsPerUnit = PixelsPerUnitOn(screen);
    // FromPixels() uses the new scale, so that must be set first. Listeners are told last, when
    // scale and size agree.
    const Vector2 size = FromPixels(PixelsOf(screen));
    Place& place = Root().EditPlace();
    place.width = size.x;
    place.height = size.y;
    InvalidateAll(); // some layouts depend on the size of the screen
    onScreenChanged.Raise();
}

void Canvas::Select(SceneObject* object, bool isByPointer) {
    if (_selected == object)
        return;
    // The selection changes before the listeners hear of it, so one of them may call Select()
    // itself. The check below then skips OnSelect() for an object that is no longer selected.
    const Ref<SceneObject> before = std::exchange(_selected, object);
    TellListeners(before, [&](InputListener& listener) { listener.OnDeselect(isByPointer); });
    if (_selected == object)
        TellListeners(_selected, [&](InputListener& listener) { listener.OnSelect(isByPointer); });
}

std::vector<SceneObject*> Canvas::SceneObjectHits(Vector2 position) const {
    UpdateLayout(); // lays out new objects, so that they can be touched
    std::vector<SceneObject*> hits;
    CollectHits(Root(), position, hits);
    return hits;
}

// The selected text field gets events first.
bool Canvas::Handle(const SDL_Event& event) {
    TextField* field = _selected ? _selected->GetComponent<TextField>() : nullptr;
    return (field && field->HandleText(event)) || _pointers.Handle(event);
}

void Canvas::InvalidateAll() {
    Owner().ForEachComponent<Element>([](Element& element) { element.Invalidate(); });
}

// Repeats the layout up to four times, because it may create elements, such as the rows of a list, which need a layout,
// too.
void Canvas::UpdateLayout() const {
    // The limit also ends a layout that keeps invalidating itself. Whatever is still dirty after
    // the last round waits for the next call.
    constexpr int MostRounds = 4;
    Element& root = Root();
    for (int round = 0; round < MostRounds && root._isDirty; ++round)
        root.SetRect({0, 0, root._place.width, root._place.height});
}

void Canvas::Draw(DrawList& list, DrawOrder order) {
    UpdateLayout();
    // Places and sizes stay in units; the scale travels along in the painter. There is no mask at
    // the start.
    DrawElement(Root(), {list, order, {}, {}, White, _pixelsPerUnit}, std::nullopt);
}

View Canvas::GetView() const {
    const Vector2 size = Root().Size();
    return {size * 0.5f, size.y / 2, size.x / size.y};
}

} // namespace warren
