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

// What an interface is made with. All of it must outlive the canvas.
struct CanvasMedia {
    const ObjectTemplates& templates;
    const ColorPalette& palette;
    SpriteCache& sprites;
    Fonts& fonts;
    Terms& terms;
    std::function<void(std::string_view clip)> playSound = {};
    std::function<void(const std::string& address)> openAddress = OpenInBrowser;
    std::function<void(Impact impact)> playImpact = {}; // felt in the hands
    std::function<const RigData*(std::string_view name)> findRig = {};
    std::function<const ParticleTemplate*(std::string_view name)> findParticles = {};

    static void OpenInBrowser(const std::string& address);
};

// Of the canvas that the component belongs to.
const CanvasMedia& MediaOf(const Component& part);

// By folder and name; null, and reported, when there is none.
const Sprite* FindSprite(const Component& part, std::string_view folderAndName);

// The root of an interface. It has units of its own, so that a screen is written once for all displays: one held
// upright is 380 wide, any other 720 high, or less where that would be tiny: on a phone held sideways.
class Canvas final : public Component {
public:
    static constexpr float UprightWidth = 380;
    static constexpr float WideHeight = 720;

    static Canvas& Create(Scene& scene, const CanvasMedia& media, const Screen& screen);
    static float PixelsPerUnitOn(const Screen& screen);

    const CanvasMedia& Media() const { return *_media; }
    Element& Root() const { return *GetComponent<Element>(); }

    // An object of that template, ready to be configured. A template that is missing or faulty is reported and gives an
    // empty object.
    SceneObject& Make(std::string_view templateName, SceneObject* parent = nullptr);

    // The same for a screen with code of its own, whose class needn't stand in the template.
    template<class Part> Part& Make(std::string_view templateName, SceneObject* parent = nullptr) {
        std::unique_ptr<SceneObject> object = MakeObject(templateName);
        Part* part = object->GetComponent<Part>();
        if (!part)
            part = &object->AddComponent<Part>();
        Add(std::move(object), parent);
        return *part;
    }

    Event<> onScreenChanged;

    LastPress lastPress; // with whatever device

    // At start and whenever the window has changed.
    void SetScreen(const Screen& screen);
    const Screen& GetScreen() const { return _screen; }
    float PixelsPerUnit() const { return _pixelsPerUnit; }
    Vector2 FromPixels(Vector2 pixels) const { return pixels * (1 / _pixelsPerUnit); } // y grows upwards in both

    // True when it concerned the interface, and nobody behind it.
    bool Handle(const SDL_Event& event);

    void StopHovering() { _pointers.StopHovering(); }

    // Null when nothing is selected.
    SceneObject* Selected() const { return _selected.Get(); }
    void Select(SceneObject* object, bool isByPointer = false);

    // All objects that show or hear something there, topmost first.
    std::vector<SceneObject*> SceneObjectHits(Vector2 position) const;

    // After the language or something else that all elements depend on has changed.
    void InvalidateAll();

    // Places whatever has changed. Drawing does it too.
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
