#pragma once

#include "engine/RecordFwd.h"
#include "engine/rig/RigData.h"
#include "presentation/ViewComponent.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace warren {

class FigureComponent;
class Rig;
class SpriteAnimationDisplay;
struct SpriteAtlas;

// Sets the skin of a figure or a sprite animation, whose component must come first. While the entity has a
// certain state, such as wearing a crown, that state's skin replaces all but the hat. If several skins are
// requested, only the last one counts.
class SkinComponent final : public ViewComponent {
public:
    // Name of one of the rig's own skins, which is worn instead of the default skin. If a skin from an atlas is worn,
    // this one only adds the sprites that the default skin lacks, such as a hat.
    std::string subSkinName;

    static const Record<SkinComponent>& Settings();

    void SetSkin(std::string_view skinName);
    // Creates a skin and applies it immediately. Works only for figures. The sprites must live as long as the skin is
    // worn.
    void SetGeneratedSkin(std::string_view skinName, const SpriteAtlas& pictures);
    const std::string& CurrentSkinName() const { return _skinName; }
    // Applies the skin again, for example after the figure was replaced.
    void UpdateSkin();
    // Chooses the skin by the entity's kind, the level and the player's outfit.
    void SetDefaultSkin();
    // Whether the rig itself has this skin, so that nothing must be loaded.
    bool HasOwnSkin(std::string_view skinName) const;

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void Animate(float seconds) override;

private:
    void PutOn(Rig& rig, const RigSkin& skin) const;

    FigureComponent* _figure = nullptr;
    SpriteAnimationDisplay* _flipBook = nullptr; // null if the entity is drawn as a figure
    std::vector<std::unique_ptr<RigSkin>> _generatedSkins;
    std::string _skinName;
    std::string _stateSkinName;
    uint32_t _request = 0;
};

} // namespace warren
