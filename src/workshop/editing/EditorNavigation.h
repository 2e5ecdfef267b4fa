#pragma once

#include "ui/keys/FormNavigation.h"

namespace warren {

// Keyboard navigation that stays within its panel, because the controls around the panel have keys of their own.
class EditorNavigation final : public FormNavigation {
public:
    void OnCreate() override;

private:
    void UpdateActions(FormNavigationActionSet& actions) override;
    Control* Neighbour(const Control& from, Nav direction) const override;
};

} // namespace warren
