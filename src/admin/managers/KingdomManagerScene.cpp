/*
 * Draws the pages of the kingdom editor and the forms for its records. Pages and most callbacks
 * hold ids and look the record up again when they run, so they still work after a reload has
 * replaced the kingdom. Each page also writes its place into the shared KingdomManagerContext. On
 * login that context is copied first, then the realms are shown, and once the kingdom is loaded
 * the copy is used to walk back down to the last pack and level.
 */
#include "admin/managers/KingdomManagerScene.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "shell/BuilderNavigator.h"
#include "ui/Label.h"

#include <memory>
#include <utility>

namespace warren {

namespace {

// With 1 player, 100 percent, 3 up and 0 down votes, this gives "1 player, 100% have won. 3 like
// it, 0 don't.", followed by the time played.
std::string InWords(const LevelStats& stats) {
    return std::to_string(stats.players) + (stats.players == 1 ? " player, " : " players, ") +
           std::to_string(stats.winnerPct) + "% have won. " + std::to_string(stats.upVotes) + " like it, " +
           std::to_string(stats.downVotes) + " don't. Played for " + stats.timePlayedString + ".";
}

} // namespace

void KingdomManagerScene::OnAdminLoginComplete() {
    // Must be copied before the first page is shown, because ShowRealms clears the shared context
    // once there is a kingdom.
    _before = KingdomManagerContext::Instance();
    Show([this] { ShowRealms(); });
}

void KingdomManagerScene::ReopenLastPage() {
    // Takes the remembered page out, so that it is reopened at most once. If its realm is gone,
    // the list of realms stays open.
    const std::optional<KingdomManagerContext> before = std::exchange(_before, {});
    if (!before || !FindRealm(before->realmId))
        return;
    Show([this, id = before->realmId] { ShowPacks(id); });
    const LevelPack* pack = FindPack(before->packId);
    // The pack may be in another realm by now. Then the walk ends at the page of the remembered
    // realm.
    if (!pack || FindRealmOfPack(before->packId)->id != before->realmId)
        return;
    // PlaceOf gives the number of levels if the level is gone, so the comparison keeps the page
    // from scrolling past the end.
    if (const size_t place = PlaceOf(pack->levels, before->levelId); place < pack->levels.size())
        ScrollTo(place);
    Show([this, id = before->packId] { ShowLevels(id); });
    OpenLevel(before->packId, before->levelId);
}

// Does nothing if the level has been deleted.
void KingdomManagerScene::OpenLevel(const std::string& packId, const std::string& levelId) {
    const LevelPack* pack = FindPack(packId);
    // Without a pack the place is a mere 0, so the next condition has to test the pack as well.
    const size_t place = pack ? PlaceOf(pack->levels, levelId) : 0;
    if (pack && place < pack->levels.size())
        EditLevel(*pack, pack->levels[place]);
}

// -- Pages

void KingdomManagerScene::ShowRealms() {
    // Without a kingdom there is nothing to draw yet. It is loaded first, and ReopenLastPage is
    // handed over to run afterwards.
    if (!TheKingdom())
        return Reload([this] { ReopenLastPage(); });
    KingdomManagerContext::Instance() = {};
    ShowItems(*TheKingdom(), [this](const Realm& realm) { Show([this, id = realm.id] { ShowPacks(id); }); });
    ShowSettings(*TheKingdom(), [this](Form& form) { AddKingdomName(form); });
}

void KingdomManagerScene::ShowPacks(const std::string& realmId) {
    const Realm* found = FindRealm(realmId);
    // The realm can be gone when the page is drawn again, for example after it was deleted.
    if (!found)
        return GoBack();
    // Sets only the realm; the pack, the level and the list of levels become empty.
    KingdomManagerContext::Instance() = {.realmId = realmId};
    const Realm& realm = *found;
    ShowItems(realm, [this](const LevelPack& pack) { Show([this, id = pack.id] { ShowLevels(id); }); });
    // The callback keeps its own copy of the realm, because `realm` refers into the loaded
    // kingdom, which a reload may replace.
    AddListAction("Players' best levels", [this, realm] {
        Request<LevelPack>(ClientOf(realm).GenerateLevelPack(realm), [this](const LevelPack& pack) {
            ScrollToEnd();
            Reload([name = pack.name] { Toast::DisplaySuccessText("They are in a new pack, " + name); });
        });
    });
    ShowSettings(realm, [this, realm](Form& form) { AddNameAndPlace(form, std::vector{*TheKingdom()}, realm); });
}

void KingdomManagerScene::ShowLevels(const std::string& packId) {
    const LevelPack* found = FindPack(packId);
    if (!found)
        return GoBack();
    const LevelPack& pack = *found;
    KingdomManagerContext& context = KingdomManagerContext::Instance();
    // Keeps the id of the level that was opened last, while the list of levels starts empty again.
    // Otherwise each redraw would append the same ids once more.
    context = {.realmId = FindRealmOfPack(packId)->id, .packId = packId, .levelId = context.levelId};
    for (const Level& level : pack.levels)
        context.levelIds.push_back(level.id);
    ShowItems(pack, [this, pack](const Level& level) { EditLevel(pack, level); });
    ShowSettings(pack, [this, pack](Form& form) {
        AddNameAndPlace(form, TheKingdom()->realms, pack);
        form.AddNote("The name is for you: players see that of the realm, with a number.");
    });
}

// -- Records

void KingdomManagerScene::AddKingdomName(Form& form) {
    const auto edited = std::make_shared<Kingdom>(*TheKingdom());
    form.AddText("Name", edited->name, Form::Needed);
    // The form writes into `edited`, so the old name is copied here for SaveName to compare or
    // replace.
    form.AddSubmit("Save", [this, edited, before = edited->name] {
        SaveName(*edited, before, [this] {
            Toast::DisplaySuccess("LEVEL_PACK_NAME_SAVED");
            CloseRecord();
            Reload();
        });
    });
}

void KingdomManagerScene::EditLevel(const LevelPack& pack, const Level& level) {
    // Noted before the form opens, so that Build, Play and Watch can lead back to this level.
    KingdomManagerContext::Instance().levelId = level.id;
    EditRecord(level.name, [this, packId = pack.id, level](Form& form) {
        const Realm* realm = FindRealmOfPack(packId);
        if (!realm)
            return;
        AddNameAndPlace(form, realm->levelPacks, level, [this, packId, id = level.id] { OpenLevel(packId, id); });
        Label& statistics = form.AddNote("");
        // The note stays hidden until ShowStatistics has text for it.
        statistics.Owner().SetActive(false);
        AddWay(form, "Build", &BuilderNavigator::BuildLevel, level.id);
        AddWay(form, "Play", &BuilderNavigator::TryLevel, level.id);
        AddWay(form, "Watch", &BuilderNavigator::WatchLevel, level.id);
        form.AddButton("Statistics", [this, id = level.id, note = Ref(&statistics)] { ShowStatistics(id, note); });
    });
}

void KingdomManagerScene::ShowStatistics(const std::string& levelId, const Ref<Label>& note) {
    auto& levels = AppOf(*this).Client<ZBPRemoteLevelManager>();
    Request<LevelStats>(levels.GetLevelStats(levelId, this), [note](const LevelStats& stats) {
        // The form may have been closed while the request was running. The reference is empty
        // then, and the answer is dropped.
        if (!note)
            return;
        note->SetText(InWords(stats));
        note->Owner().SetActive(true);
    });
}

} // namespace warren
