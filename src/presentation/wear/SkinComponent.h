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

// What a figure or a flip-book wears, beside and after its component; what the state of a figure makes of it, where
// that is drawn, takes the place of all but the hat while it lasts. A skin may arrive later; if another one was asked
// for meanwhile, it is too late.
class SkinComponent final : public ViewComponent {
public:
    // A skin of the figure itself, which takes the place of the default one under every other.
    std::string subSkinName;

    static const Record<SkinComponent>& Settings();

    void SetSkin(std::string_view skinName);
    // Dresses a figure at once, with pictures that needn't be published. They must live as long as they are worn.
    void SetGeneratedSkin(std::string_view skinName, const SpriteAtlas& pictures);
    const std::string& CurrentSkinName() const { return _skinName; }
    // Puts it on again, for example after the figure was replaced.
    void UpdateSkin();
    // As its kind, its level and the player's outfit want it.
    void SetDefaultSkin();
    // Whether the figure is drawn in it, without asking anybody for more.
    bool HasOwnSkin(std::string_view skinName) const;

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void Animate(float seconds) override;

private:
    void PutOn(Rig& rig, const RigSkin& skin) const;

    FigureComponent* _figure = nullptr;
    SpriteAnimationDisplay* _flipBook = nullptr; // instead of a figure
    std::vector<std::unique_ptr<RigSkin>> _generatedSkins;
    std::string _skinName;
    std::string _stateSkinName;
    uint32_t _request = 0;
};

} // namespace warren
