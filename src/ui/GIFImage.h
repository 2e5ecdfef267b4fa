#pragma once

#include "core/GIFAnimator.h"
#include "ui/Graphic.h"

#include <memory>
#include <string>

namespace warren {

// Shows a sequence of whole pictures, as large as fits. One that its template names plays by itself, over and over.
class GIFImage final : public Graphic {
public:
    static const Record<GIFImage>& Settings();

    // To load, play and pause.
    GIFAnimator& Animator();

    void OnCreate() override;
    void Update() override;
    void Draw(const Painter& painter) override;

private:
    std::string _gifName;
    std::unique_ptr<GIFAnimator> _animator;
};

} // namespace warren
