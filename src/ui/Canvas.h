#pragma once

#include "ui/Element.h"
#include "ui/LastPress.h"
#include "ui/Pointers.h"

#include "engine/Screen.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Renderer.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class ColorPalette;
class Fonts;
class ObjectTemplates;
struct ParticleTemplate;
struct RigData;
class SpriteCache;
struct Sprite;
class Terms;

// The resources of an interface. They must outlive the canvas.
struct CanvasMedia {
    const ObjectTemplates& templates;
    const ColorPalette& palette;
    SpriteCache& sprites;
    Fonts& fonts;
    Terms& terms;
    std::function<void(std::string_view clip)> playSound = {};
    std::function<void(const std::string& address)> openAddress = OpenInBrowser;
    std::function<void(Impact impact)> playImpact = {}; // vibrates the phone or the controller
    std::function<const RigData*(std::string_view name)> findRig = {};
    std::function<const ParticleTemplate*(std::string_view name)> findParticles = {};

    static void OpenInBrowser(const std::string& address);
};

// The resources of the canvas that the component belongs to.
const CanvasMedia& MediaOf(const Component& part);

// Finds a sprite by its folder and name. Logs an error and returns null if there is none.
const Sprite* FindSprite(const Component& part, std::string_view folderAndName);

// The root of an interface. It has its own units, so that a screen is designed once for all displays: an upright
// display is 380 units wide, any other up to 720 high. A phone held sideways has fewer units, so that controls aren't
// too small.
class Canvas final : public Component {
public:
    static constexpr float UprightWidth = 380;
    static constexpr float WideHeight = 720;

    static Canvas& Create(Scene& scene, const CanvasMedia& media, const Screen& screen);
    static float PixelsPerUnitOn(const Screen& screen);

    const CanvasMedia& Media() const { return *_media; }
    Element& Root() const { return *GetComponent<Element>(); }

    // Creates an object from a template. If the template is missing or faulty, logs an error and returns an empty
    // object.
    SceneObject& Make(std::string_view templateName, SceneObject* parent = nullptr);

    // Like the function above, but returns the object's component of type `Part`, which is added if the template
    // doesn't name it.
    template<class Part> Part& Make(std::string_view templateName, SceneObject* parent = nullptr) {
        std::unique_ptr<SceneObject> object = MakeObject(templateName);
        Part* part = object->GetComponent<Part>();
        if (!part)
            part = &object->AddComponent<Part>();
        Add(std::move(object), parent);
        return *part;
    }

    Event<> onScreenChanged;

    LastPress lastPress; // the last press of any input device

    // Call this at the start and whenever the window has changed.
    void SetScreen(const Screen& screen);
    const Screen& GetScreen() const { return _screen; }
    float PixelsPerUnit() const { return _pixelsPerUnit; }
    Vector2 FromPixels(Vector2 pixels) const { return pixels * (1 / _pixelsPerUnit); } // y grows upwards in both units

    // Returns whether the event was meant for the interface. If so, nothing behind it may handle the event.
    bool Handle(const SDL_Event& event);

    void StopHovering() { _pointers.StopHovering(); }

    // Null if nothing is selected.
    SceneObject* Selected() const { return _selected.Get(); }
    void Select(SceneObject* object, bool isByPointer = false);

    // All objects at `position` that draw something or listen to input, topmost first.
    std::vector<SceneObject*> SceneObjectHits(Vector2 position) const;

    // Call this when something has changed that all elements depend on, such as the language.
    void InvalidateAll();

    // Lays out the elements that have changed. Draw() does this, too.
    void UpdateLayout() const;
    void Draw(DrawList& list, DrawOrder order = {});
    View GetView() const;

private:
    std::unique_ptr<SceneObject> MakeObject(std::string_view templateName) const;
    void Add(std::unique_ptr<SceneObject> object, SceneObject* parent);

    std::unique_ptr<const CanvasMedia> _media;
    Screen _screen;
    float _pixelsPerUnit = 1;
    Ref<SceneObject> _selected;
    Pointers _pointers{*this};
};

} // namespace warren
