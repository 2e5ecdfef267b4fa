#pragma once

#include "ui/panels/Modal.h"

#include <string>

namespace warren {

class ToggleGroup;

// What a level is about. Its name and its description are terms.
struct Tag {
    std::string keyword; // stored with the level

    std::string Term() const { return "Tags/" + keyword; }
    std::string DescriptionTerm() const { return Term() + "_DESC"; }
};

// Asks the author which one word says best what his level is like, before others get it.
class TagLevelModal final : public Modal {
public:
    Event<const Tag&> onPublishPressed;

    void OnCreate() override;

private:
    void OnPublishPressed();

    ToggleGroup* _tags = nullptr;
};

} // namespace warren
