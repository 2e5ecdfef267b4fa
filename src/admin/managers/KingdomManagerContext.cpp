/*
 * Fills an icon selector with the sprites of the atlas, followed by the builder items, and closes
 * a selector that is still open. The chosen name goes to the caller's callback.
 */
#include "admin/managers/KingdomManagerContext.h"

#include "admin/managers/BuilderItemPictures.h"
#include "engine/Scene.h"
#include "shell/Interface.h"
#include "ui/Canvas.h"
#include "ui/SpriteAtlasHelper.h"

#include <utility>

namespace warren {

void KingdomManagerContext::DisplayIconSelector(const Component& caller, IconSelector::OnSelect onIconNameSelected) {
    App& app = AppOf(caller);
    const Color ink = app.GetInterface().FrontCanvas().Media().palette.darkTextColor;
    std::vector<IconChoice> icons;
    const SpriteCache& sprites = app.GetProgram().GetMedia().Sprites();
    for (const Sprite* sprite : SpriteAtlasHelper::IterateIconsAndCards(sprites)) {
        // A sprite counts as an icon only if looking up its name among the icons gives this very
        // sprite. Icons take the dark text colour, the others stay white.
        const bool isIcon = SpriteAtlasHelper::GetIconSprite(sprites, sprite->name) == sprite;
        icons.push_back({.name = sprite->name,
                         .title = sprite->name,
                         .picture = {std::shared_ptr<void>(), sprite},
                         .color = isIcon ? ink : White});
    }
    const auto cards = DrawBuilderItems(app);
    for (const std::string& name : LocalBuilderItemManager::EntityNames())
        icons.push_back({.name = name, .title = name, .picture = PictureOf(cards, name)});
    IconSelector::Display(caller.GetScene(), std::move(icons), {}, std::move(onIconNameSelected));
}

void KingdomManagerContext::DismissIconSelector(const Component& caller) {
    // The scene may have no selector, in which case there is nothing to close.
    if (IconSelector* selector = caller.GetScene().Find<IconSelector>())
        selector->Close();
}

} // namespace warren
