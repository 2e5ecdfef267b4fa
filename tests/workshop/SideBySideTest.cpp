// One player uses two games at the same time. A change in one of them can come at any moment in the other, e.g. while a
// question is open or the player is typing. All messages must be true, and nothing may get lost.

#include "InProject.h"
#include "ReaderFixture.h"
#include "app/AnotherPlayer.h"
#include "app/AuthorsMoves.h"
#include "client/TestClient.h"

#include "app/items/ItemCollectionCell.h"
#include "app/items/NonConsumableItemCardToggle.h"
#include "backend/accounts/RemoteUserManager.h"
#include "backend/records/Notification.h"
#include "backend/records/UserData.h"
#include "backend/records/UserQuest.h"
#include "engine/RecordFile.h"
#include "server/Database.h"
#include "server/LocalBackend.h"
#include "shell/loading/SceneName.h"
#include "ui/TextField.h"

#include <map>
#include <random>
#include <set>

namespace warren {
namespace {

constexpr auto Email = "ada@example.org";
// SignUp gets no password from this test, so this one must equal the password that TestClient
// registers.
constexpr auto Password = "correct horse";

// What the server stores about the player.
struct Books {
    int64_t gold = 0;
    int64_t hints = 0;
    // A multiset, because the player can own the same rabbit twice and both copies must count.
    std::multiset<std::string> rabbits; // their numbers as shown in the game, such as "#7"
    std::string worn;
    std::map<std::string, std::string> levels; // name by id

    bool operator==(const Books&) const = default;
};

// Runs a real backend in the given folder with one signed-up player, whom both games share. Checks
// read and write the SQLite file directly instead of asking the backend or a game, so a wrong
// message in a game can't hide behind equally wrong data in its client.
class Server {
public:
    explicit Server(std::filesystem::path folder) : _folder(std::move(folder)), _backend(In(_folder)) {
        TestClient phone(_backend.Port());
        _player = phone.SignUp(Email, _folder);
        // A round has 30 turns and a turn creates at most one level, so 100 slots can't run out.
        Run("UPDATE users SET data = json_set(data, '$.inventory.gold', 1500), "
            "memory = json_set(memory, '$.levelSlots', 100) WHERE id = ?");
    }

    std::string Url() const { return _backend.Url(); }
    // Kept here and not in the fixture, because the payment for the win is counted across both
    // games.
    bool hasPaidForWin = false;

    // Stores a claim and leaves the balance alone: the gold arrives only when a game claims it.
    // The counter keeps the ids apart, "gift1", "gift2" and so on.
    void GiveGold(int count) {
        SalesItem gift;
        gift.id = "gift" + std::to_string(++_gifts);
        gift.user = _player;
        gift.itemClass = ItemClass::Gold;
        gift.initialUses = gift.claimableUses = count;
        Database data(_folder / "backend.sqlite");
        data.Transaction(
            [&] { data.Run("INSERT INTO claims (id, user, json) VALUES (?, ?, ?)", gift.id, _player, ToJson(gift)); });
    }

    // Gold that the player got for finished quests.
    int64_t GoldForQuests() {
        Database data(_folder / "backend.sqlite");
        // A sum over no rows still yields one row, holding NULL, so there is a row to read even
        // before a quest has been claimed.
        Rows rows = data.Select("SELECT sum(json ->> '$.reward.quantity') FROM userQuests "
                                "WHERE user = ? AND json ->> 'state' = ? AND json ->> '$.reward.itemClass' = ?",
                                _player, static_cast<int64_t>(UserQuest::State::Claimed), ItemClass::Gold);
        rows.Next();
        return rows.Integer(0);
    }

