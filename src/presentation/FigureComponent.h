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

// Draws an entity as a figure: one rig named after its kind, or three, seen from the front, the back and the side.
// Plays what the SkeletonAnimationComponent says; otherwise FigureRest chooses an animation. Adds "burn", "freeze",
// "charm" or "poison" during such an effect, "cleanse" after thawing, "worry" on ground that gives way, and "engine_on"
// or "engine_off" for machines that can work by themselves.
//
// A bone "turn" is rotated to where the entity aims. It is drawn facing east.
class FigureComponent final : public ViewComponent {
public:
    // Name of the rig, if it differs from the entity's name.
    std::string rig;

    bool isHidden = false;

    // Makes this figure larger or smaller than others of its kind.
    Vector2 size{1, 1};

    // Played instead of the entity's own animations while it is set. The figure faces south then.
    const AnimationState* playsInstead = nullptr;

    static const Record<FigureComponent>& Settings();

    // Shows joy about an item, if the figure comes to rest within half a second.
    void BeGlad() { _rest.BeGlad(); }

    // Turns to the player and shows joy, until the entity does something else.
    void ShowItself();

    void OnShow() override;
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

    // The visible rig; null if there is none.
    Rig* ActiveRig();
    std::string_view ActiveSkeletonName() const; // "front", "back" or "side"; "none" if there is no rig

    // Call this when the rig's data has been replaced. Keeps the skin.
    void UpdateSkeletonData();

    // The drawing order of each part of the figure, from back to front.
    std::span<const DrawOrder> GetSortedRenderers();

    // Finds an animation, or a random variation of it, for the current direction. Null if there is none. There
    // must be a visible rig.
    const RigAnimation* FindAnimation(std::string_view name) const;

    // The rig data for a direction; null if there is none.
    const RigData* DataFor(Direction direction) const;

    // Calls `visit` for each rig that exists: those for the front, the back and the side.
    template<class Visit> void ForEachRig(Visit visit) {
        for (auto& side : _rigs) {
            if (side)
                visit(*side);
        }
    }

    // The place of a bone in the world. Returns that of the entity if there is no such bone.
    Transform2D GetBonePlace(std::string_view bone);

    // The position of a bone in the world. Returns the centre of the entity if there is no such bone.
    Vector2 GetBonePosition(std::string_view bone);

private:
    enum Side { Front, Back, Profile, SideCount };

    // The animation that was chosen for a track.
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
    bool IsSinking() const;
    Transform2D Place() const;

    std::optional<Rig> _rigs[SideCount];
    Side _side = Front;
    Direction _direction = Direction::None;

    std::string _primaryName; // name of the animation that the primary track played in the last frame
    float _primaryTime = 0;   // how far the animation `_primaryName` had played, in ticks
    std::vector<Shown> _tracks;
    FigureRest _rest{*this};
    bool _isFacingPlayer = false;
    FigureWeight _weight{*this};
    float _depth = 0; // how far the figure has sunk, in tiles
    Vector2 _offset;  // offset from the entity's position
    std::array<double, 4> _effectTimes = {};
    std::optional<float> _secondsSinceThaw;
    std::vector<DrawOrder> _skeletonPartsRenderers;
    float _engineTime = 0;
};

} // namespace warren
