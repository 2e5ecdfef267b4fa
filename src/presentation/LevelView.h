#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/TextMap.h"
#include "engine/graphics/Renderer.h"

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace warren {

class EntityView;
class GameplayManager;
class LevelDrawable;
class LevelEntity;
class LevelEnvironment;
class Media;
class ObjectTemplates;
struct Daylight;

// Everything that is seen of a running level.
//
// It stands on an object of the same scene as the level, created after it, and sees each tick when it is over.
class LevelView final : public Component {
public:
    // The camera's part of the world. What is not in it is neither animated nor drawn.
    View view;

    // Of the picture that is drawn, so that letters are crisp.
    float pixelsPerTile = 96;

    // What the player wears, by the names of the items; empty for what everybody begins with. Counts from the next
    // time that the rabbit appears.
    struct Outfit {
        std::string rabbit;
        std::string ring;

        friend bool operator==(const Outfit&, const Outfit&) = default;
    };
    Outfit outfit;

    // Who has won the level before finds only silver in place of the gem that opens its exit. Counts from the next time
    // that the gem appears.
    bool isGemSilver = false;

    // One of the Daylights, or none for the first of them. Counts from the next level.
    const Daylight* daylight = nullptr;

    // Right after the creation, before the first level is built.
    void Watch(GameplayManager& manager, Media& media, const ObjectTemplates& displays);

    GameplayManager& Manager() const { return *_manager; }
    LevelEnvironment& Environment() const;
    Media& GetMedia() const { return *_media; }

    // From 0 to 1: how much of the time to the next tick has passed.
    float TickProgress() const;

    // Of the level's own time in this frame: less in slow time, none in a pause.
    float FrameSeconds() const;
    // The sum of these: what flows with the level goes by it.
    double Time() const { return _time; }

    // The entities of the level come and go by themselves. One that is in no level yet, because somebody still carries
    // it around, can be shown in its midst too, until it is hidden or joins the level. Without a name the display is
    // that of its kind.
    EntityView& Show(const LevelEntity& entity, std::string_view displayName = {});
    void Hide(const LevelEntity& entity);

    // Null for an entity that isn't shown.
    EntityView* FindView(const LevelEntity& entity) const;
    const std::vector<EntityView*>& Views() const { return _views; }

    // Whether something that reaches so far from there can be on the screen.
    bool IsSeen(Vector2 center, float reach) const;

    void OnStart() override;
    void FixedUpdate() override;
    void LateUpdate() override;
    void OnDestroy() override { _subscriptions.clear(); }

    void Draw(DrawList& list);

private:
    std::unique_ptr<SceneObject> MakeDisplay(std::string_view name) const;
    void TakeNewFigures();

    std::vector<Subscription> _subscriptions;
    GameplayManager* _manager = nullptr;
    Media* _media = nullptr;
    const ObjectTemplates* _displays = nullptr;
    std::vector<EntityView*> _views;
    std::unordered_map<const LevelEntity*, EntityView*> _viewByEntity;
    TextMap<std::vector<EntityView*>> _idle;
    std::vector<LevelDrawable*> _drawables;
    DrawList _carried;
    double _time = 0;
};

} // namespace warren