    Books Look() {
        Books books;
        Database data(_folder / "backend.sqlite");
        // One transaction around the three queries gives a consistent picture. Without it, the
        // backend could write between them, and a purchase might show the gold already spent but
        // the rabbit still absent.
        data.Transaction([&] {
            // The number gets the same "#7" form as in the list of rabbits, so worn can be
            // compared with a label's text. With nothing equipped, joining "#" to NULL gives NULL
            // and not a lone "#".
            Rows purse = data.Select("SELECT data ->> '$.inventory.gold', data ->> '$.inventory.hint', "
                                     "'#' || (data ->> '$.equippedRabbit.numberId') FROM users WHERE id = ?",
                                     _player);
            purse.Next();
            books.gold = purse.Integer(0);
            books.hints = purse.Integer(1);
            books.worn = purse.Text(2);
            Rows rabbits = data.Select(
                "SELECT '#' || (json ->> '$.sourceInfo.numberId') FROM inventoryItems WHERE user = ?", _player);
            while (rabbits.Next())
                books.rabbits.insert(rabbits.Text(0));
            Rows levels = data.Select("SELECT id, json ->> 'name' FROM levels WHERE owner = ?", _player);
            while (levels.Next())
                books.levels[levels.Text(0)] = levels.Text(1);
        });
        return books;
    }

    // Compares the stored hash of the level's definition, so a matching name isn't enough. Also
    // false if the level has been deleted.
    bool HasContent(const std::string& level, int64_t hash) {
        Database data(_folder / "backend.sqlite");
        return data.Select("SELECT 1 FROM levels WHERE id = ? AND json ->> 'definitionHash' = ?", level, hash).Next();
    }

private:
    static LocalBackend::Settings In(const std::filesystem::path& folder) {
        LocalBackend::Settings settings;
        settings.data.folder = folder;
        return settings;
    }
    // The statement must have exactly one placeholder, which receives the player's id.
    void Run(Sql sql) {
        Database data(_folder / "backend.sqlite");
        data.Transaction([&] { data.Run(sql, _player); });
    }

    // Must stay declared before _backend: members are initialized in this order, and the backend's
    // settings are made from the folder.
    std::filesystem::path _folder;
    LocalBackend _backend;
    std::string _player;
    int _gifts = 0;
};

// Each action has two halves, and the other game can act in between.
struct SideBySideTest : ReaderFixture {
    using Half = void (SideBySideTest::*)();
    // The first half leaves the game waiting, for example with an open question, and the second
    // half completes the action and compares the message with the server's data.
    struct Deed {
        const char* name;
        bool (SideBySideTest::*begin)(); // returns false if the action isn't possible now
        Half end;
    };
    static const std::vector<Deed> Deeds;

    Server* server = nullptr;
    std::mt19937 random;
    // Null between actions. Otherwise it points into the static Deeds, so it stays valid for the
    // whole run.
    const Deed* begun = nullptr;
    // What the first half has picked and the second half checks: a level's id, or a rabbit's
    // number such as "#7".
    std::string subject;

    ~SideBySideTest() override { Close(); }

    // Starts the game against the given server and logs in to the shared account. Failed
    // assertions only leave this method, so the caller has to check for fatal failures itself.
    void Enter(Server& his, unsigned seed) {
        server = &his;
        // The same fixture object plays several rounds, and an action left half done in the last
        // one must not be completed in this one.
        begun = nullptr;
        random.seed(seed);
        Start(his.Url());
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
        ASSERT_TRUE(Await(app->Client<RemoteUserManager>().Login(Email, Password, nullptr)).success);
        // Going through the splash scene loads the game again, now with the logged-in player.
        app->Transitioner().ReplaceScene(std::string(SceneName::Splash));
        // Waits first for the old scene to go. Otherwise the next wait could succeed at once, in
        // the scene that is about to be replaced.
        ASSERT_TRUE(WaitUntil([this] { return !CanPlay(); }));
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Message();
    }

    // Returns an index from 0 to count - 1. The count must be above 0, since the range would
    // otherwise end at -1, so callers check for empty lists first.
    int Any(size_t count) { return std::uniform_int_distribution(0, static_cast<int>(count) - 1)(random); }
    std::string Text(std::string_view term) { return std::string(program->GetMedia().GetTerms().Get(term)); }
    PulloutActionSheet& Sheet() { return Menu().Page().ActionSheet(); }
    // Gives the sheet 20 ticks to appear before looking, so it also takes that long to find that
    // there is no question.
    bool IsAsked() {
        RunTicks(20);
        return Child<DisplayPanel>(Sheet(), "sheet").IsDisplayedOrDisplaying();
    }
    // Returns the message that the action displays.
    std::string Answer(const std::function<void()>& act) {
        // An earlier message must have gone, or it would be taken for the answer to this action.
        EXPECT_TRUE(WaitUntil([this] { return Told().empty(); }));
        act();
        // Uses begun, so only the second half of an action may call this method.
        EXPECT_TRUE(WaitUntil([this] { return !Told().empty(); })) << begun->name;
        return Told();
    }

