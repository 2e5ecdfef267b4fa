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

// The way from one scene to another: one at a time, behind the loading screen.
//
//     transitioner.AddScene<ShopScene>("ShopScene");
//     transitioner.TransitionToScene("ShopScene", [item](Scene& scene) { scene.Find<ShopScene>()->Offer(item); });
class SceneTransitioner final : public Component {
public:
    using SceneCallback = std::function<void(Scene&)>;
    using SceneTransitionerLoadEvent = Event<const std::string& /*from*/, const std::string& /*to*/>;

    RealSeconds timeoutInSeconds = 30; // for the new scene to become ready
    int sceneLoadCount = 0;            // accepted transitions since the start of the program

    Event<const std::string&> onSceneWillTransition; // while the old scene is still there
    SceneTransitionerLoadEvent onSceneDidLoad;
    SceneTransitionerLoadEvent onSceneDidTransition; // once the new scene has what it was opened with

    // Must end the transition with Reset; it may begin another.
    std::function<void(const std::string& sceneName)> onTransitionDidTimeout;
    std::string transitionTimeoutFallbackSceneName; // waited for as long as it takes

    // For a scene in which something could be lost, as long as it is there. True keeps the player for now: he is asked,
    // and `leave` takes him where he wanted to go. Without a name that isn't known yet, or is out of the game.
    std::function<bool(const std::string& toSceneName, std::function<void()> leave)> keepInScene;

    // Asks at once, before anything is fetched for where he goes, or done that can't be taken back. Null when he stays;
    // as long as somebody holds it, he isn't asked again.
    //
    //     const auto leave = co_await transitioner.AskToLeave();
    //     if (!leave)
    //         co_return;
    using Leave = std::shared_ptr<const void>;
    Task<Leave> AskToLeave();

    // Once, before anything else.
    void Use(Interface& interface) { _interface = &interface; }

    void AddScene(std::string name, SceneCallback build) { _scenes[std::move(name)] = std::move(build); }
    // With that one component.
    template<class T> void AddScene(std::string_view name) {
        AddScene(std::string(name), [name = std::string(name)](Scene& scene) { scene.Create(name).AddComponent<T>(); });
    }

    // Refused while another transition is under way: then neither callback ever runs. `onLoad` gives the new scene
    // what it shall show, `onReady` runs when the player sees it.
    bool TransitionToScene(const std::string& sceneName, SceneCallback onLoad = {}, SceneCallback onReady = {});

    // At once, and whatever is under way: for the start of the program, and after a logout. The new scene finds the
    // loading screen closed, and leaves by a transition.
    void ReplaceScene(const std::string& sceneName);

    // Gives the scene that is there back to the player.
    void Reset();
    // The same, if a transition is under way.
    void CancelTransition();

    bool IsTransitioning() const { return !_transitioningToSceneName.empty(); }
    const std::string& SceneName() const { return _sceneName; }

    // The one that is there, or a new one that can't be seen yet. The next transition uses it.
    TransitionScreen& GetTransitionScreen();
    // From now on, so that it looks like the curtain of the level before it and after it.
    void SetCoverColor(Color color);
    bool IsTransitionScreenLoaded() const { return static_cast<bool>(_screen); }
    void DestroyTransitionScreen();

private:
    Leave GiveLeave();
    Routine Transit(SceneCallback onLoad, SceneCallback onReady);
    Routine WaitForSceneReadyRoutine();
    void Build(const std::string& sceneName);

    Interface* _interface = nullptr;
    std::weak_ptr<const void> _leave; // that was given
    TextMap<SceneCallback> _scenes;
    Ref<TransitionScreen> _screen;
    std::optional<Color> _coverColor; // none before the first level
    RoutineHandle _transit;
    std::string _transitioningToSceneName;
    std::string _sceneName;
};

} // namespace warren
