/*
 * Loads the shared media in order of dependence: the sprites come first, because fonts, sprite
 * animations, particles and local art are built on them. The first error ends the loading and
 * discards what was loaded so far. Rigs are read later, when GetRig() is first asked for them.
 */
#include "presentation/Media.h"

#include "core/LanguageHelper.h"
#include "core/Logger.h"
#include "engine/Resources.h"
#include "presentation/wear/LocalArt.h"

#include <utility>

namespace warren {

Result<std::unique_ptr<Media>> Media::Load() {
    std::unique_ptr<Media> media(new Media);
    Result<std::unique_ptr<SpriteCache>> sprites = SpriteCache::Load();
    if (!sprites)
        return Failure{sprites.Error()};
    media->_sprites = std::move(*sprites);
    media->_fonts = std::make_unique<Fonts>(*media->_sprites);
    Result<Terms> terms = Terms::Load();
    if (!terms)
        return Failure{terms.Error()};
    media->_terms = std::move(*terms);
    media->_terms.language = LanguageHelper::GetPreferredLanguageCode();
    media->_spriteAnimations = std::make_unique<SpriteAnimationCache>(*media->_sprites);
    Result<ParticleTemplates> particles = ParticleTemplates::Load(*media->_sprites);
    if (!particles)
        return Failure{particles.Error()};
    media->_particles = std::move(*particles);
    media->remoteArt = std::make_unique<LocalArt>(*media->_sprites);
    return media;
}

const RigData* Media::GetRig(std::string_view name) {
    const std::string key(name);
    const auto found = _rigs.find(key);
    if (found != _rigs.end())
        return found->second.get();

    // The empty entry is made before reading, so a name that fails stays null and isn't read or
    // logged again.
    std::unique_ptr<RigData>& rig = _rigs[key];
    std::string text;
    // Only tests whether the file can be read, as the text isn't used afterwards. A missing rig
    // gives null without a log entry.
    if (Resources::Read("rigs/" + key + ".json", text))
        return nullptr;
    Result<RigData> read = RigData::Read(name, *_sprites);
    if (read)
        rig = std::make_unique<RigData>(std::move(*read));
    else
        LogError(*this, read.Error());
    return rig.get();
}

void Media::ReplaceRig(RigData rig) {
    std::unique_ptr<RigData>& place = _rigs[rig.name];
    // Pointers from GetRig() may still be in use, so the old data is kept. The event comes last,
    // so that its listeners already get the new rig.
    _formerRigs.push_back(std::exchange(place, std::make_unique<RigData>(std::move(rig))));
    onRigReplaced.Raise();
}

} // namespace warren