    // Plays one turn, which is half an action. For example, one turn opens the question whether to
    // buy a hint, the other game may then spend the gold, and this game's next turn confirms. If
    // the first half isn't possible, begun stays null and the next turn draws a new action.
    void Play() {
        if (!begun) {
            const Deed& deed = Deeds[static_cast<size_t>(Any(Deeds.size()))];
            if ((this->*deed.begin)())
                begun = &deed;
            return;
        }
        SCOPED_TRACE(begun->name);
        (this->*begun->end)();
        begun = nullptr;
    }

    // After the player returns to this game, it must show the server's current data.
    void ExpectTruth() {
        // The snapshot is taken before the focus events, so the game has to catch up with data
        // that the server already had.
        const Books books = server->Look();
        ComeBack();
        // The gold shows that fresh data has come in. If it hasn't changed, this wait ends at
        // once, so the lists below have waits of their own.
        EXPECT_TRUE(WaitUntil([&] { return UserData::Current().inventory.gold == books.gold; }));
        const PulloutMenuScene* scene = program->GetScene().Find<PulloutMenuScene>();
        if (!scene->IsPulloutMenuDisplayed())
            return;
        // Only cards in visible rows are collected, and the result is compared for equality, so
        // the player's rabbits have to fit on the screen.
        const auto numbers = [this] {
            std::multiset<std::string> shown;
            for (const CellView* row : Child<ScrollList>(*Tab(), "list").VisibleCells()) {
                static_cast<const ItemCollectionCell&>(*row).ForEachCard([&](auto&, const InventoryItem& item) {
                    if (const auto number = item.GetItemInfo().numberId)
                        shown.insert("#" + std::to_string(*number));
                });
            }
            return shown;
        };
        const auto names = [this] {
            std::multiset<std::string> shown;
            for (const CellView* row : Child<ScrollList>(*Tab(), "list").VisibleCells())
                shown.insert(static_cast<const LevelCell&>(*row).GetLevel().name);
            return shown;
        };
        const SceneObject* selected = Menu().GetComponent<Element>()->GetCanvas()->Selected();
        // The page isn't updated while the player is typing.
        const bool isWriting = selected && selected->GetComponent<TextField>();
        // Only the profile page is compared. An open question there doesn't prevent the check, so
        // lists must stay current behind it.
        if (isWriting || Menu().CurrentPageData() != ZBPageData::ZBPProfilePageData())
            return;
        // The actions here open the profile page with two tabs, rabbits and levels, so the other
        // branch can treat its rows as LevelCell. A further tab would need its own branch because
        // of the unchecked cast in names.
        if (Tab()->Owner().name == SubPageData::PlayerItemsPageData) {
            EXPECT_TRUE(WaitUntil([&] { return numbers() == books.rabbits; })) << Texts();
        } else {
            std::multiset<std::string> all;
            for (const auto& [id, name] : books.levels)
                all.insert(name);
            // The list of levels may be longer than the screen, so the visible names only have to
            // be among the stored ones while the total must match. With 12 levels and 5 visible
            // rows, the 5 names must occur among the 12 and Count must be 12. Both sets are
            // sorted, as includes requires, and two visible rows of one name need two such levels.
            EXPECT_TRUE(WaitUntil([&] {
                const auto shown = names();
                return std::ranges::includes(all, shown) &&
                       Child<ScrollList>(*Tab(), "list").Count() == static_cast<int>(all.size());
            })) << Texts();
        }
    }

    // -- Actions of the player

