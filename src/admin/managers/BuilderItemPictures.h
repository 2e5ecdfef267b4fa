#pragma once

#include "level/LocalBuilderItemManager.h"
#include "shell/App.h"
#include "workshop/builder/KindPictures.h"

#include <memory>

namespace warren {

// Of everything that the catalogue knows by now, as it stands in a level.
inline std::unique_ptr<KindPictures> DrawBuilderItems() {
    Program& program = App::Instance()->GetProgram();
    return std::make_unique<KindPictures>(program.GetRenderer(), program.GetMedia(), Theme::Forest,
                                          LocalBuilderItemManager::EntityNames());
}

} // namespace warren
