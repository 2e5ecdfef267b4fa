#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

namespace warren {

class App;
struct BuilderContext;
struct Level;

namespace SceneName {

inline constexpr std::string_view Builder = "ZBPBuilderScene";
inline constexpr std::string_view Validation = "ValidationScene";

} // namespace SceneName

// One of the two scenes in which a level is made.
class IBuilderVisitScene {
public:
    virtual ~IBuilderVisitScene() = default;
    // Once, when the scene opens. The visit has its level and its definition.
    virtual void LoadLevel(std::shared_ptr<BuilderContext> visit) = 0;
    // The player sees the scene now.
    virtual void OnVisible() {}
    // Null until then.
    virtual BuilderContext* Visit() const = 0;
    // To be told of it when the visit's level is saved, or has got another name elsewhere.
    virtual void OnLevelUpdated() = 0;

    // What is in the player's hand goes back.
    virtual void EndEditing() {}
    // False while something is missing.
    virtual bool CanBeSaved() { return true; }
    // Before the level is saved. False if it can't be; then the player sees what is missing.
    virtual bool FinalizeLevelDefinition() { return true; }
};

// The ways into these scenes. A visit goes from one to the other, with its history and its view; whoever comes from
// elsewhere begins a new one with a level. One that can't be read leads nowhere, and the player is told.
namespace ZBPSceneTransitioner {

// The file of a level that is kept on this device.
std::shared_ptr<BuilderContext> BeginVisit(const Level& level, std::filesystem::path file = {});

// Nowhere without a visit.
void TransitionToBuilderScene(App& app, std::shared_ptr<BuilderContext> visit);
void TransitionToValidationScene(App& app, std::shared_ptr<BuilderContext> visit);

} // namespace ZBPSceneTransitioner

} // namespace warren
