/*
 * Shifts background layers when an object moves horizontally. The camera component compares
 * positions once per LateUpdate and raises the difference; the controller, subscribed since its
 * start, hands it to each layer it has collected.
 */
#include "core/Parallax.h"

#include "engine/Scene.h"

#include <string>

namespace warren {

void ParallaxCamera::OnStart() {
    _oldPosition = Owner().Position().x;
}

void ParallaxCamera::LateUpdate() {
    const float position = Owner().Position().x;
    if (position == _oldPosition)
        return;
    // Old minus new: a move from 2 to 5 raises -3, and a layer with factor 0.5 then subtracts -1.5
    // and follows by 1.5.
    onCameraTranslate.Raise(_oldPosition - position);
    _oldPosition = position;
}

void ParallaxLayer::Move(float delta) {
    Vector3 position = Owner().LocalPosition();
    position.x -= parallaxFactor * delta;
    Owner().SetLocalPosition(position);
}

void ParallaxController::OnStart() {
    if (!parallaxCamera)
        parallaxCamera = GetScene().Find<ParallaxCamera>();
    if (parallaxCamera)
        _cameraSubscription = parallaxCamera->onCameraTranslate.Add([this](float delta) { Move(delta); });
    SetLayers();
}

void ParallaxController::SetLayers() {
    _parallaxLayers.clear();
    const auto& children = Owner().Children();
    for (size_t i = 0; i < children.size(); ++i) {
        if (auto* layer = children[i]->GetComponent<ParallaxLayer>()) {
            // The number counts all children, so names can have gaps.
            children[i]->name = "Layer-" + std::to_string(i);
            _parallaxLayers.emplace_back(layer);
        }
    }
}

void ParallaxController::Move(float delta) {
    for (const Ref<ParallaxLayer>& layer : _parallaxLayers) {
        if (layer)
            layer->Move(delta);
    }
}

} // namespace warren
