#pragma once

#include "level/LocalBuilderItemManager.h"
#include "shell/App.h"
#include "shell/Program.h"
#include "workshop/builder/KindPictures.h"

#include <memory>
#include <string_view>

namespace warren {

// Of everything that the catalogue knows by now, as it stands in a level.
inline std::shared_ptr<const KindPictures> DrawBuilderItems(App& app) {
    Program& program = app.GetProgram();
    return std::make_shared<KindPictures>(program.GetRenderer(), program.GetMedia(), Theme::Forest,
                                          LocalBuilderItemManager::EntityNames());
}

// Keeps all of them; empty for a kind that isn't there.
inline std::shared_ptr<const Sprite> PictureOf(const std::shared_ptr<const KindPictures>& pictures,
                                               std::string_view name) {
    const Sprite* picture = pictures->Find(name);
    return picture ? std::shared_ptr<const Sprite>(pictures, picture) : nullptr;
}

} // namespace warren
