#pragma once

#include "admin/console/IClientConsoleModule.h"
#include "engine/SceneObject.h"

#include <string>
#include <string_view>
#include <vector>

namespace warren {

class TextField;

// One line over the running game, for administrators and whoever has the privilege: the key above Tab opens and closes
// it, Return runs what was typed, the arrow up brings back what was typed before. Nobody else learns that it is there.
class ClientConsoleComponent final : public Component, public IClientConsoleModule {
public:
    bool IsOpen() const { return _display->IsActive(); }

    std::vector<std::string> Commands() const override { return {"skin"}; }
    // Of any module.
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
    std::string _typed; // by the end of the frame before
    std::string _lastInput;
    RoutineHandle _cycleSkinsRoutine;
};

} // namespace warren
