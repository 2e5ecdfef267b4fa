#include "admin/managers/KingdomManagerScene.h"

#include "backend/kingdom/ZBPRemoteLevelManager.h"
#include "shell/BuilderWays.h"
#include "ui/Label.h"

#include <memory>
#include <utility>

namespace warren {

namespace {

std::string InWords(const LevelStats& stats) {
    return std::to_string(stats.players) + (stats.players == 1 ? " player, " : " players, ") +
           std::to_string(stats.winnerPct) + "% have won. " + std::to_string(stats.upVotes) + " like it, " +
           std::to_string(stats.downVotes) + " don't. Played for " + stats.timePlayedString + ".";
}

} // namespace

void KingdomManagerScene::OnAdminLoginComplete() {
    _before = KingdomManagerContext::Instance();
    Show([this] { ShowRealms(); });
}

void KingdomManagerScene::Reload(const std::function<void()>& then) {
    Request<Kingdom>(ClientOf(Kingdom()).Get(KingdomId), [this, then](const Kingdom& kingdom) {
        _kingdom = kingdom;
        ShowAgain();
        then();
    });
}

void KingdomManagerScene::GoOnWhereHeWas() {
    const std::optional<KingdomManagerContext> before = std::exchange(_before, {});
    if (!before || !FindRealm(before->realmId))
        return;
    Show([this, id = before->realmId] { ShowPacks(id); });
    const Realm* realm = FindRealmOfPack(before->packId);
    if (!realm || realm->id != before->realmId)
        return;
    const LevelPack& pack = realm->levelPacks[PlaceOf(realm->levelPacks, before->packId)];
    const size_t place = PlaceOf(pack.levels, before->levelId);
    const bool isLevelThere = place < pack.levels.size();
    if (isLevelThere)
        ScrollTo(place);
    Show([this, id = before->packId] { ShowLevels(id); });
    if (isLevelThere)
        EditLevel(pack, pack.levels[place]);
}

const Realm* KingdomManagerScene::FindRealm(std::string_view id) const {
    const size_t place = PlaceOf(_kingdom->realms, id);
    return place < _kingdom->realms.size() ? &_kingdom->realms[place] : nullptr;
}

const Realm* KingdomManagerScene::FindRealmOfPack(std::string_view packId) const {
    const size_t place = PlaceOfContainer(_kingdom->realms, packId);
    return place < _kingdom->realms.size() ? &_kingdom->realms[place] : nullptr;
}

// -- The pages

void KingdomManagerScene::ShowRealms() {
    if (!_kingdom)
        return Reload([this] { GoOnWhereHeWas(); });
    KingdomManagerContext::Instance() = {};
    ShowItems(*_kingdom, [this](const Realm& realm) { Show([this, id = realm.id] { ShowPacks(id); }); });
    ShowSettings(*_kingdom, [this](Form& form) { AddKingdomName(form); });
}

void KingdomManagerScene::ShowPacks(const std::string& realmId) {
    const Realm* found = FindRealm(realmId);
    if (!found)
        return GoBack();
    KingdomManagerContext::Instance() = {.realmId = realmId};
    const Realm& realm = *found;
    ShowItems(realm, [this](const LevelPack& pack) { Show([this, id = pack.id] { ShowLevels(id); }); });
    AddListAction("Players' best levels", [this, realm] {
        Request<LevelPack>(ClientOf(realm).GenerateLevelPack(realm), [this](const LevelPack&) {
            ScrollToEnd();
            Reload();
        });
    });
    ShowSettings(realm, [this, realm](Form& form) { AddNameAndPlace(form, std::vector{*_kingdom}, realm); });
}

void KingdomManagerScene::ShowLevels(const std::string& packId) {
    const Realm* realm = FindRealmOfPack(packId);
    if (!realm)
        return GoBack();
    const LevelPack& pack = realm->levelPacks[PlaceOf(realm->levelPacks, packId)];
    KingdomManagerContext& context = KingdomManagerContext::Instance();
    context = {.realmId = realm->id, .packId = packId, .levelId = context.levelId};
    for (const Level& level : pack.levels)
        context.levelIds.push_back(level.id);
    ShowItems(pack, [this, pack](const Level& level) { EditLevel(pack, level); });
    ShowSettings(pack, [this, pack](Form& form) { AddNameAndPlace(form, _kingdom->realms, pack); });
}

// -- Their records

void KingdomManagerScene::AddKingdomName(Form& form) {
    const auto edited = std::make_shared<Kingdom>(*_kingdom);
    form.AddText("Name", edited->name, Form::Needed);
    form.AddSubmit("Save", [this, edited] {
        Request<bool>(SendName(*edited), [this](bool) {
            Toast::DisplaySuccessText("Saved");
            Reload();
        });
    });
}

void KingdomManagerScene::EditLevel(const LevelPack& pack, const Level& level) {
    KingdomManagerContext::Instance().levelId = level.id;
    EditRecord(level.name, [this, packId = pack.id, level](Form& form) {
        const Realm* realm = FindRealmOfPack(packId);
        if (!realm)
            return;
        AddNameAndPlace(form, realm->levelPacks, level);
        Label& statistics = form.AddNote("");
        statistics.Owner().SetActive(false);
        BuilderWays& ways = *App::Instance()->Builder();
        form.AddButton("Build", [&ways, id = level.id] { (void)ways.BuildLevel(id); });
        form.AddButton("Play", [&ways, id = level.id] { (void)ways.TryLevel(id); });
        form.AddButton("Watch", [&ways, id = level.id] { (void)ways.WatchLevel(id); });
        form.AddButton("Statistics", [this, id = level.id, note = Ref(&statistics)] { ShowStatistics(id, note); });
    });
}

void KingdomManagerScene::ShowStatistics(const std::string& levelId, const Ref<Label>& note) {
    auto& levels = App::Instance()->Client<ZBPRemoteLevelManager>();
    Request<LevelStats>(levels.GetLevelStats(levelId, this), [note](const LevelStats& stats) {
        if (!note)
            return;
        note->SetText(InWords(stats));
        note->Owner().SetActive(true);
    });
}

} // namespace warren
