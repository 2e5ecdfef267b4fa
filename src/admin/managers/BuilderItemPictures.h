#pragma once

#include "level/LocalBuilderItemManager.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "workshop/builder/KindPictures.h"

#include <memory>
#include <string_view>

namespace warren {

// Draws all entities of the catalogue as they look in a level.
inline std::shared_ptr<const KindPictures> DrawBuilderItems(App& app) {
    Program& program = app.GetProgram();
    return std::make_shared<KindPictures>(program.GetRenderer(), program.GetMedia(), Theme::Forest,
                                          LocalBuilderItemManager::EntityNames());
}

// The pointer keeps all pictures alive. Null if there is no picture with this name.
inline std::shared_ptr<const Sprite> PictureOf(const std::shared_ptr<const KindPictures>& pictures,
                                               std::string_view name) {
    const Sprite* picture = pictures->Find(name);
    return picture ? std::shared_ptr<const Sprite>(pictures, picture) : nullptr;
}

} // namespace warren
