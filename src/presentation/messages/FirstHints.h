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

// Explains what a picture can't tell as the rabbit comes near. Stands beside the LevelMessages.
class FirstHints final : public Component {
public:
    // Whether the player needs to hear no more of it. Without an answer all is new to him.
    std::function<bool(std::string_view term)> isKnown;
    Event<std::string_view> onRead;

    // What is there says what it has to say, also to those who know it.
    void Ask(Vector2 place);

    void LateUpdate() override;

private:
    static constexpr size_t Count = 23;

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
