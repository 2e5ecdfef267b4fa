/*
 * Poses a character and draws it. The set-up pose from RigData is copied into the bones and slots,
 * then Apply overwrites what an animation has keys for, and drawing reads the result through
 * MixedPose and LocalPlace. The rig keeps pointers into its RigData and into the applied
 * animations, so these must outlive the pose. Turn, Tint and a running mix are stored apart from
 * the pose and survive SetToSetUpPose.
 */
#include "engine/rig/Rig.h"

#include "engine/AnimationState.h"

#include <algorithm>
#include <cmath>

namespace warren {

namespace {

// Maps a share of the way between two keys, from 0 to 1, to the share of the change to show. Step
// stays at 0, so the earlier value holds until the later key is reached. Back goes past the goal
// and returns: a share of 0.5 gives 1 - 0.25 * (2.7 * 0.5 - 1.7) = 1.0875.
float Eased(RigEase ease, float share) {
    constexpr float Overshoot = 1.7f;
    const float rest = 1 - share;
    switch (ease) {
    case RigEase::Smooth:
        return share * share * (3 - 2 * share);
    case RigEase::Linear:
        return share;
    case RigEase::Step:
        return 0;
    case RigEase::In:
        return share * share;
    case RigEase::Out:
        return 1 - rest * rest;
    case RigEase::Back:
        return 1 - rest * rest * ((Overshoot + 1) * rest - Overshoot);
    }
    return share;
}

// A binary search, so the keys must be sorted by time. Among keys with the same time, it passes
// them all, and the last of them counts.
template<class Key> auto FirstAfter(const std::vector<Key>& keys, float time) {
    return std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
}

// The last key at or before `time`, or the first key if there is none.
template<class Key> const Key& KeyAt(const std::vector<Key>& keys, float time) {
    // The list must not be empty, because front() needs a key. The callers test for that first.
    const auto next = FirstAfter(keys, time);
    return next == keys.begin() ? keys.front() : *(next - 1);
}

// Calls blend(from, to, share) with the keys before and after `time`. Before the first key and after the last one, both
// arguments are that key.
template<class Key, class Blend> void At(const std::vector<Key>& keys, float time, Blend blend) {
    const auto next = FirstAfter(keys, time);
    const Key& from = KeyAt(keys, time);
    if (next == keys.begin() || next == keys.end())
        return blend(from, from, 0.f);
    // The later key's ease shapes the way towards it. The divisor is above 0, because `from` is at
    // or before `time` and `next` is after it. With keys at 0 and 0.6, a time of 0.3 gives a share
    // of 0.5 before easing.
    blend(from, *next, Eased(next->ease, (time - from.time) / (next->time - from.time)));
}

Vector2 ValueAt(const std::vector<RigKey>& keys, float time) {
    Vector2 value;
    At(keys, time, [&value](const RigKey& from, const RigKey& to, float share) {
        value = from.value + (to.value - from.value) * share;
    });
    return value;
}

} // namespace

// The data needs at least one skin, because the first one is the default. There is one cache entry
// for each slot.
Rig::Rig(const RigData& data) : _data(&data), _skin(&data.skins.front()), _cachedSprites(data.slots.size()) {
    SetToSetUpPose();
}

bool Rig::SetSkin(std::string_view name) {
    const RigSkin* skin = _data->FindSkin(name);
    if (skin)
        _skin = skin;
    return skin != nullptr;
}

void Rig::SetToSetUpPose() {
    _bones.clear();
    for (const RigData::Bone& bone : _data->bones)
        _bones.push_back({bone.position, bone.rotation, bone.scale});
    _slots.clear();
    for (const RigData::Slot& slot : _data->slots)
        _slots.push_back({&slot.attachment, slot.color});
}

// Values are computed from the set-up pose and not from the current one, so an animation applied
// later replaces an earlier one instead of adding to it. With a set-up rotation of 10 and a turn
// of 5, the result is 15, whatever was applied before. Lists without keys are skipped, which
// leaves the current pose as it is.
void Rig::Apply(const RigAnimation& animation, float time) {
    for (const RigBoneTimeline& timeline : animation.bones) {
        BonePose& pose = _bones[static_cast<size_t>(timeline.bone)];
        const RigData::Bone& setUp = _data->bones[static_cast<size_t>(timeline.bone)];
        if (!timeline.move.empty())
            pose.position = setUp.position + ValueAt(timeline.move, time);
        if (!timeline.turn.empty())
            pose.rotation = setUp.rotation + ValueAt(timeline.turn, time).x;
        if (!timeline.size.empty()) {
            const Vector2 size = ValueAt(timeline.size, time);
            pose.scale = {setUp.scale.x * size.x, setUp.scale.y * size.y};
        }
    }
    for (const RigSlotTimeline& timeline : animation.slots) {
        SlotPose& pose = _slots[static_cast<size_t>(timeline.slot)];
        if (!timeline.shows.empty())
            pose.attachment = &KeyAt(timeline.shows, time).attachment;
        // The keys' colour replaces the slot's set-up colour; the two aren't multiplied.
        if (!timeline.tints.empty()) {
            At(timeline.tints, time,
               [&](const auto& from, const auto& to, float share) { pose.color = Mix(from.color, to.color, share); });
        }
    }
}

void Rig::Apply(const RigAnimation& animation, const TrackEntry& entry, float ahead) {
    const float duration = entry.Duration();
    // Without a duration there is nothing to divide by, so the end of the animation is shown.
    if (duration <= 0) {
        Apply(animation, animation.duration);
        return;
    }
    const float time = entry.Time() + ahead * entry.timeScale;
    // A looping entry starts again at its duration, while others hold the last pose. For an entry
    // of 0.6 seconds and an animation of 1.2, an entry time of 0.3 is a share of 0.5, so the
    // animation is applied at 0.6.
    const float share = (entry.IsLooping() ? std::fmod(time, duration) : std::min(time, duration)) / duration;
    Apply(animation, share * animation.duration);
}

void Rig::Apply(const AnimationState& state) {
    for (const auto& entry : state.Tracks()) {
        if (const RigAnimation* animation = entry ? _data->FindAnimation(entry->Name()) : nullptr)
            Apply(*animation, *entry);
    }
}

// There is room for one turned bone: a second call replaces the first. The turn stays until then,
// and -1 matches no bone.
void Rig::Turn(int bone, float degrees) {
    _turnedBone = bone;
    _turn = degrees;
}

void Rig::Tint(int slot, Color tint) {
    _tintedSlot = slot;
    _tint = tint;
}

void Rig::BeginMix(float seconds) {
    _mixedFrom.resize(_bones.size());
    // The poses must be captured before the duration and time change, because MixedPose depends on
    // both. A mix that begins during another one thus starts from what is shown at that moment,
    // without a jump.
    for (size_t i = 0; i < _bones.size(); ++i)
        _mixedFrom[i] = MixedPose(i);
    _mixDuration = seconds;
    _mixTime = 0;
}

void Rig::AdvanceMix(float seconds) {
    _mixTime = std::min(_mixTime + seconds, _mixDuration);
}

Rig::BonePose Rig::MixedPose(size_t bone) const {
    const BonePose& pose = _bones[bone];
    // Also covers a mix of 0 seconds, which would otherwise divide by 0, and a rig that has never
    // been mixed, whose _mixedFrom is empty.
    if (_mixTime >= _mixDuration)
        return pose;
    const BonePose& from = _mixedFrom[bone];
    const float share = Eased(RigEase::Smooth, _mixTime / _mixDuration);
    // A scale of 0 hides a bone. Bones appear and disappear suddenly instead of growing and shrinking.
    const bool isHidden = from.scale == Vector2() || pose.scale == Vector2();
    // The rotation is mixed by its plain number, not the shorter way round: from 350 to 10 degrees
    // it turns back through 180. A hidden bone takes its new scale at once, while position and
    // rotation are still mixed.
    return {from.position + (pose.position - from.position) * share, std::lerp(from.rotation, pose.rotation, share),
            isHidden ? pose.scale : from.scale + (pose.scale - from.scale) * share};
}

Transform2D Rig::LocalPlace(size_t bone) const {
    const BonePose pose = MixedPose(bone);
    const float turn = static_cast<int>(bone) == _turnedBone ? _turn : 0;
    return Transform2D::Of(pose.position, pose.rotation + turn, pose.scale);
}

// Walks up to the root and recomputes each ancestor. DrawParts instead keeps the places it has
// computed, as it needs them for the whole rig.
Transform2D Rig::BonePlace(int bone) const {
    const auto index = static_cast<size_t>(bone);
    const int parent = _data->bones[index].parent;
    return parent < 0 ? LocalPlace(index) : BonePlace(parent) * LocalPlace(index);
}

const Sprite* Rig::FindSprite(int slot, std::string_view attachment) const {
    const Sprite* sprite = _skin->Find(slot, attachment);
    return sprite ? sprite : _data->skins.front().Find(slot, attachment);
}

const Sprite* Rig::SpriteOf(size_t slot) {
    CachedSprite& cached = _cachedSprites[slot];
    const std::string* attachment = _slots[slot].attachment;
    // Compares the address of the name, not its text, which saves a lookup by string while the
    // slot keeps its attachment. A sprite that wasn't found is cached as null too.
    if (cached.attachment != attachment || cached.skin != _skin)
        cached = {attachment, _skin, FindSprite(static_cast<int>(slot), *attachment)};
    return cached.sprite;
}

void Rig::DrawParts(DrawList& list, const Transform2D& place, std::span<const DrawOrder> parts) {
    _places.clear();
    for (size_t i = 0; i < _bones.size(); ++i) {
        const int parent = _data->bones[i].parent;
        // Works in a single pass because a parent stands before its children, so its place is
        // already in the list.
        _places.push_back((parent < 0 ? place : _places[static_cast<size_t>(parent)]) * LocalPlace(i));
    }
    for (size_t i = 0; i < _slots.size(); ++i) {
        const SlotPose& pose = _slots[i];
        if (pose.attachment->empty() || pose.color.a <= 0)
            continue;
        const Color tint = static_cast<int>(i) == _tintedSlot ? _tint : White;
        if (const Sprite* sprite = SpriteOf(i)) {
            const RigData::Slot& slot = _data->slots[i];
            // `parts` must not be empty, or size() - 1 would wrap around. With two orders and
            // three parts, the parts 0, 1 and 2 use the orders 0, 1 and 1. Slots are added from
            // back to front.
            list.Add(*sprite, _places[static_cast<size_t>(slot.bone)], parts[std::min(slot.part, parts.size() - 1)],
                     color * pose.color * tint);
        }
    }
}

} // namespace warren
