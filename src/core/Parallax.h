#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

#include <vector>

namespace warren {

// Tells when its object, which the camera follows or is, has moved sideways.
class ParallaxCamera : public Component {
public:
    Event<float> onCameraTranslate; // how far, to the left

    void OnStart() override;
    void LateUpdate() override;

private:
    float _oldPosition = 0;
};

// A part of the background that goes along with the camera: by the whole way with a factor of 1, not at all with 0.
class ParallaxLayer : public Component {
public:
    float parallaxFactor = 0;

    void Move(float delta);
};

// Moves the layers among its object's children. It knows those that were there when it started.
class ParallaxController : public Component {
public:
    // Without one it takes the first of the scene.
    Ref<ParallaxCamera> parallaxCamera;

    void OnStart() override;

private:
    void SetLayers();
    void Move(float delta);

    std::vector<Ref<ParallaxLayer>> _parallaxLayers;
    Subscription _cameraSubscription;
};

} // namespace warren
