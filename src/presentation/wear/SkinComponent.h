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

// The skin of a figure or a flip-book. Stands after its component. A state of the entity, such as a crown, replaces all
// of a figure's skin but the hat while it lasts. A skin that arrives after another one was requested is ignored.
class SkinComponent final : public ViewComponent {
public:
    // A skin of the figure itself, which takes the place of the default one under every other.
    std::string subSkinName;

    static const Record<SkinComponent>& Settings();

    void SetSkin(std::string_view skinName);
    // Makes and applies a skin at once, for a figure only. The pictures must live as long as they are worn.
    void SetGeneratedSkin(std::string_view skinName, const SpriteAtlas& pictures);
    const std::string& CurrentSkinName() const { return _skinName; }
    // Applies the skin again, for example after the figure was replaced.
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
