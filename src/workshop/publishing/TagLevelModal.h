#pragma once

#include "ui/panels/Modal.h"

#include <string>

namespace warren {

class ToggleGroup;

// A word that describes a level, such as "puzzle".
struct Tag {
    std::string keyword; // stored with the level

    std::string Term() const { return "Tags/" + keyword; }
    std::string DescriptionTerm() const { return Term() + "_DESC"; }
};

// Asks the author for the tag that describes the level best, before it is published.
class TagLevelModal final : public Modal {
public:
    Event<const Tag&> onPublishPressed;

    void OnCreate() override;

private:
    void OnPublishPressed();

    ToggleGroup* _tags = nullptr;
};

} // namespace warren
