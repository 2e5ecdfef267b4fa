#pragma once

#include "presentation/ViewComponent.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace warren {

class FigureComponent;

// What a figure wears. A skin may arrive later; if another one was asked for meanwhile, it is too late.
class SkinComponent final : public ViewComponent {
public:
    void SetSkin(std::string_view skinName);
    const std::string& CurrentSkinName() const { return _currentSkinName; }

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

private:
    FigureComponent* _figure = nullptr;
    std::string _currentSkinName;
    uint32_t _request = 0;
};

} // namespace warren
