#pragma once

#include "core/MessageDisplay.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/graphics/Renderer.h"
#include "presentation/ViewComponent.h"

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace warren {

class LevelView;
struct Cue;

// The speech bubbles over the entities of a level: for each at most one that passes and one that stays. Stands beside
// the LevelView, and shows what the simulation tells by itself.
class LevelMessages final : public Component, public LevelDrawable {
public:
    // Of messages that promise something, and of those about charm: dark enough to read in a white bubble.
    static constexpr Color Gold{0.68f, 0.42f, 0.03f, 1};
    static constexpr Color Charm{0.80f, 0.22f, 0.50f, 1};

    // How much higher than other signs that of a rabbit stands, so that one sees its ears and hat.
    static constexpr float NameOverEars = 0.3f;

    // By the buttons of the screen, in shares of the picture's height.
    MessageDisplay::Corners coveredCorners;

    // Where one reads what an item is for once its carrier has hopped on, from the lower left corner of the level's
    // picture, in shares of that one's height.
    Rect captionPlace;

    // Smaller letters can't be read.
    float leastTextPixels = 0;

    // Replaces the one that is shown. Without a duration it stays until it is removed. Null for an entity that is in
    // no level.
    MessageDisplay* DisplayMessage(const LevelEntity& entity, std::string_view message, float duration,
                                   std::optional<Color> color = {}, bool localized = true);

    // Says what is new to the player, for as long as it takes to read.
    void Explain(const LevelEntity& entity, std::string_view term, std::optional<Color> color = {});
    bool IsAnythingExplained() const; // in the level, where two would be too many
    // How much that would hide, and how far from the entity it would stand. None where something would be hidden that
    // the player needs.
    std::optional<float> CostOfExplaining(const LevelEntity& entity, std::string_view term);

    // Removes every other message of the entity.
    MessageDisplay* DisplayPermanentMessage(const LevelEntity& entity, std::string_view message, bool bounce,
                                            std::optional<Color> color = {}, bool localized = true);

    // Null when there is none.
    MessageDisplay* FindPermanentMessageDisplay(const LevelEntity& entity) const;

    void RemoveMessageDisplay(const LevelEntity& entity);
    void RemovePermanentMessageDisplay(const LevelEntity& entity);
    void RemoveAllMessageDisplays(const LevelEntity& entity);

    void OnStart() override;
    void FixedUpdate() override;
    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }
    void Draw(DrawList& list) override;

private:
    struct Pickup {
        std::string term;
        float secondsToWait;
    };
    struct Place {
        float longestLine = 0;
        Vector2 side; // of who speaks
        float away = 0;

        friend bool operator==(const Place&, const Place&) = default;
    };
    struct Displays {
        std::unique_ptr<MessageDisplay> active; // kept when it has faded out, for the next message
        Place place;
        bool hasRoom = true;          // there, and hides nothing that is needed
        std::optional<Pickup> pickup; // is told as soon as the item is out of the way
        bool isPickup = false;        // until its carrier hops on
        bool isExplanation = false;   // which no mere sign interrupts
        std::unique_ptr<MessageDisplay> permanent;
        float wantedAlpha = 1; // of what stays

        void ForgetWhatPasses() {
            pickup.reset();
            isPickup = isExplanation = false;
        }
    };

    // What a bubble had better not hide.
    struct Seen {
        Vector2 place;
        float cost;
        float height; // over its middle
    };

    // Nothing gets in anybody's way until one of them changes.
    struct Moment {
        int tick = -1;
        View view;

        friend bool operator==(const Moment&, const Moment&) = default;
    };

    struct Candidate {
        Place place;
        Rect box;
    };

    struct Shown {
        Vector2 center; // of whom it is about
        MessageDisplay* display;
        Rect gate; // that it names
    };

    std::unique_ptr<MessageDisplay> MakeDisplay() const;
    void FindNear(Rect box);
    void LookForSpeaker(const LevelEntity& speaker);
    void LookForWanted(const LevelEntity& speaker);
    void LookForNeeded(const LevelEntity& speaker);
    void LookForOthers(const LevelEntity& speaker);
    float CostOf(Vector2 speaker, Rect bubble, float tooMuch) const;
    float FindPlace(const LevelEntity& speaker, Displays& displays); // gives its cost
    bool IsExplaining(const LevelEntity& entity) const;
    void OnDestroyed(const LevelEntity& entity);
    void FallSilent();
    void WatchForWin();
    void OnCue(const Cue& cue);
    void TellPickups();
    void ForgetWhatIsUsed();
    void MakeWayFor(const LevelEntity& walker);
    void ClearTheWay();
    bool HidesGateOfAnother(const MessageDisplay& sign) const;
    float WantedAlphaOf(const LevelEntity& entity, const MessageDisplay& sign) const;
    void FadeSigns();
    void FitIntoPicture(MessageDisplay& display) const;
    template<class Visit> void ForEach(Visit visit);

    LevelView* _level = nullptr;
    std::unordered_map<const LevelEntity*, Displays> _displays;
    std::vector<Subscription> _subscriptions;
    bool _hasWon = false;
    Moment _cleared;                       // in which no bubble is in the way
    std::vector<const LevelEntity*> _near; // to what the last that spoke may hide
    std::vector<Seen> _seen;               // from the last that spoke
    std::vector<Candidate> _candidates;    // for what the last said
    std::vector<Shown> _shown;             // in this frame
    std::vector<Rect> _places;             // of gates, which no other sign hides, and those that signs take
};

} // namespace warren
