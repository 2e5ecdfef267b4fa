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

// Renames the level that is built or tried out. Made from the template "builder_name_panel".
class EditLevelNamePanel final : public Component {
public:
    Event<> onRenamed; // also when the old name has come back

    void SetLevel(std::shared_ptr<Level> level);
    std::filesystem::path file; // of a level that only this device knows; otherwise the backend hears of the name

    void Display();
    void Dismiss();
    // An empty name is ignored; one that the backend refuses is taken back, and the panel returns with it.
    void Submit(const std::string& levelName);
    // The scene is left: what stands there counts.
    void SubmitIfOpen();

    void OnCreate() override;

private:
    Routine Rename(std::string levelName);
    void SaveNameInFile() const;

    std::shared_ptr<Level> _level;
    EditFieldPanel* _editFieldPanel = nullptr;
};

} // namespace warren
