/*
 * Animates the colour, alpha or scale of interface objects with routines that advance once per
 * frame. AnimateAlpha and AnimateColor both run AnimateRoutine, or finish at once if there is
 * nothing to animate over time. The routines hold a Ref and test it after each wait, since the
 * object may be destroyed meanwhile.
 */
#include "ui/GraphicExtensions.h"

#include "core/ColorExtensions.h"
#include "engine/Scene.h"

namespace warren::GraphicExtensions {

Routine AnimateRoutine(FloatEaser easer, Ref<Graphic> graphic, std::function<void(float)> update,
                       Completion completion) {
    while (graphic && !easer.IsComplete()) {
        co_await NextFrame{};
        if (graphic)
            update(easer.Update(1));
    }
    // If the graphic was destroyed on the way, the completion isn't called.
    if (graphic && completion)
        completion();
}

namespace {

void SetAlpha(Graphic& graphic, float alpha) {
    graphic.SetColor(ColorExtensions::With(graphic.GetColor(), {}, {}, {}, alpha));
}

} // namespace

RoutineHandle AnimateAlpha(Graphic& graphic, float frames, float from, float to, EaseFunction function,
                           Completion completion) {
    const bool isLive = graphic.IsActiveAndEnabled();
    // The lambda may hold a plain reference, because AnimateRoutine tests its Ref right before
    // each call.
    if (isLive && frames > 0)
        return graphic.StartRoutine(AnimateRoutine(
            {from, to, frames, function}, &graphic, [&graphic](float alpha) { SetAlpha(graphic, alpha); },
            std::move(completion)));
    if (isLive)
        SetAlpha(graphic, to);
    if (completion)
        completion();
    return {};
}

RoutineHandle AnimateColor(Graphic& graphic, float frames, Color from, Color to, EaseFunction function,
                           Completion completion) {
    if (frames > 0 && graphic.IsActiveAndEnabled())
        return graphic.StartRoutine(AnimateRoutine(
            {0, 1, frames, function}, &graphic,
            [&graphic, from, to](float share) { graphic.SetColor(Mix(from, to, share)); }, std::move(completion)));
    // Unlike AnimateAlpha, this gives an inactive graphic its final colour too.
    graphic.SetColor(to);
    if (completion)
        completion();
    return {};
}

Routine BlinkColor(Ref<Graphic> graphic, Color color, int times) {
    constexpr RealSeconds Pause = 0.1f;
    const Color own = graphic->GetColor();
    // Odd steps show the colour, even ones restore the own colour. With `times` = 2 that makes 4
    // steps in about 0.4 s, ending on the own colour.
    for (int step = 1; step <= 2 * times && graphic; ++step) {
        co_await Pause;
        if (graphic)
            graphic->SetColor(step % 2 == 1 ? color : own);
    }
}

Routine Pulsate(Ref<SceneObject> object, float to, RealSeconds expandDuration, RealSeconds retractDuration) {
    // Only x is read, but x and y are both written, so an object with unequal scales ends with its
    // x scale on both axes.
    const float own = object->scale.x;
    for (FloatEaser scale : {FloatEaser(own, to, expandDuration.seconds, EaseFunction::QuadraticOut),
                             FloatEaser(to, own, retractDuration.seconds, EaseFunction::QuadraticInOut)}) {
        while (object && !scale.IsComplete()) {
            co_await NextFrame();
            if (!object)
                co_return;
            const float size = scale.Update(object->GetScene().clock.unscaledDelta);
            object->scale = {size, size, 1};
        }
    }
}

} // namespace warren::GraphicExtensions
