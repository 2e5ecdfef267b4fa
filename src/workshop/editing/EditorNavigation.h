#pragma once

#include "ui/keys/FormNavigation.h"

namespace warren {

// The keys stay in the panel below which this is: what lies around it has keys of its own.
class EditorNavigation final : public FormNavigation {
public:
    void OnCreate() override;

private:
    void UpdateActions(FormNavigationActionSet& actions) override;
    Control* Neighbour(const Control& from, Nav direction) const override;
};

} // namespace warren
