#pragma once

#include "backend/records/Item.h"
#include "core/Direction.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/rig/Rig.h"
#include "engine/rig/RigPlay.h"
#include "presentation/wear/IRemoteArt.h"
#include "ui/Graphic.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

class Media;

// An item in the interface, as large as its element allows: a rabbit in its skin, with the ring that it wears, a ring,
// or whatever else can be had. It idles by itself.
class ItemSkeletonGraphic final : public Graphic {
public:
    // The one that the screen's template has a place for.
    static ItemSkeletonGraphic& In(const Component& screen, std::string_view path);

    // Rabbits are seen from the "front", the "side" or the "back". An item that says nothing is the default rabbit.
    void Configure(const ItemInfo& item, std::string_view direction = "side");

    // How the rabbit would look with the ring: it steps out of a portal, over and over, and the ring bursts.
    void DisplayRingPreview(const ItemInfo& rabbit, const ItemInfo& ring);

    // Over and over, until it is configured anew.
    void Play(std::string_view animation);
    // Once. Null when the figure lacks the animation.
    std::shared_ptr<TrackEntry> PlayOnce(std::string_view animation, std::function<void()> onComplete = {});
    std::shared_ptr<TrackEntry> PlayIdle(Direction direction, std::function<void()> onComplete = {});

    void DisplayRingBurstParticle(const ItemInfo& ring);

    const ItemInfo& GetItemInfo() const { return _item; }

    void Update() override;
    void Draw(const Painter& painter) override;

private:
    // The sparkle of a ring.
    struct Effect {
        RingEffect description;
        ParticleSystem particles;
        bool isShown = false;
    };

    Media& GameMedia() const;
    void ShowFigure(std::string_view direction);
    void WearSkin();
    void TintGlow();
    void PlayIdleAnimation();
    void Blink();
    void DisplayRingIdleParticle(const ItemInfo& ring);
    void PlayRingPreviewAnimations();
    void IdleInPreview(int rounds);
    void LoadEffect(const ItemInfo& ring, std::string_view moment, Effect& effect);
    void UpdateParticleBoneFollower(Effect& effect) const;
    void DrawEffects(const Painter& painter, const Transform2D& place, bool areInFront);

    ItemInfo _item;
    std::string _direction;
    std::optional<Rig> _rig;
    std::unique_ptr<RigPlay> _play;
    float _untilBlink = 0;
    Effect _idle;
    Effect _burst;
    uint32_t _request = 0; // art that comes for an earlier item is too late
};

} // namespace warren
