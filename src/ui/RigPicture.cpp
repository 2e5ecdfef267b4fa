/*
 * Shows an animated rig as an element of the interface. Creation looks up the rig and makes the
 * drawable figure together with its playback state; each frame advances that state, and drawing
 * poses the figure from it. Without a rig both stay empty, and playing, updating and drawing do
 * nothing.
 */
#include "ui/RigPicture.h"

#include "engine/Record.h"
#include "engine/Scene.h"
#include "engine/rig/RigData.h"
#include "ui/Canvas.h"

namespace warren {

const Record<RigPicture>& RigPicture::Settings() {
    static const Record<RigPicture> Fields = {Graphic::Settings(),
                                              {"rig", &RigPicture::_rigName},
                                              {"animation", &RigPicture::_animationName},
                                              {"unitsPerTile", &RigPicture::_unitsPerTile}};
    return Fields;
}

void RigPicture::OnCreate() {
    const auto& findRig = MediaOf(*this).findRig;
    const RigData* data = findRig ? findRig(_rigName) : nullptr;
    if (!data)
        return;
    _rig.emplace(*data);
    _play = std::make_unique<RigPlay>(*data);
    Play(_animationName);
}

void RigPicture::Play(std::string_view animation) {
    if (_play)
        _play->state.SetAnimation(Track, animation, true);
}

std::shared_ptr<TrackEntry> RigPicture::PlayOnce(std::string_view animation) {
    return _play ? _play->state.SetAnimation(Track, animation) : nullptr;
}

void RigPicture::Stop() {
    if (_play)
        _play->state.ClearTracks();
}

void RigPicture::Update() {
    // Unscaled time keeps the character moving at its own pace when the game's clock is slowed.
    if (_play)
        _play->state.Update(GetScene().clock.unscaledDelta);
}

// The rig's feet are at the lower edge of the element.
void RigPicture::Draw(const Painter& painter) {
    // `_play` is set whenever `_rig` is, so this check covers both.
    if (!_rig)
        return;
    // Starts from the set-up pose, so that nothing of the last frame's pose remains where the
    // animation sets nothing.
    _rig->SetToSetUpPose();
    _rig->Apply(_play->state);
    _rig->color = GetColor() * painter.tint;
    const Transform2D feet = Transform2D::Of({painter.size.x / 2, 0}, 0, Vector2{_unitsPerTile, _unitsPerTile});
    _rig->Draw(painter.list, painter.place * feet, painter.order);
}

} // namespace warren
