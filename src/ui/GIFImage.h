#pragma once

#include "core/GIFAnimator.h"
#include "ui/Graphic.h"

#include <memory>
#include <string>

namespace warren {

// Plays a sequence of pictures, as large as fits. If the template names a sequence, it starts by itself and loops.
class GIFImage final : public Graphic {
public:
    static const Record<GIFImage>& Settings();

    // Loads, plays and pauses the sequence.
    GIFAnimator& Animator();

    void OnCreate() override;
    void Update() override;
    void Draw(const Painter& painter) override;

private:
    std::string _gifName;
    std::unique_ptr<GIFAnimator> _animator;
};

} // namespace warren
