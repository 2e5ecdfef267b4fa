#pragma once

#include "engine/RecordFwd.h"
#include "presentation/ViewComponent.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace warren {

class FigureComponent;
class Rig;
struct RigSkin;

// What a figure wears, beside and after its FigureComponent; what its state makes of it, where that is drawn, takes the
// place of all but the hat while it lasts. A skin may arrive later; if another one was asked for meanwhile, it is too
// late.
class SkinComponent final : public ViewComponent {
public:
    // A skin of the figure itself, which takes the place of the default one under every other.
    std::string subSkinName;

    static const Record<SkinComponent>& Settings();

    void SetSkin(std::string_view skinName);
    // As its kind, its level and the player's outfit want it.
    void SetDefaultSkin();
    // Whether the figure is drawn in it, without asking anybody for more.
    bool HasOwnSkin(std::string_view skinName) const;

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void Animate(float seconds) override;

private:
    void Wear();
    void PutOn(Rig& rig, const RigSkin& skin) const;

    FigureComponent* _figure = nullptr;
    std::string _skinName;
    std::string _stateSkinName;
    uint32_t _request = 0;
};

} // namespace warren
