#include "ui/SoundButton.h"

#include "engine/Record.h"
#include "ui/Canvas.h"

namespace warren {

const Record<SoundButton>& SoundButton::Settings() {
    static const Record<SoundButton> Fields = {
        Component::Settings(), {"onSound", &SoundButton::onSound}, {"offSound", &SoundButton::offSound}};
    return Fields;
}

void SoundButton::Play(const std::string& clip) const {
    const CanvasMedia& media = MediaOf(*this);
    if (media.playSound && !clip.empty())
        media.playSound(clip);
}

} // namespace warren
