#pragma once

#include "engine/Component.h"
#include "engine/Routine.h"
#include "engine/Task.h"

#include <functional>
#include <memory>
#include <string>

namespace warren {

class App;

class BuilderManager;
struct BuilderContext;

// The level as somebody has saved it since this visit has it: its builder on another device, or another who looks after
// the game's own levels. Empty when nobody has.
Task<std::string> FindSavedElsewhere(App& app, std::shared_ptr<BuilderContext> visit);

// Before the level is sent. False when that would replace such work: then the builder is told, and has his way when he
// tries again.
Task<bool> MayReplaceStored(App& app, std::shared_ptr<BuilderContext> visit);

// Takes what the player has built to where it is kept, and lets him go nowhere before he has said what becomes of the
// rest. Both scenes of a visit have one.
class LevelSaving final : public Component {
public:
    void Watch(std::shared_ptr<BuilderContext> visit);

    // Nothing while something is missing in the level. The player is told how it went; whatever goes wrong, all is
    // still here.
    void Save(std::function<void()> onSaved = {});

    // What an earlier visit that ended badly has left of the level. Brought back, it is one step.
    void OfferUnsavedEdits(BuilderManager& manager, const std::function<void()>& onThemeChanged,
                           const std::function<void()>& onAnswered);

    void OnDestroy() override;

private:
    bool AsksBeforeLeaving(const std::string& toSceneName, const std::function<void()>& leave);
    void Ask(const std::function<void()>& leave);
    Routine Send(std::function<void()> onSaved);

    std::shared_ptr<BuilderContext> _visit;
    bool _isSaving = false;
};

} // namespace warren
