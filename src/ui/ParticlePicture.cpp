/*
 * Runs a particle system as part of the interface: Play() looks up the effect by name, Update()
 * advances it and Draw() adds it to the painter's list. The name is stored, so Play() without an
 * argument repeats the last choice.
 */
#include "ui/ParticlePicture.h"

#include "core/SharedRandom.h"
#include "engine/Record.h"
#include "engine/Scene.h"
#include "ui/Canvas.h"

namespace warren {

const Record<ParticlePicture>& ParticlePicture::Settings() {
    static const Record<ParticlePicture> Fields = {Graphic::Settings(),
                                                   {"effect", &ParticlePicture::_effect},
                                                   {"unitsPerTile", &ParticlePicture::_unitsPerTile},
                                                   {"isPlaying", &ParticlePicture::_isPlaying}};
    return Fields;
}

void ParticlePicture::OnCreate() {
    GetComponent<Element>()->isTouchable = false;
    if (_isPlaying)
        Play();
}

void ParticlePicture::Play() {
    const auto& find = MediaOf(*this).findParticles;
    // The lookup function may be unset or find nothing. In both cases a running effect simply
    // continues.
    if (const ParticleTemplate* effect = find ? find(_effect) : nullptr)
        _particles.Play(*effect, SharedRandom::Generator());
}

void ParticlePicture::Play(std::string_view effect) {
    _effect = effect;
    Play();
}

void ParticlePicture::Update() {
    if (_particles.IsAlive())
        _particles.Advance(GetScene().clock.unscaledDelta);
}

void ParticlePicture::Draw(const Painter& painter) {
    _particles.SetColor(GetColor() * painter.tint);
    // Converts tiles to canvas units: at 64 units per tile, a particle 1.5 tiles from the origin
    // appears 96 units from the middle.
    _particles.Draw(painter.list, painter.order,
                    painter.Middle() * Transform2D::Of({}, 0, Vector2{_unitsPerTile, _unitsPerTile}));
}

} // namespace warren
