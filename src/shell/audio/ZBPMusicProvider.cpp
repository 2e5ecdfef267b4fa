/*
 * Maps the name of a scene to a piece of music. Lobbies and the market have fixed pieces, while
 * levels choose among three pieces of their theme: by the position of the level pack in its realm
 * for the kingdom, or at random for community levels. A play scene without a level leaves the
 * music alone.
 */
#include "shell/audio/ZBPMusicProvider.h"

#include "backend/kingdom/KingdomContext.h"
#include "core/SharedRandom.h"
#include "engine/Scene.h"
#include "engine/sound/SoundOutput.h"
#include "shell/levels/GameplayScene.h"
#include "shell/loading/SceneName.h"

#include <algorithm>
#include <array>

namespace warren::ZBPMusicProvider {

namespace {

using Names = std::array<std::string_view, 3>; // names of three pieces, one for each level pack of a realm

const Names& BackgroundClipNamesByTheme(Theme theme) {
    static constexpr Names Forest = {"music_forest", "music_forest_2", "music_forest_3"};
    static constexpr Names Hell = {"music_hell", "music_hell_2", "music_hell_3"};
    static constexpr Names Snow = {"music_snow", "music_snow_2", "music_snow_3"};
    // Themes other than Hell and Snow get the forest music.
    return theme == Theme::Hell ? Hell : theme == Theme::Snow ? Snow : Forest;
}

std::string_view MusicOfLevelPack(const Level& level) {
    const KingdomContext& context = KingdomContext::Instance();
    const Names& names = BackgroundClipNamesByTheme(level.theme);
    const std::string packId = context.GetLevelPackIdForLevelId(level.id);
    const RealmIndex* realm = context.realmIndexById.Find(context.GetRealmIdForLevelPackId(packId));
    // A level whose realm isn't in the index still gets music: the first piece of its theme.
    if (!realm)
        return names[0];
    // The position in the realm picks the piece: the second pack has index 1 and gets names[1].
    // From the fourth pack on, the index is 3 or more, so the first piece is used.
    const auto index = static_cast<size_t>(std::ranges::find(realm->levelPacks, packId) - realm->levelPacks.begin());
    return names[index < names.size() ? index : 0];
}

} // namespace

void PlayDefaultMusic(SoundOutput& sound, const Scene& scene, std::string_view sceneName) {
    // This can be null in scenes without gameplay. It is dereferenced only after the name has
    // matched a play scene, so those two scenes must contain a GameplayScene.
    const GameplayScene* play = scene.Find<GameplayScene>();
    if (sceneName == SceneName::KingdomLobby || sceneName == SceneName::RealmLobby)
        sound.PlayMusic("music_lobby");
    else if (sceneName == SceneName::Encounter)
        sound.PlayMusic("music_market");
    else if (sceneName == SceneName::KingdomPlay && play->GetLevel())
        sound.PlayMusic(MusicOfLevelPack(*play->GetLevel()));
    else if (sceneName == SceneName::CommunityPlay && play->GetLevel())
        PlayRandomThemedMusic(sound, play->GetLevel()->theme);
}

void PlayRandomThemedMusic(SoundOutput& sound, Theme theme) {
    const Names& names = BackgroundClipNamesByTheme(theme);
    // Going from one level to another of the same theme therefore doesn't interrupt the music.
    if (std::ranges::find(names, sound.Music()) == names.end())
        sound.PlayMusic(names[static_cast<size_t>(SharedRandom::Generator().Next(static_cast<int>(names.size())))]);
}

} // namespace warren::ZBPMusicProvider