    bool BeginToBuy(const PulloutPageData* page, std::string_view tab) {
        OpenPage(page, tab);
        // Takes the first offer that is visible and can be clicked. Without one, the action isn't
        // possible now, and the turn ends without a purchase.
        std::vector<const Button*> offers;
        for (const SceneObject* part : TransformExtensions::Descendants(Menu().Page().PageContent()->Owner())) {
            const auto* button = part->name == "Button" ? part->GetComponent<Button>() : nullptr;
            if (button && part->IsActiveInHierarchy() && button->IsInteractable())
                offers.push_back(button);
        }
        if (offers.empty())
            return false;
        Click(*offers.front());
        return IsAsked();
    }
    // An empty tab makes OpenPage skip the choice of a tab.
    bool BeginToBuyHint() { return BeginToBuy(PulloutPageData::Find("hints_page"), {}); }
    bool BeginToBuyRabbit() {
        if (!BeginToBuy(ZBPageData::ItemsPageData(), SubPageData::MarketPageData))
            return false;
        const Button& other = Sheet().SecondaryButton();
        if (other.Owner().IsActiveInHierarchy() && Child<Label>(other, "text").Shown().starts_with("Buy another"))
            Click(other); // the player already has the offered rabbit, and buys another one
        // Looks again, since the click on the secondary button may have changed what the sheet
        // shows.
        return IsAsked();
    }
    // Completes both kinds of purchase. The message has to agree with the server in both
    // directions: a success must bring goods and cost gold, and any other message must leave both
    // as they were.
    void Buy() {
        const Books before = server->Look();
        const std::string told = Answer([this] { Click(Sheet().PrimaryButton()); });
        const Books after = server->Look();
        const bool isBought = told.starts_with("Yours now");
        // Adds the changes in hints and rabbits, as only one of them can differ. Going from 4 to 5
        // rabbits with 2 hints gives 0 + 1 = 1. The sizes are cast before subtracting because
        // unsigned values would wrap below zero.
        const auto gained = (after.hints - before.hints) + static_cast<int64_t>(after.rabbits.size()) -
                            static_cast<int64_t>(before.rabbits.size());
        EXPECT_EQ(gained > 0, isBought) << told;
        EXPECT_EQ(after.gold < before.gold, isBought) << told;
    }

    bool BeginToWear() {
        OpenPage(ZBPageData::ZBPProfilePageData(), SubPageData::PlayerItemsPageData);
        const Books books = server->Look();
        if (books.rabbits.empty())
            return false;
        // Picks by position in the multiset, so a rabbit owned twice is twice as likely.
        subject = *std::next(books.rabbits.begin(), Any(books.rabbits.size()));
        // Null if no active label has exactly this number, for example when the list has no card
        // for it on display.
        const Label* number = FindText(subject);
        if (!number)
            return false;
        Click(*number);
        // The question may open without its primary button when the rabbit is already equipped,
        // and then there is nothing to confirm.
        return IsAsked() && Sheet().PrimaryButton().Owner().IsActiveInHierarchy();
    }
    void Wear() {
        // The button is hidden if the player has already equipped the rabbit in the other game.
        if (Sheet().PrimaryButton().Owner().IsActiveInHierarchy())
            EXPECT_EQ(Answer([this] { Click(Sheet().PrimaryButton()); }), Text("Pullout/MyItems/RABBIT_EQUIPPED"));
        // Holds on both paths, whichever of the two games put the rabbit on.
        EXPECT_EQ(server->Look().worn, subject);
    }

    bool BeginToMerge() {
        constexpr size_t Needed = 3;
        OpenPage(ZBPageData::ZBPProfilePageData(), SubPageData::PlayerItemsPageData);
        // Being on the page isn't enough, as its list can be read only after loading.
        const auto isAt = [this](const PulloutPageData* page) {
            return WaitUntil([&] { return Menu().CurrentPageData() == page && !Menu().IsLoading(); });
        };
        // Asks the server and not the page, so rabbits merged away in the other game don't count.
        if (server->Look().rabbits.size() < Needed)
            return false;
        Click(Child<Button>(*Tab(), "primary"));
        EXPECT_TRUE(isAt(ZBPageData::MergeItemsPageData()));
        RunTicks(20);
        // The toggles are collected before the first click, so clicking can't disturb the walk
        // through the rows.
        std::vector<const Toggle*> cards;
        const Element& page = *Menu().Page().PageContent()->GetComponent<Element>();
        for (const CellView* row : Child<ScrollList>(page, "list").VisibleCells())
            static_cast<const ItemCollectionCell&>(*row).ForEachCard(
                [&](const NonConsumableItemCardToggle& card, auto&) { cards.push_back(&card.GetToggle()); });
        if (cards.empty()) // the player hasn't enough rabbits of the same rarity
            return false;
        for (const Toggle* card : cards) // after the first click, rabbits of another rarity can't be selected
            Click(*card);
        Click(Child<Button>(page, "merge"));
        RunTicks(20);
        // Reaching the confirmation page shows that the selection was accepted. Otherwise nothing
        // is pending, and the next turn draws another action.
        return Menu().CurrentPageData() == ZBPageData::ConfirmMergeItemsPageData();
    }
    void Merge() {
        const size_t before = server->Look().rabbits.size();
        const std::string told = Answer([this] { Click(Child<Button>(*Menu().Page().PageContent(), "confirm")); });
        const bool isMerged = told == Text("Pullout/Merge/MERGE_SUCCESSFUL");
        // A merge takes three rabbits and gives one, so 5 become 3. With any other message, for
        // example because the other game has used one of them, there must still be 5.
        EXPECT_EQ(server->Look().rabbits.size(), before - (isMerged ? 2 : 0)) << told;
        RunTicks(60);
    }

