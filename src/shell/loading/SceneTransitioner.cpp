/*
 * Swaps scenes behind a loading screen, in a routine that runs over many frames. TransitionToScene
 * checks the request and disables the keys; then Transit fades the screen in, builds the scene,
 * waits until it is ready and fades out. A non-empty _transitioningToSceneName marks a running
 * transition: it blocks a second one, and makes Build keep the keys disabled. Reset ends this
 * state from outside the routine, and ReplaceScene relies on that to swap at once.
 */
#include "shell/loading/SceneTransitioner.h"

#include "backend/records/UserAppSession.h"
#include "core/Benchmark.h"
#include "core/Logger.h"
#include "engine/Scene.h"
#include "play/GameplayManager.h"
#include "shell/Interface.h"
#include "shell/loading/ISceneReadyProvider.h"
#include "ui/keys/KeyListenerLayer.h"
#include "ui/keys/KeyListenerManager.h"
#include "ui/panels/ModalDisplayer.h"

#include <utility>

namespace warren {

namespace {

constexpr float FadeSeconds = 0.3f;
// The fade-out after a short wait. It can be this quick, because the new scene begins in the same colour.
constexpr RealSeconds SecondsToLift = 0.05f;
constexpr float ShareOfLoading = 0.75f; // part of the progress bar; the rest shows how ready the new scene is
constexpr float SecondsToShareOfLoading = 48;
constexpr float SecondsToReadiness = 0.256f;
constexpr int FramesToSettle = 2; // the loading screen hides the first frames of a scene, because they are slow

} // namespace

bool SceneTransitioner::TransitionToScene(const std::string& sceneName, SceneCallback onLoad, SceneCallback onReady) {
    if (IsTransitioning()) {
        LogWarning(*this,
                   "Already transitioning to " + _transitioningToSceneName + ", will not transition to " + sceneName);
        return false;
    }
    if (!_scenes.contains(sceneName)) {
        LogError(*this, "There is no scene " + sceneName);
        return false;
    }
    // Copies the callbacks instead of moving them, because the code below still needs them if no
    // question is asked. The leave held during the second call keeps _leave from expiring, so that
    // call doesn't ask again.
    const auto go = [this, sceneName, onLoad, onReady] {
        const Leave leave = GiveLeave();
        TransitionToScene(sceneName, onLoad, onReady);
    };
    if (_leave.expired() && keepInScene && keepInScene(sceneName, go))
        return false;
    LogInfo(*this, _sceneName + " => " + sceneName);
    _transitioningToSceneName = sceneName;
    ++sceneLoadCount;
    UserAppSession::AddViewEvent("SCENE_TRANSITIONER", {{"fromSceneName", _sceneName}, {"toSceneName", sceneName}});

    GetTransitionScreen().Bar().SetProgressAnimated(ShareOfLoading, SecondsToShareOfLoading);
    _interface->Keys().SetActiveKeyListenerLayer(KeyListenerLayer::Base, true);
    _interface->Keys().DisableAllListeners();
    _transit = StartRoutine(Transit(std::move(onLoad), std::move(onReady)));
    return true;
}

// All holders share one token through the weak pointer. Its value means nothing; when the last
// holder drops it, _leave expires and the player can be asked again.
SceneTransitioner::Leave SceneTransitioner::GiveLeave() {
    Leave leave = _leave.lock();
    if (!leave)
        _leave = leave = std::make_shared<int>();
    return leave;
}

Task<SceneTransitioner::Leave> SceneTransitioner::AskToLeave() {
    if (!_leave.expired() || !keepInScene)
        co_return GiveLeave();
    const auto ask = [this] {
        TaskSource<Result<Leave>> response; // destroyed when the player closes the question, which counts as "stay"
        // Holds its own copy of the response, so the task can still complete after the outer
        // lambda has returned. If keepInScene returns false, there is nothing to ask and this runs
        // immediately.
        const std::function<void()> go = [this, response]() mutable { response.Complete(GiveLeave()); };
        if (!keepInScene({}, go))
            go();
        return response.GetTask();
    };
    const Result<Leave> leave = co_await ask();
    co_return leave ? *leave : nullptr;
}

Routine SceneTransitioner::Transit(SceneCallback onLoad, SceneCallback onReady) {
    co_await NextFrame();
    // After ReplaceScene the screen is already opaque, so the fade is skipped and the loop below
    // ends at once.
    if (!_screen->IsOpaque())
        _screen->AnimateAlpha(1, FadeSeconds);
    while (_screen->IsFading())
        co_await NextFrame();

    // Build overwrites _sceneName, so the old name is copied first for the events raised
    // afterwards.
    const std::string from = _sceneName;
    const std::string to = _transitioningToSceneName;
    for (GameplayManager* manager : GetScene().FindAll<GameplayManager>())
        manager->Pause();
    onSceneWillTransition.Raise(to);
    const Benchmark loading;
    Build(to);
    co_await NextFrame();

    onSceneDidLoad.Raise(from, to);
    if (onLoad)
        onLoad(GetScene());
    loading.Stop(to + " loaded", 0);
    onSceneDidTransition.Raise(from, to);
    const Benchmark waiting;
    co_await WaitForSceneReadyRoutine();
    waiting.Stop(to + " ready", 0);

    for (int frame = 0; frame < FramesToSettle; ++frame)
        co_await NextFrame();
    _screen->AnimateOut(_screen->AreDetailsSeen() ? FadeSeconds : SecondsToLift);
    while (_screen->IsFading())
        co_await NextFrame();
    _interface->Keys().RestoreCurrentlyActiveKeyListenerLayer();
    // Cleared before onReady runs, so that the callback finds IsTransitioning() false.
    _transitioningToSceneName.clear();
    DestroyTransitionScreen();
    if (onReady)
        onReady(GetScene());
}

// Waits until the new scene is ready. After a time-out, `onTransitionDidTimeout` resets the transition, which also
// stops this routine.
Routine SceneTransitioner::WaitForSceneReadyRoutine() {
    float elapsed = 0;
    for (;;) {
        // Without any provider this stays 1 and the wait ends at once. Because the values are
        // multiplied, one provider at 0 holds the total at 0. With providers at 0.5 and 0.8, ready
        // is 0.4, and the bar moves towards 0.75 + 0.25 * 0.4 = 0.85.
        float ready = 1;
        for (const ISceneReadyProvider* provider : GetScene().FindAll<ISceneReadyProvider>())
            ready *= provider->PercentComplete();
        if (ready >= 1)
            co_return;
        _screen->Bar().SetProgressAnimated(ShareOfLoading + (1 - ShareOfLoading) * ready, SecondsToReadiness);
        co_await NextFrame();
        elapsed += GetScene().clock.unscaledDelta;
        if (elapsed >= timeoutInSeconds.seconds && onTransitionDidTimeout &&
            _transitioningToSceneName != transitionTimeoutFallbackSceneName) {
            // Passes a copy, because Reset clears the member while the handler may still be using
            // its argument.
            onTransitionDidTimeout(std::string(_transitioningToSceneName));
            co_await NextFrame();
        }
    }
}

// Replaces the scene, and removes the key layers of all windows that were still open in the old scene. Modals that
// outlive the scene get the keys again.
void SceneTransitioner::Build(const std::string& sceneName) {
    _sceneName = sceneName;
    GetScene().ReplaceWith([this, &build = _scenes.at(sceneName)](Scene& scene) {
        _interface->Keys().SetActiveKeyListenerLayer(KeyListenerLayer::Base, true);
        // ReplaceScene has cleared the target name by now, so the keys stay enabled for its scene.
        // In a transition they are disabled until Transit or Reset restores them.
        if (IsTransitioning())
            _interface->Keys().DisableAllListeners();
        build(scene);
        if (ModalDisplayer::AnyModalDisplayed(scene))
            _interface->Keys().SetActiveKeyListenerLayer(KeyListenerLayer::SystemModal);
    });
}

void SceneTransitioner::ReplaceScene(const std::string& sceneName) {
    // Must come first: it also destroys the old loading screen, so the lines below work on a new
    // one.
    Reset();
    GetTransitionScreen().SetAlpha(1);
    GetTransitionScreen().ShowDetails();
    Build(sceneName);
}

// Leaves _sceneName alone, so a transition that ends after Build stays in the new scene.
void SceneTransitioner::Reset() {
    _transit.Stop();
    DestroyTransitionScreen();
    _transitioningToSceneName.clear();
    _interface->Keys().RestoreCurrentlyActiveKeyListenerLayer();
}

void SceneTransitioner::CancelTransition() {
    if (!IsTransitioning())
        return;
    LogInfo(*this, "Cancelling transition to " + _transitioningToSceneName);
    Reset();
}

TransitionScreen& SceneTransitioner::GetTransitionScreen() {
    if (!_screen) {
        _screen = &_interface->FrontCanvas().Make<TransitionScreen>("transition_screen");
        _screen->Owner().SetSiblingIndex(0); // behind the modals that outlive the scene
        _screen->SetAlpha(0);
        if (_coverColor)
            _screen->SetColor(*_coverColor);
    }
    return *_screen;
}

// A screen that exists blends to the new colour, while one made later starts with it.
void SceneTransitioner::SetCoverColor(Color color) {
    _coverColor = color;
    if (_screen)
        _screen->FadeToColor(color);
}

void SceneTransitioner::DestroyTransitionScreen() {
    if (_screen)
        GetScene().Destroy(_screen->Owner());
    _screen = nullptr;
}

} // namespace warren
