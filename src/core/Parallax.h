#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <vector>

namespace warren {

// Raises an event when its object has moved horizontally. The object is the camera, or one that the camera follows.
class ParallaxCamera : public Component {
public:
    Event<float> onCameraTranslate; // how far the camera has moved, in tiles; positive to the left

    void OnStart() override;
    void LateUpdate() override;

private:
    float _oldPosition = 0;
};

// A background layer that moves with the camera. With a factor of 1 it moves by the same distance, with 0 it stays in
// place.
class ParallaxLayer : public Component {
public:
    float parallaxFactor = 0;

    void Move(float delta);
};

// Moves the ParallaxLayers among its object's children. Ignores children that are added after the start.
class ParallaxController : public Component {
public:
    // If this isn't set, uses the first ParallaxCamera in the scene.
    Ref<ParallaxCamera> parallaxCamera;

    void OnStart() override;

private:
    void SetLayers();
    void Move(float delta);

    std::vector<Ref<ParallaxLayer>> _parallaxLayers;
    Subscription _cameraSubscription;
};

} // namespace warren