    // There is nothing to prepare, so Win does the whole action in the second turn.
    bool BeginToWin() { return true; }
    void Win() {
        (void)app->Navigator().PlayKingdomLevel("forest_1");
        // Waits for the change of scene to begin, because CanPlay may still be true for the old
        // scene.
        EXPECT_TRUE(WaitUntil([this] { return app->Transitioner().IsTransitioning(); }));
        EXPECT_TRUE(WaitUntil([this] { return CanPlay(); }));
        // A win may also finish quests, whose gold mustn't count as payment for the level. If the
        // purse grows from 1500 to 1560 and claimed quests account for 50 of that, the level
        // itself paid 10.
        const auto goldBeside = [this] { return server->Look().gold - server->GoldForQuests(); };
        const int64_t before = goldBeside();
        // Wins with the replay stored in the level's own file, so the moves must fit the level
        // that the game loads as forest_1.
        const auto shipped = ReadRecord<Level>(InProject("content/levels/01_hop_to_it.json"));
        // The last function ends the replay: the win is complete once the next level, forest_2,
        // can be played.
        EXPECT_TRUE(PlayLikeItsAuthor(
            PlayScene()->Play().Game(), *shipped->validation->replay->GetReplay(), [this] { return RunFrame(); },
            [this] { return CanPlay() && PlayScene()->LevelId() == "forest_2"; }));
        RunTicks(100); // waits until the win has been sent
        // The exchange sets the flag and returns its former value. The first paid win in either
        // game passes, and a second one fails, even if it happens in the other game.
        if (const int64_t gained = goldBeside() - before; gained != 0)
            EXPECT_FALSE(std::exchange(server->hasPaidForWin, true)) << gained;
    }

