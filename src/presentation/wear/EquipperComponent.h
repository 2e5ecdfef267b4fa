#pragma once

#include "core/Easer.h"
#include "engine/graphics/ParticleSystem.h"
#include "presentation/ViewComponent.h"
#include "presentation/wear/IRemoteArt.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

class FigureComponent;

// What a character wears besides its skin, in practice a ring: it sparkles for as long as the wearer lives, and bursts
// when that comes through a portal or to pieces. Its art may arrive later; if it has been taken off meanwhile, it is
// too late.
class EquipperComponent final : public ViewComponent {
public:
    // Instead of what was worn; nothing without a skin name.
    void EquipItem(std::string_view itemClass, std::string_view skinName);
    bool IsItemEquipped() const { return _isEquipped; }

    // Fades the sparkle, from what it is now.
    void EaseAlpha(float alpha, float seconds, EaseFunction easeFunction);

    // False when there is nothing to burst.
    bool PlayBurst();

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override { EquipItem({}, {}); }
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    void LoadTemplate(const std::string& name, std::optional<RingEffect>& effect);
    void UpdateIdleParticles();
    DrawOrder OrderOf(const RingEffect& effect) const;

    FigureComponent* _figure = nullptr;
    bool _isEquipped = false;
    uint32_t _request = 0;
    std::optional<RingEffect> _idle;
    std::optional<RingEffect> _burst;
    ParticleSystem _idleParticles;
    FloatEaser _alpha;
    bool _isIdling = false;
    bool _wasDestroyed = false;
};

} // namespace warren
