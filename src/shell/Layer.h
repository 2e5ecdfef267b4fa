#pragma once

union SDL_Event;

namespace warren {

class InputDevices;
class RenderTexture;
class Renderer;

// One sheet of what the program shows: a level, the interface. Upper layers are drawn over the lower ones, and are the
// first to hear what the player does.
class Layer {
public:
    virtual ~Layer() = default;

    // True takes it: no lower layer learns of it.
    virtual bool HandleEvent(const SDL_Event&) { return false; }

    // Once a frame, before the scene moves: what the player holds, but for what the layers above have taken.
    virtual void ReadDevices(const InputDevices&) {}

    // When the scene has moved, before anything is drawn. In real time.
    virtual void Arrange(float /*seconds*/) {}

    // Onto what the lower layers have drawn. The renderer draws into the target already; null is the window.
    virtual void Draw(Renderer& renderer, const RenderTexture* target, int width, int height) = 0;
};

} // namespace warren
