#pragma once

union SDL_Event;

namespace warren {

class InputDevices;
class RenderTexture;
class Renderer;

// A part of the picture, such as a level or the interface. Higher layers are drawn over lower ones, and get input
// events first.
class Layer {
public:
    virtual ~Layer() = default;

    // Returns true if the event is handled. Lower layers don't get it then.
    virtual bool HandleEvent(const SDL_Event&) { return false; }

    // Called once per frame, before the scene is updated. The devices don't include keys and buttons that were handled
    // by an event.
    virtual void ReadDevices(const InputDevices&) {}

    // Called after the scene is updated, before anything is drawn. `seconds` is real time.
    virtual void Arrange(float /*seconds*/) {}

    // Draws the layer over the lower ones. `target` is the texture into which the renderer already draws; null if it
    // draws into the window.
    virtual void Draw(Renderer& renderer, const RenderTexture* target, int width, int height) = 0;
};

} // namespace warren
