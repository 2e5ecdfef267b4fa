/*
 * Runs a level as normal gameplay while tied to a builder visit, by overriding the hooks of the
 * gameplay scene. The visit comes in through LoadLevel, is held in shared ownership and is handed
 * out through Visit(). The panel pointers start as null and are not deleted by this class.
 */
#pragma once

#include "app/gameplay/ZBPGameplayScene.h"
#include "workshop/builder/BuilderTransitions.h"

#include <memory>
#include <string>

namespace warren {

class EditLevelNamePanel;
class LevelSaving;
class NotificationPanel;
struct Tag;

// The scene in which the author tries out a level. After a win with all its gold, the level can be published.
class ValidationScene final : public ZBPGameplayScene, public IBuilderVisitScene {
public:
    using ZBPGameplayScene::LoadLevel;
    // The using declaration above keeps the other LoadLevel overloads callable, which this
    // override would otherwise hide.
    void LoadLevel(std::shared_ptr<BuilderContext> visit) override;
    void OnVisible() override;
    // The caller borrows this pointer. It is null as long as no visit is set.
    BuilderContext* Visit() const override { return _visit.get(); }
    void OnLevelUpdated() override;

    void OnCreate() override;
    void LateUpdate() override;

private:
    std::string_view HudTemplate() const override { return "validation_hud"; }
    std::string NameByAuthor() const override;
    std::string LobbyRealmId() const override;
    void OnEnvironmentSetUpComplete() override;
    void OnRoundStart() override;
    void OnRoundWon() override;
    void ToggleHint();
    void Stay() override;

    LevelValidation Validation() const;
    void ArrangeMessages();
    void UpdateMessagePanel();
    int GoldInLevel() const;
    void OfferToPublish();
    void DisplayTagLevelModal();
    Routine PublishLevel();
    void DisplayLevelPublishedModal();

    std::shared_ptr<BuilderContext> _visit;
    NotificationPanel* _messagePanel = nullptr;
    EditLevelNamePanel* _namePanel = nullptr;
    LevelSaving* _saving = nullptr;
    Subscription _screenChanged;
};

} // namespace warren