    // Opens the list of levels, picks a visible row, notes its level in subject and unfolds it.
    // Returns null if the player has no levels on display.
    LevelCell* OpenRowOfLevel() {
        OpenPage(ZBPageData::ZBPProfilePageData(), SubPageData::MyLevelsPageData);
        RunTicks(20);
        ScrollList& list = Child<ScrollList>(*Tab(), "list");
        const std::vector<CellView*> rows = list.VisibleCells();
        if (rows.empty())
            return nullptr;
        // Keeps the index and not the cell, because unfolding may replace the cell. That is why
        // CellAt is asked again after the ticks.
        const int index = rows[static_cast<size_t>(Any(rows.size()))]->dataIndex;
        subject = static_cast<LevelCell*>(list.CellAt(index))->GetLevel().id;
        // Only a closed row is clicked, as the same button would close an open one.
        if (list.CellAt(index)->cellIdentifier == LevelCell::TemplateFor(LevelCell::Display::Closed))
            Click(Child<Button>(*list.CellAt(index), "ToggleButton"));
        RunTicks(30);
        return static_cast<LevelCell*>(list.CellAt(index));
    }
    bool BeginToRename() {
        const LevelCell* row = OpenRowOfLevel();
        if (!row)
            return false;
        Click(Child<Button>(*row, "RenameButton"));
        SDL_Event event = EventOf(SDL_TEXTINPUT);
        // Random digits make a new name likely each time. They are at most ten characters, and the
        // limit leaves the last byte of the event's buffer for the terminator.
        std::to_string(random()).copy(event.text.text, sizeof event.text.text - 1);
        SDL_PushEvent(&event);
        RunTicks(3);
        return true;
    }
    void Rename() {
        // The selected object must still be the text field from the first half. If a change in the
        // other game had rebuilt the row, the typed text would be lost.
        const SceneObject* selected = Menu().GetComponent<Element>()->GetCanvas()->Selected();
        const TextField* field = selected ? selected->GetComponent<TextField>() : nullptr;
        ASSERT_TRUE(field) << "the name field must stay open while the player types";
        // Read before Return is pressed, since the field may close afterwards. It holds the
        // complete name, including any text that was there before the typed digits.
        const std::string name = field->Text();
        const std::string told = Answer([this] { PressKey(SDL_SCANCODE_RETURN); });
        const Books after = server->Look();
        const auto level = after.levels.find(subject);
        // The game may report success only if the server has this name for this level. If the
        // other game has deleted the level, the message must be a different one.
        EXPECT_EQ(told == Text("LEVEL_NAME_SAVED"), level != after.levels.end() && level->second == name) << told;
    }
    bool BeginToDelete() {
        const LevelCell* row = OpenRowOfLevel();
        if (!row)
            return false;
        Click(Child<Button>(*row, "DeleteButton"));
        return IsAsked();
    }
    // Checks the result and not a message. The first wait also succeeds if the other game has
    // already deleted the level, and the question must close in that case too.
    void Delete() {
        Click(Sheet().PrimaryButton());
        EXPECT_TRUE(WaitUntil([this] { return !server->Look().levels.contains(subject); }));
        EXPECT_TRUE(WaitUntil([this] { return !Child<DisplayPanel>(Sheet(), "sheet").IsDisplayedOrDisplaying(); }));
    }

    bool BeginToBuild() {
        const LevelCell* row = OpenRowOfLevel();
        // Edits an existing level in two of three cases, as Any(3) gives 0, 1 or 2, and otherwise
        // creates one. Without a row, it creates a level too.
        if (row && Any(3) > 0)
            Click(Child<Button>(*row, "EditButton"));
        else
            (void)app->Builder()->CreateLevel();
        EXPECT_TRUE(WaitUntil([this] { return IsBuilding(); })) << Told();
        RunTicks(20);
        return true;
    }
    void Build() {
        // Keeps the cells that have a tile with nothing on it, because earlier turns may have put
        // crates on some of them. If none is left, nothing is dragged.
        std::vector<Coordinate> free;
        for (const Coordinate cell : {Coordinate{5, 5}, {6, 5}, {7, 5}, {8, 5}, {5, 7}, {6, 7}, {7, 7}, {8, 7}}) {
            const auto& tile = Definition().TileAtCoordinate(cell);
            if (tile && tile->objects.empty())
                free.push_back(cell);
        }
        if (!free.empty())
            DragMouse(PixelOfCard("crate_wood"), PixelOf(free[static_cast<size_t>(Any(free.size()))]));
        // Noted before saving, since a successful save would clear the changes that the later
        // checks ask about.
        const bool hasChanged = Builder().Visit()->HasUnsavedChanges();
        // Saves twice if needed: the first attempt fails if the other game has saved the level.
        for (int i = 0; i < 2 && hasChanged && ToastText() != Text("LEVEL_SAVED"); ++i) {
            // The message of the first attempt must go before the second one, or it would be read
            // as the new answer.
            EXPECT_TRUE(WaitUntil([this] { return ToastText().empty(); }));
            PressKey(SDL_SCANCODE_S);
            EXPECT_TRUE(WaitUntil([this] { return !ToastText().empty(); }));
        }
        // The success message must appear if there was something to save, and must not appear
        // otherwise.
        EXPECT_EQ(ToastText() == Text("LEVEL_SAVED"), hasChanged) << ToastText();
        const Level& level = *Builder().Visit()->level;
        // The other game may have deleted the level.
        const bool hasGone = !hasChanged && !server->Look().levels.contains(level.id);
        // After a save, the server must have exactly the definition on the screen. A missing level
        // is accepted only if nothing was changed here, as a save reported as successful must not
        // vanish.
        EXPECT_TRUE(hasGone || server->HasContent(level.id, Definition().GetHashCode())) << level.name;
        (void)app->Navigator().PlayKingdomLevel(KingdomContext::Instance().GetFirstKingdomLevelId());
        // Goes back to a level, so the next action starts in a scene that can be played and not in
        // the builder.
        ASSERT_TRUE(WaitUntil([this] { return CanPlay(); })) << Question();
        RunTicks(20);
    }

