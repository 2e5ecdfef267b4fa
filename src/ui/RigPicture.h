#pragma once

#include "engine/rig/Rig.h"
#include "ui/Graphic.h"

#include <optional>
#include <string>
#include <string_view>

namespace warren {

// A figure that plays one animation over and over, in real time.
//
//     "RigPicture": {"rig": "character_side", "animation": "run_east", "unitsPerTile": 64}
class RigPicture final : public Graphic {
public:
    static const Record<RigPicture>& Settings();

    // Nothing happens without a figure, or when it lacks the animation.
    void Play(std::string_view animation);
    // It stands still.
    void Stop() { _animation = nullptr; }
    bool IsPlaying() const { return _animation != nullptr; }

    void OnCreate() override;
    void Update() override;
    void Draw(const Painter& painter) override;

private:
    std::string _rigName;
    std::string _animationName;
    float _unitsPerTile = 64;

    std::optional<Rig> _rig;
    const RigAnimation* _animation = nullptr;
    float _time = 0;
};

} // namespace warren
