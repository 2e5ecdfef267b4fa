#include "admin/managers/KingdomContainers.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "core/SharedRandom.h"
#include "level/LevelFactory.h"
#include "shell/App.h"

namespace warren {

RemoteKingdomManager& ClientOf(const Kingdom&) {
    return App::Instance()->Client<RemoteKingdomManager>();
}
RemoteRealmManager& ClientOf(const Realm&) {
    return App::Instance()->Client<RemoteRealmManager>();
}
RemoteLevelPackManager& ClientOf(const LevelPack&) {
    return App::Instance()->Client<RemoteLevelPackManager>();
}

Realm NewItemFor(const Kingdom&) {
    Realm realm;
    realm.name = "New realm";
    return realm;
}
LevelPack NewItemFor(const Realm&) {
    LevelPack pack;
    pack.name = "New pack";
    return pack;
}
Level NewItemFor(const LevelPack&) {
    Level level = LevelFactory::TemplateLevel(SharedRandom::Generator());
    level.isKingdom = true;
    return level;
}

Task<RequestResult<UpdateLevelResponse>> SendName(const Level& level) {
    return App::Instance()->Client<ZBPRemoteLevelManager>().UpdateLevelName(level, nullptr);
}

} // namespace warren
