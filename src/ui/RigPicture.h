#pragma once

#include "engine/rig/Rig.h"
#include "engine/rig/RigPlay.h"
#include "ui/Graphic.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

// A character that plays animations in real time.
//
//     "RigPicture": {"rig": "character_side", "animation": "run_east", "unitsPerTile": 64}
class RigPicture final : public Graphic {
public:
    static const Record<RigPicture>& Settings();

    // Plays the animation in a loop. Does nothing if there is no rig, or if the rig lacks the animation.
    void Play(std::string_view animation);
    // The returned entry reports the events and the end of the animation. Null if nothing is played.
    std::shared_ptr<TrackEntry> PlayOnce(std::string_view animation);
    // Ends the animation.
    void Stop();
    bool IsPlaying() const { return _play && _play->state.Current(Track); }

    const RigData* Data() const { return _rig ? &_rig->Data() : nullptr; } // null if there is no rig
    // The skin must belong to this rig, and must outlive this object.
    void Wear(const RigSkin& skin) { _rig->SetSkin(skin); }

    void OnCreate() override;
    void Update() override;
    void Draw(const Painter& painter) override;

private:
    static constexpr int Track = 0;

    std::string _rigName;
    std::string _animationName;
    float _unitsPerTile = 64;

    std::optional<Rig> _rig;
    std::unique_ptr<RigPlay> _play;
};

} // namespace warren
