#pragma once

#include "engine/Component.h"

#include <array>

namespace warren {

class LevelEntity;

// What a picture can't tell is said when it first matters: that a crate with something inside has to break, that a
// skeleton pushes whatever it meets, what the eyes around a guard mean, and that whoever is charmed can be sent off.
// Once is enough, however often the player tries the level. Stands beside the LevelMessages.
class FirstHints final : public Component {
public:
    void LateUpdate() override;

private:
    static constexpr size_t Count = 4;

    void Give(size_t index, const LevelEntity& other);

    std::array<float, Count> _waited{}; // seconds
    std::array<bool, Count> _isGiven{};
};

} // namespace warren
