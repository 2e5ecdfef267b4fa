/*
 * Passes the clock's time to a GIFAnimator and draws the sprite it currently shows. The animator
 * is created on first use; until then, Update and Draw do nothing.
 */
#include "ui/GIFImage.h"

#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"

#include <algorithm>

namespace warren {

const Record<GIFImage>& GIFImage::Settings() {
    static const Record<GIFImage> Fields = {Graphic::Settings(), {"gif", &GIFImage::_gifName}};
    return Fields;
}

GIFAnimator& GIFImage::Animator() {
    if (!_animator)
        _animator = std::make_unique<GIFAnimator>(MediaOf(*this).sprites);
    return *_animator;
}

void GIFImage::OnCreate() {
    if (!_gifName.empty() && Animator().LoadGIF(_gifName))
        Animator().Play(true);
}

void GIFImage::Update() {
    if (_animator)
        _animator->Update(GetScene().clock.delta);
}

void GIFImage::Draw(const Painter& painter) {
    const Sprite* sprite = _animator ? _animator->CurrentSprite() : nullptr;
    if (!sprite)
        return;
    const Rect bounds = _animator->Bounds();
    // The smaller ratio keeps the whole picture inside: bounds of 50 x 50 in an element of 200 x
    // 100 give min(4, 2) = 2. If they start at (0, 0), the offset (-50, -50) then centres them.
    const float scale = std::min(painter.size.x / bounds.width, painter.size.y / bounds.height);
    const Vector2 middle = {bounds.x + bounds.width / 2, bounds.y + bounds.height / 2};
    painter.list.Add(*sprite, painter.Middle() * Transform2D::Of(middle * -scale, 0, {scale, scale}), painter.order,
                     GetColor() * painter.tint);
}

} // namespace warren
