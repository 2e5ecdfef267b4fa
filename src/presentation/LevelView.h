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

// Draws a running level.
//
// Its object must be created after the level, in the same scene, so that it is updated after each tick.
class LevelView final : public Component {
public:
    // The part of the world that the camera shows. Entities outside it are neither animated nor drawn.
    View view;

    // Resolution of the image that is drawn. Text is rendered for this size, so that it is sharp.
    float pixelsPerTile = 96;

    // Names of the items that the player wears; empty for the default ones. Changes apply when the rabbit
    // appears the next time.
    struct Outfit {
        std::string rabbit;
        std::string ring;

        friend bool operator==(const Outfit&, const Outfit&) = default;
    };
    Outfit outfit;

    // Whether the gem that opens the exit is silver, because the player has won the level before. Changes apply when
    // the gem appears the next time.
    bool isGemSilver = false;

    // The light of the level; null for the first of the Daylights. Changes apply to the next level.
    const Daylight* daylight = nullptr;

    // Call this right after the creation, before the first level is built.
    void Watch(GameplayManager& manager, Media& media, const ObjectTemplates& displays);

    GameplayManager& Manager() const { return *_manager; }
    LevelEnvironment& Environment() const;
    Media& GetMedia() const { return *_media; }

    // How much of the time to the next tick has passed, from 0 to 1.
    float TickProgress() const;

    // How much of the level's time passes in this frame, in seconds: less in slow motion, 0 in a pause.
    float FrameSeconds() const;
    // The sum of FrameSeconds(), in seconds, for continuous animations such as foam.
    double Time() const { return _time; }

    // Entities in the level are shown automatically. Call this only for an entity that isn't in the level yet,
    // because the player drags it in the builder. It is shown until it is hidden or joins the level. By default, its
    // kind decides the display.
    EntityView& Show(const LevelEntity& entity, std::string_view displayName = {});
    void Hide(const LevelEntity& entity);

    // Null if the entity isn't shown.
    EntityView* FindView(const LevelEntity& entity) const;
    const std::vector<EntityView*>& Views() const { return _views; }

    // Whether something within `reach` tiles of `center` may be visible on the screen.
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
