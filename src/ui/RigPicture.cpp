#include "ui/RigPicture.h"

#include "engine/Record.h"
#include "engine/Scene.h"
#include "engine/rig/RigData.h"
#include "ui/Canvas.h"

#include <cmath>

namespace warren {

const Record<RigPicture>& RigPicture::Settings() {
    static const Record<RigPicture> Fields = {Component::Settings(),
                                              {"rig", &RigPicture::_rigName},
                                              {"animation", &RigPicture::_animationName},
                                              {"unitsPerTile", &RigPicture::_unitsPerTile}};
    return Fields;
}

void RigPicture::OnCreate() {
    const auto& findRig = GetComponent<Element>()->GetCanvas()->Media().findRig;
    const RigData* data = findRig ? findRig(_rigName) : nullptr;
    if (!data)
        return;
    _rig.emplace(*data);
    Play(_animationName);
}

void RigPicture::Play(std::string_view animation) {
    _animation = _rig ? _rig->Data().FindAnimation(animation) : nullptr;
    _time = 0;
}

void RigPicture::Update() {
    if (_animation)
        _time = std::fmod(_time + GetScene().clock.unscaledDelta, _animation->duration);
}

// Its feet stand on the lower edge.
void RigPicture::Draw(const Painter& painter) {
    if (!_rig)
        return;
    _rig->SetToSetUpPose();
    if (_animation)
        _rig->Apply(*_animation, _time);
    _rig->color = GetColor() * painter.tint;
    const Transform2D feet = Transform2D::Of({painter.size.x / 2, 0}, 0, Vector2{_unitsPerTile, _unitsPerTile});
    _rig->Draw(painter.list, painter.place * feet, painter.order);
}

} // namespace warren
