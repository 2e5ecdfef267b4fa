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

// Draws an item in the interface, as large as its element allows: a rabbit with its skin and ring, a ring, or anything
// else that a player can own. Plays an idle animation by itself.
class ItemSkeletonGraphic final : public Graphic {
public:
    // Returns the graphic of the element at `path`, and adds it at the first call.
    static ItemSkeletonGraphic& In(const Component& screen, std::string_view path);

    // `direction` is "front", "side" or "back", and only matters for rabbits. An empty item shows the default rabbit.
    void Configure(const ItemInfo& item, std::string_view direction = "side");

    // Previews the ring on the rabbit, which steps out of a portal again and again, with the effect of the ring.
    void DisplayRingPreview(const ItemInfo& rabbit, const ItemInfo& ring);

    // Repeats the animation until the next Configure().
    void Play(std::string_view animation);
    // Play the animation once. Null if the rig lacks it.
    std::shared_ptr<TrackEntry> PlayOnce(std::string_view animation, std::function<void()> onComplete = {});
    std::shared_ptr<TrackEntry> PlayIdle(Direction direction, std::function<void()> onComplete = {});

    void DisplayRingBurstParticle(const ItemInfo& ring);

    const ItemInfo& GetItemInfo() const { return _item; }

    void Update() override;
    void Draw(const Painter& painter) override;

private:
    // One of the ring's particle effects.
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
    uint32_t _request = 0; // number of the latest request; art for earlier ones is ignored
};

} // namespace warren
