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

// A ring, or another item that a character wears besides its skin. It sparkles as long as its wearer lives, and
// bursts when the wearer comes out of a portal or is destroyed. Its art may arrive later, and is ignored if the
// item has been taken off.
class EquipperComponent final : public ViewComponent {
public:
    // Replaces the current item. If `skinName` is empty, only takes the current item off.
    void EquipItem(std::string_view itemClass, std::string_view skinName);
    bool IsItemEquipped() const { return _isEquipped; }

    // Fades the sparkle from its current alpha to `alpha`.
    void EaseAlpha(float alpha, float seconds, EaseFunction easeFunction);

    // Returns false if the item has no burst.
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
    DrawOrder _idleOrder; // the drawing order when the sparkle began; kept if `useStaticSortingOrder` is set
    FloatEaser _alpha;
    bool _isIdling = false;
    bool _wasDestroyed = false;
};

} // namespace warren
