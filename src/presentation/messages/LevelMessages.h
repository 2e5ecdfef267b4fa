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

// The speech bubbles above entities. Each entity has at most one temporary and one permanent message. Belongs to the
// same object as the LevelView.
class LevelMessages final : public Component, public LevelDrawable {
public:
    // The text colour for good news. It is dark enough to be read on a white bubble.
    static constexpr Color Gold{0.68f, 0.42f, 0.03f, 1};

    // Smaller text is enlarged to this size, in pixels.
    float leastTextPixels = 0;

    // Replaces the temporary message of the entity. If `duration` is 0, the message stays until it is removed. Returns
    // null if the entity isn't shown.
    MessageDisplay* DisplayMessage(const LevelEntity& entity, std::string_view message, float duration,
                                   std::optional<Color> color = {}, bool localized = true);

    // Replaces all messages of the entity.
    MessageDisplay* DisplayPermanentMessage(const LevelEntity& entity, std::string_view message, bool bounce,
                                            std::optional<Color> color = {}, bool localized = true);

    // Null if there is none.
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
        std::unique_ptr<MessageDisplay> activeMessageDisplay; // kept after it has faded out, for the next message
    };

    struct Shown {
        Vector2 center; // centre of the entity
        Rect gate;      // the area of the entity if it is a gate; otherwise empty
        MessageDisplay* display;
    };

    std::unique_ptr<MessageDisplay> MakeDisplay() const;
    void OnCue(const Cue& cue);
    void OnDestroyed(const LevelEntity& entity);
    template<class Visit> void ForEach(Visit visit);

    LevelView* _level = nullptr;
    std::unordered_map<const LevelEntity*, Displays> _displays;
    std::vector<Subscription> _subscriptions;
    std::vector<Shown> _shown; // the messages that are visible in this frame
    std::vector<Rect> _places; // areas in this frame that other bubbles mustn't cover: gates and bubbles
};

} // namespace warren
