#include "ui/SoundButton.h"

#include "engine/Record.h"
#include "ui/Canvas.h"
#include "ui/Toggle.h"

namespace warren {

const Record<SoundButton>& SoundButton::Settings() {
    static const Record<SoundButton> Fields = {
        Component::Settings(), {"onSound", &SoundButton::onSound}, {"offSound", &SoundButton::offSound}};
    return Fields;
}

// Plays the sound for a key, which has no separate press and release. A toggle plays its sound when it is switched.
void SoundButton::OnSubmit() {
    const Control* control = GetComponent<Control>();
    if (control && control->IsInteractable() && !GetComponent<Toggle>())
        Press();
}

void SoundButton::Press() const {
    Play(onSound);
    if (const auto& play = MediaOf(*this).playImpact)
        play(Impact::Tick);
}

void SoundButton::Play(const std::string& clip) const {
    const CanvasMedia& media = MediaOf(*this);
    if (media.playSound && !clip.empty())
        media.playSound(clip);
}

} // namespace warren
