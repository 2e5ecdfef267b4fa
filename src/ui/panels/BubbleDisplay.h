#pragma once

#include "core/Easer.h"
#include "engine/Component.h"

#include <string_view>

namespace warren {

// A bubble with a word in it, over a button or a level, that fades in and out.
class BubbleDisplay final : public Component {
public:
    void SetTerm(std::string_view term) const;
    void Display();
    void Dismiss();

    void Update() override;

private:
    void FadeTo(float alpha, EaseFunction function);

    FloatEaser _alpha{1, 1, 0, EaseFunction::Linear};
};

} // namespace warren