    bool BeginToClaim() {
        // Adds a new gift on every such turn, so there is something to claim even if earlier gifts
        // are gone.
        server->GiveGold(10);
        OpenPage(ZBPageData::NotificationsPageData());
        return WaitUntil([this] { return FindText(Text("CLAIM")); });
    }
    void Claim() {
        // Several gifts may be waiting, and this takes the first label found. That is enough,
        // because GiveGold is called only with 10 here, so the expected amount doesn't depend on
        // which gift it is.
        const Label* claim = FindText(Text("CLAIM"));
        if (!claim)
            return; // the player has already claimed the gift in the other game
        const Books before = server->Look();
        const std::string told = Answer([&] { Click(*claim); });
        // The label can be out of date if the gift was claimed in the other game. The balance must
        // then stay the same, and the message must not promise 10 gold.
        EXPECT_EQ(server->Look().gold - before.gold, told.starts_with("Yours now: 10") ? 10 : 0) << told;
    }
};

// Play picks from this table by index, so adding, removing or reordering entries changes what a
// given seed plays. Both purchases share Buy, because they end in the same kind of question.
const std::vector<SideBySideTest::Deed> SideBySideTest::Deeds = {
    {"buys a hint", &SideBySideTest::BeginToBuyHint, &SideBySideTest::Buy},
    {"buys a rabbit", &SideBySideTest::BeginToBuyRabbit, &SideBySideTest::Buy},
    {"puts on a rabbit", &SideBySideTest::BeginToWear, &SideBySideTest::Wear},
    {"renames", &SideBySideTest::BeginToRename, &SideBySideTest::Rename},
    {"deletes", &SideBySideTest::BeginToDelete, &SideBySideTest::Delete},
    {"builds", &SideBySideTest::BeginToBuild, &SideBySideTest::Build},
    {"merges", &SideBySideTest::BeginToMerge, &SideBySideTest::Merge},
    {"wins", &SideBySideTest::BeginToWin, &SideBySideTest::Win},
    {"claims", &SideBySideTest::BeginToClaim, &SideBySideTest::Claim},
};

// WARREN_SIDE_BY_SIDE=200 plays 200 rounds, each with another seed.
TEST_F(SideBySideTest, ChangesInOneGameReachTheOther) {
    const char* setting = std::getenv("WARREN_SIDE_BY_SIDE");
    // Without the variable, one round is played. A text that isn't a number counts as 0, and then
    // no round is played.
    const unsigned seeds = setting ? static_cast<unsigned>(std::atoi(setting)) : 1;
    // Stops at the first round with a failure, so the traced seed is the one to repeat.
    for (unsigned seed = 1; seed <= seeds && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        // Locals are destroyed in reverse order: first the other player, then the server, and the
        // folder with the database last.
        const TemporaryFolder theirs;
        Server his(theirs.Path());
        random.seed(seed);
        AnotherPlayer<SideBySideTest> other;
        ASSERT_NO_FATAL_FAILURE(Enter(his, seed));
        // The offset gives the two games different choices. With seed 7, this one draws from 7 and
        // the other from 1007.
        other.Play([&](SideBySideTest& there) { there.Enter(his, seed + 1000); });
        // A generator of its own keeps the order of turns independent of how many random numbers
        // the actions use.
        std::mt19937 turns(seed);
        for (int i = 0; i < 30 && !HasFailure(); ++i) {
            SCOPED_TRACE(i);
            if (turns() % 2 == 0)
                Play();
            else
                other.Play([](SideBySideTest& there) { there.Play(); });
            // About one turn in four is followed by a check of both games, often while an action
            // is half done in one of them.
            if (turns() % 4 > 0)
                continue;
            ExpectTruth();
            other.Play([](SideBySideTest& there) { there.ExpectTruth(); });
        }
        // The fixture outlives the loop body, so its game must be closed here, before the server
        // and its folder go.
        Close();
    }
}

} // namespace
} // namespace warren
