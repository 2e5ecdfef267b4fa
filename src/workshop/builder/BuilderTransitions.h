#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

namespace warren {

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
    virtual const Level* VisitedLevel() const = 0;

    virtual bool HasUnsavedChanges() const = 0;
    // The player is told how it went.
    virtual void Save(std::function<void()> onSaved) = 0;
    // The level is gone: nobody shall be asked to save it.
    virtual void Forget() = 0;
    // Elsewhere than here.
    virtual void OnRenamed(const std::string& name) = 0;
};

// The ways into these scenes. A visit goes from one to the other, with its history and its view; whoever comes from
// elsewhere begins a new one with a level. One that can't be read leads nowhere, and the player is told.
namespace ZBPSceneTransitioner {

void TransitionToBuilderScene(std::shared_ptr<BuilderContext> visit);
void TransitionToBuilderScene(const Level& level);
void TransitionToBuilderScene(const Level& level, std::filesystem::path file); // of this device
void TransitionToValidationScene(std::shared_ptr<BuilderContext> visit);
void TransitionToValidationScene(const Level& level);

} // namespace ZBPSceneTransitioner

} // namespace warren
