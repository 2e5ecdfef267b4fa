#pragma once

#include "core/Direction.h"
#include "engine/rig/Rig.h"
#include "presentation/FigureRest.h"
#include "presentation/FigureWeight.h"
#include "presentation/ViewComponent.h"

#include <array>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class AnimationState;
class TrackEntry;

// Draws an entity as a cut-out figure, in the animations that its SkeletonAnimationComponent plays. While that plays
// nothing, the figure idles by itself, in "off_idle" when it has one and is switched off, in "watch" while it follows
// somebody, in "sleep" when it has fallen asleep. One with a "land" plays that at the end of its way, and one with a
// "rebound" when it has been thrown back. Over all this come "burn", "freeze", "charm" and "poison" while such an
// effect lasts, "cleanse" after it has thawed, "worry" on ground that gives way, and "engine_on" or "engine_off" for
// what can work by itself.
//
// A figure is one rig named like its kind, or three, for those that are drawn from the front, the back and the side.
// What aims, such as a turret, has a bone "turn", which is drawn facing east; the rest of it stays upright.
class FigureComponent final : public ViewComponent {
public:
    // Another figure than that of its name.
    std::string rig;

    bool isHidden = false;

    // Of one that has grown differently from others of its kind.
    Vector2 size{1, 1};

    // Shown in place of what the entity plays, facing south, for as long as it is set.
    const AnimationState* playsInstead = nullptr;

    static const Record<FigureComponent>& Settings();

    // It has got something, and shows its joy if it soon comes to rest.
    void BeGlad() { _rest.BeGlad(); }

    // It turns round to the player and is glad, until it does something else.
    void ShowItself();

    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

    // The one that is shown; null when there is no drawing of it.
    Rig* ActiveRig();
    std::string_view ActiveSkeletonName() const; // "front", "back" or "side"; "none" without a drawing

    // Takes over a figure that has been replaced, in the same skin.
    void UpdateSkeletonData();

    // The drawing order of each part of the figure, from the back.
    std::span<const DrawOrder> GetSortedRenderers();

    // One for the direction in which the active rig, which must exist, is seen; null when it has none.
    const RigAnimation* FindAnimation(std::string_view name) const;

    // The one that is drawn for the direction; null when there is no drawing of it.
    const RigData* DataFor(Direction direction) const;

    // From the front, the back and the side, as far as it is drawn.
    template<class Visit> void ForEachRig(Visit visit) {
        for (auto& side : _rigs) {
            if (side)
                visit(*side);
        }
    }

    // In the world; where the entity is when there is no such bone.
    Transform2D GetBonePlace(std::string_view bone);

    // In the world; the centre of the entity when there is no such bone.
    Vector2 GetBonePosition(std::string_view bone);

private:
    enum Side { Front, Back, Profile, SideCount };

    // What a track was found to play.
    struct Shown {
        const TrackEntry* entry = nullptr;
        std::string name;
        Direction direction = Direction::None;
        const RigAnimation* animation = nullptr;
    };

    void MakeRigs();
    bool HasSides() const { return _rigs[Back].has_value(); }
    Side SideFor(Direction direction) const;
    Direction FacingDirection() const;
    const RigAnimation* AnimationOf(const TrackEntry& entry, Shown& shown) const;
    void PlayTracks(Rig& active, float seconds, bool mixes);
    bool HasJustArrived(const TrackEntry* primary) const;
    void ShowEffects(float seconds);
    void BeginThaw();
    void ShowThaw(float seconds);
    void ShowWorry();
    void ShowEngine(float seconds);
    void Aim();
    bool IsGoingUnder() const;
    Transform2D Place() const;

    std::optional<Rig> _rigs[SideCount];
    Side _side = Front;
    Direction _direction = Direction::None;

    std::string _primaryName; // what the primary track played in the last frame
    float _primaryTime = 0;   // how far that was seen, in ticks
    std::vector<Shown> _tracks;
    FigureRest _rest{*this};
    bool _showsItself = false;
    FigureWeight _weight{*this};
    float _depth = 0; // below the surface, in tiles
    Vector2 _offset;  // from where the entity is
    std::array<double, 4> _effectTimes = {};
    std::optional<float> _secondsSinceThaw;
    std::vector<DrawOrder> _skeletonPartsRenderers;
    float _engineTime = 0;
};

} // namespace warren
