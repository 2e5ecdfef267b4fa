#pragma once

#include "engine/rig/Rig.h"
#include "presentation/ViewComponent.h"

#include <array>
#include <optional>
#include <string_view>

namespace warren {

class FigureComponent;

// The gems on the arch of a portal, which tell how far the player has come behind it. None until it is given some.
class PortalGemsComponent final : public ViewComponent {
public:
    static constexpr size_t MaxCount = 3;

    // From west to east; a single one is the keystone.
    void SetCount(size_t count);

    // One of the rig "portal_gem". Those that end are followed by how the gem shines from then on.
    void Play(size_t gem, std::string_view animation);

    // In the world.
    Vector2 PlaceOf(size_t gem) const;

    void OnCreate() override;
    void OnShow() override { SetCount(0); }
    void Animate(float seconds) override;
    void Draw(DrawList& list) override;

private:
    struct Gem {
        Rig rig;
        const RigAnimation* animation = nullptr;
        double time = 0;
    };

    Transform2D BoneOf(size_t gem) const;

    FigureComponent* _figure = nullptr;
    std::array<std::optional<Gem>, MaxCount> _gems;
    size_t _count = 0;
};

} // namespace warren
