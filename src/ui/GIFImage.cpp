#include "ui/GIFImage.h"

#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"
#include "ui/Picture.h"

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
    if (const Sprite* sprite = _animator ? _animator->CurrentSprite() : nullptr)
        Picture::DrawFitted(*sprite, painter, GetColor());
}

} // namespace warren
