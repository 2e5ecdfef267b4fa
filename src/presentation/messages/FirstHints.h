#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Vector.h"

#include <array>
#include <functional>
#include <optional>
#include <string_view>

namespace warren {

class LevelEntity;

// What a picture can't tell is said as the rabbit comes near, before it matters: that a crate with something inside has
// to break, that a skeleton pushes whatever it meets, that a biscuit breaks under whoever stays on it, what a red cross
// means, how a web lets go, what sets off bombs and TNT and what only they break, what the eyes around a guard mean and
// what a snowman does, what a touch costs, how fire goes on, what a plate needs and a quest asks for, and that whoever
// is charmed can be sent off and whoever is frozen pushed. Once a round is enough, and one after the other; whoever
// wants to hear it again asks. Stands beside the LevelMessages.
class FirstHints final : public Component {
public:
    // Whether the player needs to hear no more of it. Without an answer all is new to him.
    std::function<bool(std::string_view term)> isKnown;
    Event<std::string_view> onRead;

    // What is there says what it has to say, also to those who know it.
    void Ask(Vector2 place);

    void LateUpdate() override;

private:
    static constexpr size_t Count = 24;

    struct Said {
        size_t index;
        std::string_view term;
        float timeToRead; // that is left
    };

    void LookAround(float seconds);
    void FollowReader(float seconds);
    bool MaySpeakTo(const LevelEntity& rabbit) const;
    void Give(size_t index);
    void Say(size_t index, const LevelEntity& speaker, std::string_view term);
    bool HasRead(std::string_view term) const { return isKnown && isKnown(term); }
    const LevelEntity* SpeakerOf(size_t index) const;

    std::array<float, Count> _waited{}; // seconds
    std::array<bool, Count> _isGiven{};
    std::optional<Said> _said;
    float _sinceLook = 0; // seconds
};

} // namespace warren
