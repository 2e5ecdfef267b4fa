#pragma once

#include "ui/Graphic.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class InventoryHeaderBadge;
struct Sprite;

// Coins or gems that fly over the interface into a badge. Destroys itself once the last one has arrived.
class CurrencyFlight final : public Graphic {
public:
    void Begin(std::string_view itemClass, int32_t amount, Vector2 from, InventoryHeaderBadge& badge,
               std::function<void()> completion);

    void Update() override;
    void OnDestroy() override { End(); }
    void Draw(const Painter& painter) override;

private:
    struct Piece {
        int32_t worth = 0;
        float delay = 0;
        Vector2 bend; // how far the path bends away from a straight line
        bool hasArrived = false;
    };

    void Arrive(Piece& piece);
    void End();
    float ProgressOf(const Piece& piece) const;

    const Sprite* _picture = nullptr;
    std::string _sound;
    Vector2 _from;
    Ref<InventoryHeaderBadge> _badge;
    int32_t _amount = 0;
    std::function<void()> _completion;
    std::vector<Piece> _pieces;
    float _time = 0;
};

} // namespace warren
