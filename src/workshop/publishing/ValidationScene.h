#pragma once

#include "app/gameplay/ZBPGameplayScene.h"
#include "workshop/builder/BuilderTransitions.h"

#include <functional>
#include <memory>
#include <string>

namespace warren {

class EditLevelNamePanel;
class NotificationPanel;
struct Tag;

// Where the author of a level tries it out. A win with all its gold proves that it can be beaten: then it may be given
// to others.
class ValidationScene final : public ZBPGameplayScene, public IBuilderVisitScene {
public:
    using ZBPGameplayScene::LoadLevel;
    void LoadLevel(std::shared_ptr<BuilderContext> visit) override;
    void OnVisible() override { Play().Reveal(); }
    const Level* VisitedLevel() const override;
    bool HasUnsavedChanges() const override;
    void Save(std::function<void()> onSaved) override;
    void Forget() override;
    void OnRenamed(const std::string& name) override;

    void OnCreate() override;
    void OnDestroy() override;

private:
    std::string_view HudTemplate() const override { return "validation_hud"; }
    std::string NameByAuthor() const override;
    void OnEnvironmentSetUpComplete() override;
    void OnRoundWon() override;
    void ToggleHint();
    void Stay() override;

    LevelValidation Validation() const;
    void UpdateMessagePanel();
    void DisplayTagLevelModal();
    Routine PublishLevel();
    void DisplayLevelPublishedModal();
    Routine SaveLevelRemotely(std::function<void()> onSaved);
    // True when he has been asked.
    bool AskBeforeLeaving(const std::string& toSceneName, const std::function<void()>& leave);

    std::shared_ptr<BuilderContext> _visit;
    NotificationPanel* _messagePanel = nullptr;
    EditLevelNamePanel* _namePanel = nullptr;
};

} // namespace warren
