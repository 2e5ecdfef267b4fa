#pragma once

#include "engine/Event.h"
#include "engine/Result.h"
#include "engine/TextMap.h"
#include "engine/graphics/ParticleTemplates.h"
#include "engine/graphics/SpriteCache.h"
#include "engine/rig/RigData.h"
#include "engine/text/Fonts.h"
#include "engine/text/Terms.h"
#include "presentation/sprites/SpriteAnimationCache.h"
#include "presentation/wear/AtlasSkinGenerator.h"
#include "presentation/wear/IRemoteArt.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

// Everything that is needed to draw levels and menus: sprites, fonts, translations, animations and particles.
// Loaded once and shared.
class Media {
public:
    static Result<std::unique_ptr<Media>> Load();

    SpriteCache& Sprites() { return *_sprites; }
    Fonts& GetFonts() { return *_fonts; }
    Terms& GetTerms() { return _terms; }
    SpriteAnimationCache& SpriteAnimations() { return *_spriteAnimations; }

    const ParticleTemplates& Particles() const { return _particles; }
    ParticleTemplates& Particles() { return _particles; }

    // Null if there is no such rig, or if its file is damaged, which is logged once.
    const RigData* GetRig(std::string_view name);

    // Replaces the rig with the same name, for example by one from a bundle. The old data stays valid.
    void ReplaceRig(RigData rig);
    Event<> onRigReplaced;

    // Loads the art of items that players wear. The game replaces it by one that downloads missing art. Never null.
    std::unique_ptr<IRemoteArt> remoteArt;
    AtlasSkinGenerator skins;

private:
    Media() = default;

    std::unique_ptr<SpriteCache> _sprites;
    std::unique_ptr<Fonts> _fonts;
    Terms _terms;
    std::unique_ptr<SpriteAnimationCache> _spriteAnimations;
    ParticleTemplates _particles;
    TextMap<std::unique_ptr<RigData>> _rigs;
    std::vector<std::unique_ptr<RigData>> _formerRigs;
};

} // namespace warren
