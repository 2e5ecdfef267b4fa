#pragma once

#include "engine/Event.h"
#include "engine/Scene.h"
#include "engine/Task.h"
#include "engine/TextMap.h"
#include "shell/loading/TransitionScreen.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace warren {

class Interface;

// Replaces one scene by another behind the loading screen. Only one transition at a time.
//
//     transitioner.AddScene<ShopScene>("ShopScene");
//     transitioner.TransitionToScene("ShopScene", [item](Scene& scene) { scene.Find<ShopScene>()->Offer(item); });
class SceneTransitioner final : public Component {
public:
    using SceneCallback = std::function<void(Scene&)>;
    using SceneTransitionerLoadEvent = Event<const std::string& /*from*/, const std::string& /*to*/>;

    RealSeconds timeoutInSeconds = 30; // time for the new scene to become ready
    int sceneLoadCount = 0;            // transitions since the start of the program

    Event<const std::string&> onSceneWillTransition; // raised while the old scene still exists
    SceneTransitionerLoadEvent onSceneDidLoad;
    SceneTransitionerLoadEvent onSceneDidTransition; // raised after `onLoad` has configured the new scene

    // Called if the new scene isn't ready in time. Must end the transition by calling Reset(), and may then begin
    // another.
    std::function<void(const std::string& sceneName)> onTransitionDidTimeout;
    std::string transitionTimeoutFallbackSceneName; // opened after a time-out; has no time limit itself

    // Set while a scene is open in which work could be lost. Returns true if the player must be asked first; `leave`
    // then continues to where the player wanted to go. `toSceneName` is empty if that isn't known yet, or if the player
    // quits.
    std::function<bool(const std::string& toSceneName, std::function<void()> leave)> keepInScene;

    // Asks the player whether to leave the scene. Call this before fetching data for the next scene, or doing something
    // that can't be undone. Returns null if the player stays. While the caller keeps the result, the player isn't asked
    // again.
    //
    //     const auto leave = co_await transitioner.AskToLeave();
    //     if (!leave)
    //         co_return;
    using Leave = std::shared_ptr<const void>;
    Task<Leave> AskToLeave();

    // Call this once, before anything else.
    void Use(Interface& interface) { _interface = &interface; }

    void AddScene(std::string name, SceneCallback build) { _scenes[std::move(name)] = std::move(build); }
    // Adds a scene that consists of a single component.
    template<class T> void AddScene(std::string_view name) {
        AddScene(std::string(name), [name = std::string(name)](Scene& scene) { scene.Create(name).AddComponent<T>(); });
    }

    // Returns false if another transition is in progress; the callbacks are never called then. `onLoad` can configure
    // the new scene; `onReady` runs when the player sees it.
    bool TransitionToScene(const std::string& sceneName, SceneCallback onLoad = {}, SceneCallback onReady = {});

    // Replaces the scene immediately, even during a transition. Used at the start of the program and after a logout.
    // The new scene begins behind an opaque loading screen, which ends with the next transition.
    void ReplaceScene(const std::string& sceneName);

    // Ends a transition, and returns the current scene to the player.
    void Reset();
    // Like Reset(), but does nothing if no transition is in progress.
    void CancelTransition();

    bool IsTransitioning() const { return !_transitioningToSceneName.empty(); }
    const std::string& SceneName() const { return _sceneName; }

    // The current loading screen, or a new invisible one that the next transition will use.
    TransitionScreen& GetTransitionScreen();
    // Sets the colour of all loading screens from now on, so that they match the level's curtain.
    void SetCoverColor(Color color);
    bool IsTransitionScreenLoaded() const { return static_cast<bool>(_screen); }
    void DestroyTransitionScreen();

private:
    Leave GiveLeave();
    Routine Transit(SceneCallback onLoad, SceneCallback onReady);
    Routine WaitForSceneReadyRoutine();
    void Build(const std::string& sceneName);

    Interface* _interface = nullptr;
    std::weak_ptr<const void> _leave; // exists while a caller of AskToLeave() may leave the scene
    TextMap<SceneCallback> _scenes;
    Ref<TransitionScreen> _screen;
    std::optional<Color> _coverColor; // empty before the first level
    RoutineHandle _transit;
    std::string _transitioningToSceneName;
    std::string _sceneName;
};

} // namespace warren
