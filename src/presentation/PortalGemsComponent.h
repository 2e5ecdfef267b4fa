#pragma once

#include "engine/rig/Rig.h"
#include "presentation/ViewComponent.h"

#include <array>
#include <optional>
#include <string_view>

namespace warren {

class FigureComponent;

// The gems on the arch of a portal, which show the player's progress in the area behind it. Has none
// until SetCount() is called.
class PortalGemsComponent final : public ViewComponent {
public:
    static constexpr size_t MaxCount = 3;

    // The gems are counted from west to east. A single one is in the middle.
    void SetCount(size_t count);

    // Plays an animation of the rig "portal_gem". After "get" and "get_gold", the gem keeps shining.
    void Play(size_t gem, std::string_view animation);

    // The position of a gem in the world.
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
