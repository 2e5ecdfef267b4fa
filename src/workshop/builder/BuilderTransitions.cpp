#include "workshop/builder/BuilderTransitions.h"

#include "builder/BuilderContext.h"
#include "core/Logger.h"
#include "core/SharedRandom.h"
#include "level/LevelFactory.h"
#include "level/LevelMending.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "shell/Toast.h"
#include "shell/loading/SceneName.h"
#include "shell/loading/SceneTransitioner.h"

#include <string>
#include <utility>

namespace warren::ZBPSceneTransitioner {

namespace {

// A level without content gets that of the template. Null for one that can't be read.
std::shared_ptr<BuilderContext> BeginVisit(const Level& level) {
    constexpr int LobbyDimension = 30;
    auto visit = std::make_shared<BuilderContext>();
    visit->level = std::make_shared<Level>(level);
    visit->storedDefinition = level.jsonDefinition;
    if (level.jsonDefinition.empty())
        LevelFactory::ApplyTemplateDefaults(*visit->level, SharedRandom::Generator(),
                                            level.isLobby ? LobbyDimension : LevelFactory::DefaultDimension);
    auto definition = visit->level->LoadLevelDefinition();
    if (!definition) {
        Logger::Error("Builder", "Level " + level.id + " can't be built: " + definition.Error());
        Toast::DisplayError("Errors/DAMAGED_LEVEL");
        return nullptr;
    }
    visit->definition = std::move(*definition);
    visit->definition->theme = MendTheme(visit->level->theme);
    return visit;
}

void Transit(std::string_view sceneName, std::shared_ptr<BuilderContext> visit) {
    if (!visit)
        return;
    App::Instance()->Transitioner().TransitionToScene(
        std::string(sceneName),
        [visit = std::move(visit)](Scene& scene) {
            App::Instance()->GetProgram().Sound().PlayMusic("music_builder"); // goes on while the level is tried
            scene.Find<IBuilderVisitScene>()->LoadLevel(visit);
        },
        [](Scene& scene) { scene.Find<IBuilderVisitScene>()->OnVisible(); });
}

} // namespace

void TransitionToBuilderScene(std::shared_ptr<BuilderContext> visit) {
    Transit(SceneName::Builder, std::move(visit));
}

void TransitionToBuilderScene(const Level& level) {
    Transit(SceneName::Builder, BeginVisit(level));
}

void TransitionToBuilderScene(const Level& level, std::filesystem::path file) {
    std::shared_ptr<BuilderContext> visit = BeginVisit(level);
    if (visit)
        visit->file = std::move(file);
    Transit(SceneName::Builder, std::move(visit));
}

void TransitionToValidationScene(std::shared_ptr<BuilderContext> visit) {
    Transit(SceneName::Validation, std::move(visit));
}

void TransitionToValidationScene(const Level& level) {
    Transit(SceneName::Validation, BeginVisit(level));
}

} // namespace warren::ZBPSceneTransitioner
