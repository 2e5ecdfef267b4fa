/*
 * Builds the templates that say which view components make up the display of an entity, and hands
 * out one shared, read-only set of them. The first call of EntityDisplays() starts the work:
 * component types are registered under their names, then each JSON file found in the displays
 * directory is read into the same set. Later calls return the finished set without reading files.
 * A file that fails is logged and the others are still read, so callers get a set in either case.
 */
#include "presentation/EntityDisplays.h"

#include "core/Logger.h"
#include "engine/ComponentTypes.h"
#include "engine/ObjectTemplates.h"
#include "engine/Resources.h"
#include "presentation/BlinkComponent.h"
#include "presentation/ColorComponent.h"
#include "presentation/ComingSoonComponent.h"
#include "presentation/ContainerItemDisplay.h"
#include "presentation/CrumblingComponent.h"
#include "presentation/EffectParticlesComponent.h"
#include "presentation/EntityView.h"
#include "presentation/FigureComponent.h"
#include "presentation/FuseComponent.h"
#include "presentation/GroundParticlesComponent.h"
#include "presentation/GuideComponent.h"
#include "presentation/MaterialComponent.h"
#include "presentation/PortalGemsComponent.h"
#include "presentation/PortalSpawnComponent.h"
#include "presentation/QuestMarkComponent.h"
#include "presentation/SawOnRodDisplay.h"
#include "presentation/SleepComponent.h"
#include "presentation/SouthPaddleDisplay.h"
#include "presentation/SpentShotComponent.h"
#include "presentation/TreeComponent.h"
#include "presentation/WornCrownComponent.h"
#include "presentation/sprites/SpriteAnimationDisplay.h"
#include "presentation/sprites/SpriteDisplayComponent.h"
#include "presentation/tilesets/GroundTilesetComponent.h"
#include "presentation/tilesets/RiverTilesetComponent.h"
#include "presentation/tilesets/SpriteAnimationTilesetComponent.h"
#include "presentation/tilesets/WallTilesetComponent.h"
#include "presentation/wear/EquipperComponent.h"
#include "presentation/wear/SkinComponent.h"
#include "presentation/weather/AnimatedTriggerComponent.h"

#include <memory>

namespace warren {

namespace {

const ComponentTypes& ViewComponentTypes() {
    // The lambda fills the list before it becomes const, and runs only on the first call. The list
    // is complete before the templates that are built with it, so at exit it is destroyed after
    // them.
    static const ComponentTypes Types = [] {
        ComponentTypes types;
        // The string is the name by which the templates refer to a type. It is written separately
        // from the type, so renaming a class doesn't change it. A new view component has to be
        // registered here, with its header included above, before a template can use it.
        types.Add<EntityView>("EntityView");
        types.Add<AnimatedTriggerComponent>("AnimatedTriggerComponent");
        types.Add<BlinkComponent>("BlinkComponent");
        types.Add<ContainerItemDisplay>("ContainerItemDisplay");
        types.Add<ColorComponent>("ColorComponent");
        types.Add<ComingSoonComponent>("ComingSoonComponent");
        types.Add<CrumblingComponent>("CrumblingComponent");
        types.Add<EffectParticlesComponent>("EffectParticlesComponent");
        types.Add<EquipperComponent>("EquipperComponent");
        types.Add<FigureComponent>("FigureComponent");
        types.Add<FuseComponent>("FuseComponent");
        types.Add<GroundParticlesComponent>("GroundParticlesComponent");
        types.Add<GuideComponent>("GuideComponent");
        types.Add<MaterialComponent>("MaterialComponent");
        types.Add<PortalGemsComponent>("PortalGemsComponent");
        types.Add<PortalSpawnComponent>("PortalSpawnComponent");
        types.Add<QuestMarkComponent>("QuestMarkComponent");
        types.Add<SawOnRodDisplay>("SawOnRodDisplay");
        types.Add<SleepComponent>("SleepComponent");
        types.Add<SouthPaddleDisplay>("SouthPaddleDisplay");
        types.Add<SpentShotComponent>("SpentShotComponent");
        types.Add<SpriteAnimationDisplay>("SpriteAnimationDisplay");
        types.Add<SpriteAnimatorTriggerComponent>("SpriteAnimatorTriggerComponent");
        types.Add<SpriteDisplayComponent>("SpriteDisplayComponent");
        types.Add<RotatableSpriteComponent>("RotatableSpriteComponent");
        types.Add<SkinComponent>("SkinComponent");
        types.Add<TreeComponent>("TreeComponent");
        types.Add<WornCrownComponent>("WornCrownComponent");
        types.Add<GroundTilesetComponent>("GroundTilesetComponent");
        types.Add<GroundIceTilesetComponent>("GroundIceTilesetComponent");
        types.Add<RiverTilesetComponent>("RiverTilesetComponent");
        types.Add<SpriteAnimationTilesetComponent>("SpriteAnimationTilesetComponent");
        types.Add<WallTilesetComponent>("WallTilesetComponent");
        return types;
    }();
    return Types;
}

std::unique_ptr<ObjectTemplates> ReadDisplays() {
    auto displays = std::make_unique<ObjectTemplates>(ViewComponentTypes());
    for (const std::string& file : Resources::List("displays", ".json")) {
        // Declared inside the loop, so that each file starts with an empty string and no text is
        // carried over from the one before.
        std::string json;
        const std::error_code error = Resources::Read(file, json);
        // Parses only what could be read: a read error becomes the failure itself. Both kinds of
        // failure thus end in the same log line, which begins with the name of the file.
        const auto failure = error ? Failure{error.message()} : displays->Read(json);
        if (failure)
            Logger::Error("EntityDisplays", file + ": " + failure->message);
    }
    return displays;
}

} // namespace

const ObjectTemplates& EntityDisplays() {
    // Initialised once, even if several threads make the first call together. The object stays at
    // one address and is never replaced, so the returned reference can be kept until the program
    // exits. Files that change while the program runs aren't read again.
    static const std::unique_ptr<ObjectTemplates> Displays = ReadDisplays();
    return *Displays;
}

} // namespace warren
