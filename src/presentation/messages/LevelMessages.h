#pragma once

#include "core/MessageDisplay.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "presentation/ViewComponent.h"

#include <memory>
#include <optional>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace warren {

class LevelView;
struct Cue;

// The speech bubbles over the entities of a level: for each entity at most one that passes and one that stays. Stands
// beside the LevelView, and shows the messages of the simulation.
class LevelMessages final : public Component, public LevelDrawable {
public:
    // The text colour of what promises something: dark enough to read in a white bubble.
    static constexpr Color Gold{0.68f, 0.42f, 0.03f, 1};

    // Smaller letters are enlarged.
    float leastTextPixels = 0;

    // Replaces the one that is shown. Without a duration it stays until it is removed. Null for an entity that is in
    // no level.
    MessageDisplay* DisplayMessage(const LevelEntity& entity, std::string_view message, float duration,
                                   std::optional<Color> color = {}, bool localized = true);

    // Removes every other message of the entity.
    MessageDisplay* DisplayPermanentMessage(const LevelEntity& entity, std::string_view message, bool bounce,
                                            std::optional<Color> color = {}, bool localized = true);

    // Null when there is none.
    MessageDisplay* FindPermanentMessageDisplay(const LevelEntity& entity) const;

    void RemoveMessageDisplay(const LevelEntity& entity);
    void RemovePermanentMessageDisplay(const LevelEntity& entity);
    void RemoveAllMessageDisplays(const LevelEntity& entity) { _displays.erase(&entity); }

    void OnStart() override;
    void FixedUpdate() override;
    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    struct Displays {
        std::unique_ptr<MessageDisplay> permanentMessageDisplay;
        std::unique_ptr<MessageDisplay> activeMessageDisplay; // kept when it has faded out, for the next message
    };

    struct Shown {
        Vector2 center; // of the entity
        Rect gate;      // empty unless the entity is one
        MessageDisplay* display;
    };

    std::unique_ptr<MessageDisplay> MakeDisplay() const;
    void OnCue(const Cue& cue);
    void OnDestroyed(const LevelEntity& entity);
    template<class Visit> void ForEach(Visit visit);

    LevelView* _level = nullptr;
    std::unordered_map<const LevelEntity*, Displays> _displays;
    std::vector<Subscription> _subscriptions;
    std::vector<Shown> _shown; // in this frame
    std::vector<Rect> _places; // of gates and bubbles in this frame, over which no other bubble lies
};

} // namespace warren
