#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Routine.h"

#include <filesystem>
#include <memory>
#include <string>

namespace warren {

class EditFieldPanel;
struct Level;

// Renames the level that is being edited or tried out. Made from the template "builder_name_panel".
class EditLevelNamePanel final : public Component {
public:
    Event<> onRenamed; // raised when the name changes, also back to the old name

    void SetLevel(std::shared_ptr<Level> level);
    std::filesystem::path file; // where a local level is saved; if empty, the backend gets the name

    void Display();
    void Dismiss();
    // Ignores an empty name. If the backend refuses the name, restores the old one and opens the panel again.
    void Submit(const std::string& levelName);
    // Call when the player leaves the scene: submits the name if the panel is still open.
    void SubmitIfOpen();

    void OnCreate() override;

private:
    Routine Rename(std::string levelName);
    void SaveNameInFile() const;

    std::shared_ptr<Level> _level;
    EditFieldPanel* _editFieldPanel = nullptr;
};

} // namespace warren
