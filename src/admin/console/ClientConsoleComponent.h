#pragma once

#include "admin/console/IClientConsoleModule.h"
#include "engine/SceneObject.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

class TextField;

// A command line over the running game, for administrators and players with the privilege for it. The key above Tab
// opens and closes it, Return runs the command, and the up arrow brings back the previous one.
class ClientConsoleComponent final : public Component, public IClientConsoleModule {
public:
    bool IsOpen() const { return _display->IsActive(); }

    std::vector<std::string> Commands() const override { return {"skin"}; }
    // Runs the command in the module that has it.
    void HandleCommand(const std::string& command, const std::vector<std::string>& arguments) override;

    void OnCreate() override;
    void Update() override;

private:
    void ActivateConsole();
    void DeactivateConsole();
    void ReadCommands() const;
    void RunLine();
    void ClearInput();
    void HandleSkinCommand(const std::vector<std::string>& arguments);
    void HandleCycleCommand(std::string_view seconds);
    Routine CycleSkins(Seconds pause);

    Ref<SceneObject> _display;
    Ref<TextField> _inputField;
    std::string _typed; // the text at the end of the previous frame
    std::string _lastInput;
    RoutineHandle _cycleSkinsRoutine;
};

} // namespace warren
