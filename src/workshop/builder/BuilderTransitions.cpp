/*
 * Prepares a level for a visit and hands the resulting context to the scene that opens next.
 * BeginVisit() creates the context, and the transition functions pass it on by shared pointer, so
 * edits made in one scene are there in the other. A failed BeginVisit() gives null, which the
 * transitions accept and ignore.
 */
#include "workshop/builder/BuilderTransitions.h"

#include "builder/BuilderContext.h"
#include "core/Logger.h"
#include "core/SharedRandom.h"
#include "level/LevelFactory.h"
#include "level/LevelMending.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/loading/SceneTransitioner.h"

#include <string>
#include <utility>

namespace warren::ZBPSceneTransitioner {

namespace {

void Transit(App& app, std::string_view sceneName, std::shared_ptr<BuilderContext> visit) {
    if (!visit)
        return;
    // The first callback holds its own share of the visit, so the context stays alive until the
    // new scene has loaded it, even if the old scene is gone by then.
    app.Transitioner().TransitionToScene(
        std::string(sceneName),
        [&app, visit = std::move(visit)](Scene& scene) {
            app.GetProgram().Sound().PlayMusic("music_builder"); // both scenes have the same music, so it continues
            scene.Find<IBuilderVisitScene>()->LoadLevel(visit);
        },
        [](Scene& scene) { scene.Find<IBuilderVisitScene>()->OnVisible(); });
}

} // namespace

// Starts a visit. A level without content gets the content of the template for new levels.
std::shared_ptr<BuilderContext> BeginVisit(const Level& level, std::filesystem::path file) {
    constexpr int LobbyDimension = 30;
    // The template and the theme are applied to a copy, so the caller's level stays as it was.
    auto built = std::make_shared<Level>(level);
    if (level.jsonDefinition.empty())
        LevelFactory::ApplyTemplateDefaults(*built, SharedRandom::Generator(),
                                            level.isLobby ? LobbyDimension : LevelFactory::DefaultDimension);
    auto definition = built->LoadLevelDefinition();
    if (!definition) {
        Logger::Error("Builder", "Level " + level.id + " can't be built: " + definition.Error());
        Toast::DisplayError("Errors/DAMAGED_LEVEL");
        return nullptr;
    }
    (*definition)->theme = MendTheme(built->theme);
    return std::make_shared<BuilderContext>(std::move(built), std::move(*definition), std::move(file));
}

void TransitionToBuilderScene(App& app, std::shared_ptr<BuilderContext> visit) {
    Transit(app, SceneName::Builder, std::move(visit));
}

// Checks the level's JSON first, because that is what the scene plays.
void TransitionToValidationScene(App& app, std::shared_ptr<BuilderContext> visit) {
    // A null visit skips this check and is left to Transit(), which ignores it. With damaged JSON
    // the current scene stays open, because the transition never starts.
    if (visit && !visit->level->LoadLevelDefinition())
        return Toast::DisplayError("Errors/DAMAGED_LEVEL");
    Transit(app, SceneName::Validation, std::move(visit));
}

} // namespace warren::ZBPSceneTransitioner
