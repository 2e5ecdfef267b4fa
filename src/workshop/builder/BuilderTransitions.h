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

// One of the two scenes of a visit: the builder, or the validation scene, where the author tries the level out.
class IBuilderVisitScene {
public:
    virtual ~IBuilderVisitScene() = default;
    // Called once, when the scene opens.
    virtual void LoadLevel(std::shared_ptr<BuilderContext> visit) = 0;
    // Called when the scene has become visible.
    virtual void OnVisible() {}
    // Null before LoadLevel().
    virtual BuilderContext* Visit() const = 0;
    // Call after the level was saved, or renamed outside the scene.
    virtual void OnLevelUpdated() = 0;

    // Puts back the held object.
    virtual void EndEditing() {}
    // Whether the level is complete.
    virtual bool CanBeSaved() { return true; }
    // Prepares the level for saving. If something is missing, shows it to the player and returns false.
    virtual bool FinalizeLevelDefinition() { return true; }
};

// Opens the builder and the validation scene. Both share the visit, with its undo history and view.
namespace ZBPSceneTransitioner {

// Starts a visit. `file` is where a local level is saved. If the level can't be read, tells the player and
// returns null.
std::shared_ptr<BuilderContext> BeginVisit(const Level& level, std::filesystem::path file = {});

// The two functions below open a scene. They do nothing if `visit` is null.
void TransitionToBuilderScene(App& app, std::shared_ptr<BuilderContext> visit);
void TransitionToValidationScene(App& app, std::shared_ptr<BuilderContext> visit);

} // namespace ZBPSceneTransitioner

} // namespace warren
