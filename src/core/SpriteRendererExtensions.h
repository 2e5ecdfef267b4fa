#pragma once

#include "engine/Scene.h"

#include <functional>
#include <utility>
#include <vector>

// Fades out renderers of any class that has a `color` member.
namespace warren::SpriteRendererExtensions {

template<class Renderer>
Routine FadeOutRoutine(const Scene& scene, std::vector<Ref<Renderer>> renderers, float seconds,
                       std::function<void()> completion) {
    for (float remaining = seconds; remaining >= 0; remaining -= scene.clock.delta) {
        for (const Ref<Renderer>& renderer : renderers) {
            if (renderer)
                renderer->color.a = seconds > 0 ? remaining / seconds : 0;
        }
        co_await NextFrame{};
    }
    if (completion)
        completion();
}

// Fades the renderers out, in a routine of the given component. They may still be faintly visible after the last frame,
// so `completion` should remove them.
template<class Renderer>
RoutineHandle FadeOut(Component& behaviour, std::vector<Ref<Renderer>> renderers, float seconds,
                      std::function<void()> completion = {}) {
    return behaviour.StartRoutine(
        FadeOutRoutine(behaviour.GetScene(), std::move(renderers), seconds, std::move(completion)));
}

template<class Renderer>
RoutineHandle FadeOut(Component& behaviour, Renderer& renderer, float seconds, std::function<void()> completion = {}) {
    return FadeOut(behaviour, std::vector<Ref<Renderer>>{Ref<Renderer>(&renderer)}, seconds, std::move(completion));
}

} // namespace warren::SpriteRendererExtensions
