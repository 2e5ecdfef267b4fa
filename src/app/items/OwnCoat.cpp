/*
 * Asks for the skin of the equipped rabbit once, at the start, and puts it on the picture beside
 * it when the skin arrives.
 */
#include "app/items/OwnCoat.h"

#include "backend/records/UserData.h"
#include "presentation/Media.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "ui/RigPicture.h"

namespace warren {

void OwnCoat::OnStart() {
    auto* picture = GetComponent<RigPicture>();
    const RigData* rabbit = picture ? picture->Data() : nullptr;
    if (!rabbit)
        return;
    Media& media = AppOf(*this).GetProgram().GetMedia();
    // The picture may be gone when the skin arrives, so the callback holds a Ref and tests it.
    media.skins.GetSkinAsync(*media.remoteArt, *rabbit, UserData::Current().equippedRabbit.skinName, "",
                             [worn = Ref(picture)](const RigSkin& skin) {
                                 if (worn)
                                     worn->Wear(skin);
                             });
}

} // namespace warren
