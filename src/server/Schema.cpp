#include "server/Schema.h"

#include <iterator>

namespace warren::Schema {

namespace {

// A record is stored as its JSON. Beside it stand only the columns by which it is found or which must be unique, so a
// new member of a record needs no step here. What has been released never changes: append a step below.
constexpr const char* Tables = R"(
    -- Players: guests and accounts.
    CREATE TABLE users (
        id TEXT PRIMARY KEY,
        email TEXT UNIQUE,        -- in lower case, once it is confirmed
        password TEXT,            -- stretched
        deviceToken TEXT UNIQUE,  -- hashed; how a guest is known
        user TEXT NOT NULL,
        data TEXT NOT NULL,
        appData TEXT NOT NULL,
        memory TEXT NOT NULL,
        winsInDeletedLevels INTEGER NOT NULL DEFAULT 0,
        mailbox TEXT AS ( -- all addresses by which letters reach the same reader; many providers read over dots
            replace(substr(email, 1, instr(replace(email, '@', '+'), '+') - 1), '.', '') ||
            substr(email, instr(email, '@'))) VIRTUAL,
        goldInDeletedLevels INTEGER NOT NULL DEFAULT 0
    ) WITHOUT ROWID;
    CREATE INDEX begunAccounts ON users (user ->> 'email') WHERE email IS NULL;
    CREATE INDEX begunPasswords ON users (user ->> 'email', password) WHERE email IS NULL;
    CREATE INDEX accountsOfMailbox ON users (mailbox) WHERE mailbox IS NOT NULL;

    -- With which a player has begun his account before the one in his record. They hold until he has read a letter.
    CREATE TABLE earlierAddresses (
        email TEXT NOT NULL,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        since INTEGER NOT NULL,   -- in seconds since 1970
        password TEXT,            -- stretched for this address
        PRIMARY KEY (email, user)
    ) WITHOUT ROWID;
    CREATE INDEX earlierAddressesOfUser ON earlierAddresses (user);

    CREATE TABLE sessions (
        id TEXT PRIMARY KEY,      -- hashed
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        usedAt INTEGER NOT NULL,  -- in seconds since 1970, not to the second
        device TEXT               -- on which somebody logged in, hashed
    ) WITHOUT ROWID;
    CREATE INDEX sessionsOfUser ON sessions (user);
    CREATE INDEX sessionsByTime ON sessions (usedAt);

    CREATE TABLE devices (
        token TEXT PRIMARY KEY,   -- hashed
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        json TEXT NOT NULL
    ) WITHOUT ROWID;
    CREATE INDEX devicesOfUser ON devices (user);

    -- Where a player has given his password: there nobody else's wrong ones hold him up.
    CREATE TABLE ownDevices (
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        token TEXT NOT NULL,      -- hashed
        usedAt INTEGER NOT NULL,  -- in seconds since 1970
        PRIMARY KEY (user, token)
    ) WITHOUT ROWID;
    CREATE INDEX usersOfDevice ON ownDevices (token);

    CREATE TABLE appSessions (
        id TEXT PRIMARY KEY,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        json TEXT NOT NULL
    );
    CREATE INDEX appSessionsOfUser ON appSessions (user);

    -- The links in letters that still lead somewhere.
    CREATE TABLE letters (
        token TEXT PRIMARY KEY,   -- hashed
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        purpose TEXT NOT NULL,
        writtenAt INTEGER NOT NULL, -- in seconds since 1970
        email TEXT NOT NULL,
        house TEXT,               -- those who count as one with the reader, as in the table room
        isOwn INTEGER NOT NULL DEFAULT 0 -- the player has asked for it himself, where he is logged in
    ) WITHOUT ROWID;
    CREATE INDEX lettersOfUser ON letters (user, purpose);
    CREATE INDEX lettersOfHouse ON letters (house, writtenAt);
    CREATE INDEX lettersToAddress ON letters (email, purpose, writtenAt);

    -- To calls that mustn't be done twice, for a client that didn't get the answer and asks again.
    CREATE TABLE answers (
        number INTEGER PRIMARY KEY, -- the newest has the highest
        id TEXT NOT NULL UNIQUE,  -- hashed
        user TEXT REFERENCES users ON DELETE CASCADE, -- none for a stranger
        answeredAt INTEGER NOT NULL, -- in seconds since 1970
        json TEXT NOT NULL,
        call TEXT                 -- to what, hashed
    );
    CREATE INDEX answersOfUser ON answers (user);

    CREATE TABLE bugReports (
        number INTEGER PRIMARY KEY, -- the newest has the highest
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        createdAt TEXT NOT NULL,
        json TEXT NOT NULL,
        isWritten INTEGER NOT NULL DEFAULT 1 -- by the player, not by his game
    );
    CREATE INDEX bugReportsOfUser ON bugReports (user, isWritten);

    -- What players are searched by.
    CREATE TABLE names (
        number INTEGER PRIMARY KEY,
        user TEXT NOT NULL UNIQUE REFERENCES users ON DELETE CASCADE,
        name TEXT NOT NULL        -- in lower case
    );
    CREATE INDEX namesInOrder ON names (name);

    -- By any three letters of them.
    CREATE VIRTUAL TABLE partsOfNames USING fts5(name, content = 'names', content_rowid = 'number', tokenize = 'trigram');
    CREATE TRIGGER nameBegun AFTER INSERT ON names BEGIN
        INSERT INTO partsOfNames (rowid, name) VALUES (new.number, new.name);
    END;
    CREATE TRIGGER nameChanged AFTER UPDATE ON names BEGIN
        INSERT INTO partsOfNames (partsOfNames, rowid, name) VALUES ('delete', old.number, old.name);
        INSERT INTO partsOfNames (rowid, name) VALUES (new.number, new.name);
    END;
    CREATE TRIGGER nameEnded AFTER DELETE ON names BEGIN
        INSERT INTO partsOfNames (partsOfNames, rowid, name) VALUES ('delete', old.number, old.name);
    END;

    CREATE TABLE follows (
        follower TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        followed TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        createdAt TEXT NOT NULL,  -- ISO 8601, which sorts by time
        PRIMARY KEY (follower, followed)
    ) WITHOUT ROWID;
    CREATE INDEX followsOfFollower ON follows (follower, createdAt);
    CREATE INDEX followsOfFollowed ON follows (followed, createdAt);

    -- What players take of the disk. Guests of a network share a house; of those who were here before, and of whoever has
    -- confirmed his address, each has his own.
    CREATE TABLE room (
        user TEXT PRIMARY KEY REFERENCES users ON DELETE CASCADE,
        house TEXT NOT NULL,      -- a network, hashed, or the user
        bytes INTEGER NOT NULL,   -- that can make way
        cameAt INTEGER NOT NULL DEFAULT 0, -- in seconds since 1970
        lasting INTEGER NOT NULL DEFAULT 0 -- bytes that can't make way: it has been tried
    ) WITHOUT ROWID;
    CREATE INDEX roomOfHouse ON room (house, bytes);

    -- The sums. When the data is rescued this table is filled after the other, and finds its rows there.
    CREATE TABLE roomByHouse (
        house TEXT PRIMARY KEY,
        bytes INTEGER NOT NULL
    ) WITHOUT ROWID;
    CREATE INDEX largestHouses ON roomByHouse (bytes);
    CREATE TRIGGER roomBegun AFTER INSERT ON room BEGIN
        INSERT INTO roomByHouse SELECT new.house, 0 WHERE new.house NOT IN (SELECT house FROM roomByHouse);
        UPDATE roomByHouse SET bytes = bytes + new.bytes WHERE house = new.house;
    END;
    CREATE TRIGGER roomChanged AFTER UPDATE OF bytes ON room BEGIN
        UPDATE roomByHouse SET bytes = bytes + new.bytes - old.bytes WHERE house = new.house;
    END;
    CREATE TRIGGER roomMoved AFTER UPDATE OF house ON room BEGIN
        INSERT INTO roomByHouse SELECT new.house, 0 WHERE new.house NOT IN (SELECT house FROM roomByHouse);
        UPDATE roomByHouse SET bytes = bytes - old.bytes WHERE house = old.house;
        UPDATE roomByHouse SET bytes = bytes + new.bytes WHERE house = new.house;
    END;
    CREATE TRIGGER roomEnded AFTER DELETE ON room BEGIN
        UPDATE roomByHouse SET bytes = bytes - old.bytes WHERE house = old.house;
        DELETE FROM roomByHouse WHERE house = old.house AND NOT EXISTS (SELECT 1 FROM room WHERE house = old.house);
    END;

    -- What administrators edit, by kind: items, products, realms and so on. Beside it stands what last came with the
    -- program: an update of the program replaces what nobody has changed.
    CREATE TABLE content (
        kind TEXT NOT NULL,
        id TEXT NOT NULL,
        position INTEGER NOT NULL,
        json TEXT,                -- as administrators prepare it; absent once one has removed it
        shipped TEXT,
        published TEXT,           -- as players get it
        publishedAt TEXT,
        PRIMARY KEY (kind, id)
    ) WITHOUT ROWID;

    CREATE TABLE levels (
        id TEXT PRIMARY KEY,
        owner TEXT REFERENCES users ON DELETE CASCADE, -- none for the game's own
        sharingToken TEXT UNIQUE,
        json TEXT NOT NULL,       -- as its author sees it
        published TEXT,           -- as players get it
        shipped TEXT,
        hashVersion INTEGER NOT NULL DEFAULT 2, -- of the rules by which its hash was made
        origin TEXT,              -- the player's level of which the kingdom has this copy
        wonHash INTEGER,          -- of the content in which the hint tester has seen a player win
        goneAt INTEGER,           -- in seconds since 1970; see goneForms
        goneFrom TEXT             -- whose it was: the house or the user, as in the table room
    );
    CREATE INDEX levelsOfOwner ON levels (owner);
    CREATE INDEX levelsByHashVersion ON levels (hashVersion);
    CREATE INDEX levelsByOrigin ON levels (origin) WHERE origin IS NOT NULL;
    CREATE INDEX goneLevels ON levels (goneAt) WHERE goneAt IS NOT NULL;

    -- Content and won rounds of levels, which their records only name.
    CREATE TABLE levelTexts (
        number INTEGER PRIMARY KEY,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE DEFERRABLE INITIALLY DEFERRED,
        name TEXT NOT NULL,       -- the text, hashed
        json TEXT NOT NULL,
        UNIQUE (level, name)
    );

    -- Another number, that was never there before, after each change of what players get of the content.
    CREATE TABLE contentState (
        id INTEGER PRIMARY KEY,
        state INTEGER NOT NULL
    );
    INSERT INTO contentState VALUES (1, random());
    CREATE TRIGGER contentAdded AFTER INSERT ON content BEGIN UPDATE contentState SET state = random(); END;
    CREATE TRIGGER contentRemoved AFTER DELETE ON content BEGIN UPDATE contentState SET state = random(); END;
    CREATE TRIGGER contentPublished AFTER UPDATE OF published, position ON content BEGIN
        UPDATE contentState SET state = random();
    END;
    CREATE TRIGGER kingdomLevelAdded AFTER INSERT ON levels WHEN new.owner IS NULL AND new.published IS NOT NULL BEGIN
        UPDATE contentState SET state = random();
    END;
    CREATE TRIGGER kingdomLevelRemoved AFTER DELETE ON levels WHEN old.owner IS NULL AND old.published IS NOT NULL BEGIN
        UPDATE contentState SET state = random();
    END;
    CREATE TRIGGER kingdomLevelPublished AFTER UPDATE OF published ON levels
    WHEN new.owner IS NULL AND (old.published IS NULL) <> (new.published IS NULL) BEGIN
        UPDATE contentState SET state = random();
    END;

    -- What a player has done in a level.
    CREATE TABLE userLevelData (
        id TEXT PRIMARY KEY,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE,
        json TEXT NOT NULL,
        rating INTEGER AS (json ->> 'rating') VIRTUAL,
        visit INTEGER NOT NULL DEFAULT 0, -- to levels of others: the latest has the highest
        house TEXT,               -- as in the table room, of those whose visit counts: few of each
        openedAt INTEGER,         -- in seconds since 1970: nobody has played it for longer
        vote INTEGER AS (iif(ifnull(house, '') = '' OR json ->> 'wonAt' IS NULL, 0, ifnull(rating, 0))) VIRTUAL,
        playsWhenPaid INTEGER,    -- in a level of the kingdom: rounds ended when he last paid for a try
        UNIQUE (user, level)
    );
    CREATE INDEX userLevelDataOfLevel ON userLevelData (level);
    CREATE INDEX ratingsOfLevel ON userLevelData (level, rating);
    CREATE INDEX votersOfLevel ON userLevelData (level, house) WHERE house IS NOT NULL;

    -- The levels of players, by what others choose them, so that nobody reads them all. Kept by the triggers below.
    CREATE TABLE visitedLevels (
        level TEXT PRIMARY KEY REFERENCES levels ON DELETE CASCADE,
        owner TEXT NOT NULL,
        publishedAt TEXT,         -- absent while nobody else gets it
        tags TEXT,
        rating INTEGER NOT NULL DEFAULT 0,
        visitors INTEGER NOT NULL DEFAULT 0,
        winners INTEGER NOT NULL DEFAULT 0,
        winTime INTEGER NOT NULL DEFAULT 0, -- of all winners
        lossRate REAL AS (max(visitors - winners - 3, 0) * 1.0 / (visitors + 10)), -- a few losers tell little
        meanTime REAL AS (iif(winners > 3, winTime * 1.0 / winners, 0))
    );
    CREATE INDEX bestLevels ON visitedLevels (rating DESC) WHERE publishedAt IS NOT NULL;
    CREATE INDEX newestLevels ON visitedLevels (publishedAt DESC) WHERE publishedAt IS NOT NULL;
    CREATE INDEX hardestLevels ON visitedLevels (lossRate DESC, meanTime DESC) WHERE publishedAt IS NOT NULL;
    CREATE INDEX publishedLevels ON visitedLevels (level) WHERE publishedAt IS NOT NULL;
    CREATE INDEX visitedLevelsOfOwner ON visitedLevels (owner);
    CREATE TRIGGER levelCreated AFTER INSERT ON levels WHEN new.owner IS NOT NULL BEGIN
        INSERT INTO visitedLevels (level, owner, publishedAt, tags)
            SELECT new.id, new.owner, new.published ->> 'publishedAt', new.published ->> 'tags'
            WHERE new.id NOT IN (SELECT level FROM visitedLevels);
    END;
    CREATE TRIGGER levelPublished AFTER UPDATE OF published ON levels WHEN new.owner IS NOT NULL BEGIN
        UPDATE visitedLevels SET publishedAt = new.published ->> 'publishedAt', tags = new.published ->> 'tags'
            WHERE level = new.id;
    END;
    CREATE TRIGGER levelVisited AFTER INSERT ON userLevelData WHEN new.house IS NOT NULL BEGIN
        UPDATE visitedLevels SET rating = rating + new.vote, visitors = visitors + 1,
            winners = winners + (new.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime + ifnull(new.json ->> 'timePlayedUntilWin', 0) WHERE level = new.level;
    END;
    CREATE TRIGGER levelPlayed AFTER UPDATE OF json, house ON userLevelData
    WHEN new.house IS NOT NULL OR old.house IS NOT NULL BEGIN
        UPDATE visitedLevels SET rating = rating + new.vote - old.vote,
            visitors = visitors + (new.house IS NOT NULL) - (old.house IS NOT NULL),
            winners = winners + (new.house IS NOT NULL AND new.json ->> 'wonAt' IS NOT NULL)
                - (old.house IS NOT NULL AND old.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime + iif(new.house IS NULL, 0, ifnull(new.json ->> 'timePlayedUntilWin', 0))
                - iif(old.house IS NULL, 0, ifnull(old.json ->> 'timePlayedUntilWin', 0)) WHERE level = new.level;
    END;
    CREATE TRIGGER visitForgotten AFTER DELETE ON userLevelData WHEN old.house IS NOT NULL BEGIN
        UPDATE visitedLevels SET rating = rating - old.vote, visitors = visitors - 1,
            winners = winners - (old.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime - ifnull(old.json ->> 'timePlayedUntilWin', 0) WHERE level = old.level;
    END;

    -- Whoever has won keeps his rank when the author takes the level away, and the gold that his profile tells of.
    CREATE TRIGGER winOutlivesLevel AFTER DELETE ON userLevelData WHEN old.json ->> 'wonAt' IS NOT NULL BEGIN
        UPDATE users SET winsInDeletedLevels = winsInDeletedLevels + 1 WHERE id = old.user;
    END;
    CREATE TRIGGER goldOutlivesLevel AFTER DELETE ON userLevelData WHEN old.json ->> 'goldFoundMask' <> 0 BEGIN
        UPDATE users SET goldInDeletedLevels = goldInDeletedLevels + (old.json ->> 'goldFoundMask' & 1)
            + (old.json ->> 'goldFoundMask' >> 1 & 1) + (old.json ->> 'goldFoundMask' >> 2 & 1) WHERE id = old.user;
    END;

    -- Whoever is in a level when it goes ends his round there: his visit belongs to one that nobody owns, and that goes
    -- some days later, or with the last of those visits.
    CREATE VIEW goneForms AS -- of the levels that others have been in
    SELECT levels.id AS level, owner, 'gone.' || levels.id AS id,
        json_object('id', 'gone.' || levels.id, 'sharingToken', sharingToken,
        'objectCountByName', json(ifnull(ifnull(published, json) -> '$.objectCountByName', '{}'))) AS json,
        unixepoch() AS goneAt, ifnull((SELECT house FROM room WHERE user = owner), owner) AS goneFrom
        FROM levels WHERE owner IS NOT NULL
        AND EXISTS (SELECT 1 FROM userLevelData WHERE level = levels.id AND user <> owner);
    CREATE TRIGGER visitsOutliveLevel BEFORE DELETE ON levels WHEN old.owner IS NOT NULL BEGIN
        INSERT OR IGNORE INTO levels (id, json, goneAt, goneFrom)
            SELECT id, json, goneAt, goneFrom FROM goneForms WHERE level = old.id;
        UPDATE OR IGNORE userLevelData SET level = 'gone.' || old.id WHERE level = old.id AND user <> old.owner;
    END;
    CREATE TRIGGER goneLevelEnds AFTER DELETE ON userLevelData WHEN old.level GLOB 'gone.*' BEGIN
        DELETE FROM levels WHERE id = old.level AND goneAt IS NOT NULL
            AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE level = old.level);
    END;
    CREATE TRIGGER levelsGoBeforeOwner BEFORE DELETE ON users BEGIN
        DELETE FROM levels WHERE owner = old.id;
    END;

    -- Rounds that others can watch.
    CREATE TABLE userLevelSessions (
        number INTEGER PRIMARY KEY, -- the newest has the highest
        id TEXT NOT NULL UNIQUE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE,
        json TEXT NOT NULL,
        contentHash INTEGER       -- of the content in which they can be watched; absent without any
            AS (iif(json_array_length(json, '$.replays') > 0, json ->> 'levelDefinitionHash', NULL)) VIRTUAL,
        outcome INTEGER           -- 0 without any, 1 with some, 2 with one that was won: its quotes are escaped in there
            AS (iif(json_array_length(json, '$.replays') > 0, 1 + (instr(json, '"endResult":1') > 0), 0)) VIRTUAL,
        size INTEGER AS (length(json)) VIRTUAL
    );
    CREATE INDEX userLevelSessionsOfUser ON userLevelSessions (user);
    CREATE INDEX userLevelSessionsOfUserInLevel ON userLevelSessions (user, level, outcome);
    CREATE INDEX userLevelSessionsOfLevel ON userLevelSessions (level, contentHash, number, outcome, user, size);

    -- Sessions that failed to play back for a viewer, who doesn't get them again.
    CREATE TABLE hiddenSessions (
        session TEXT NOT NULL REFERENCES userLevelSessions (id) ON DELETE CASCADE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        PRIMARY KEY (session, user)
    ) WITHOUT ROWID;
    CREATE INDEX hiddenSessionsOfUser ON hiddenSessions (user);

    CREATE TABLE testedHints (
        level TEXT PRIMARY KEY REFERENCES levels ON DELETE CASCADE,
        definitionHash INTEGER NOT NULL -- of the content whose hint it was
    ) WITHOUT ROWID;

    -- Where a player has won in fewer moves, or with more gold, than the author.
    CREATE TABLE playersHints (
        level TEXT PRIMARY KEY REFERENCES levels ON DELETE CASCADE,
        id TEXT NOT NULL UNIQUE,
        definitionHash INTEGER NOT NULL, -- of the content in which it won
        json TEXT NOT NULL
    ) WITHOUT ROWID;

    -- Better ways that players say they have found, until the hint tester has seen them.
    CREATE TABLE untestedHints (
        number INTEGER PRIMARY KEY, -- the newest has the highest
        id TEXT NOT NULL UNIQUE,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE,
        user TEXT REFERENCES users ON DELETE CASCADE,
        definitionHash INTEGER NOT NULL,
        json TEXT NOT NULL,
        UNIQUE (level, user)
    );
    CREATE INDEX untestedHintsOfUser ON untestedHints (user);

    -- Players for whom a hint didn't play back, and who don't get it again.
    CREATE TABLE failedHints (
        hint TEXT NOT NULL REFERENCES playersHints (id) ON DELETE CASCADE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        PRIMARY KEY (hint, user)
    ) WITHOUT ROWID;
    CREATE INDEX failedHintsOfUser ON failedHints (user);

    -- Rabbits and rings, each a thing of its own. The json is what never changes about it.
    CREATE TABLE inventoryItems (
        number INTEGER PRIMARY KEY,
        id TEXT NOT NULL UNIQUE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        itemClass TEXT NOT NULL,
        rarity INTEGER NOT NULL,
        rabbit TEXT REFERENCES inventoryItems (id) ON DELETE SET NULL, -- the one that wears the ring
        price INTEGER,            -- as long as it is for sale, like the next two
        currency INTEGER,
        listedAt TEXT,            -- ISO 8601, which sorts by time
        json TEXT NOT NULL
    );
    CREATE INDEX inventoryItemsOfUser ON inventoryItems (user, rarity);
    CREATE INDEX inventoryItemsOfRabbit ON inventoryItems (rabbit) WHERE rabbit IS NOT NULL;
    CREATE INDEX inventoryItemsByPrice ON inventoryItems (price);
    CREATE INDEX inventoryItemsByRarity ON inventoryItems (rarity DESC);
    CREATE INDEX rarestForSale ON inventoryItems (rarity DESC) WHERE price IS NOT NULL;
    CREATE INDEX oldestForSale ON inventoryItems (listedAt) WHERE price IS NOT NULL;

    -- The usual rabbit, which is no item, wears rings, too.
    CREATE VIEW ownedItems AS
    SELECT inventoryItems.*, rabbit IS NOT NULL OR
           coalesce(users.data ->> '$.equippedRabbit.inventoryItemId' = inventoryItems.id, 0) OR
           coalesce(users.data ->> '$.equippedRabbit.equippedRing.inventoryItemId' = inventoryItems.id, 0) AS isEquipped
    FROM inventoryItems JOIN users ON users.id = inventoryItems.user;

    -- How many copies there have ever been of an item.
    CREATE TABLE issuedItems (
        item TEXT PRIMARY KEY,
        count INTEGER NOT NULL
    ) WITHOUT ROWID;

    -- What a player gets once he asks for it. It stays when he has, so that asking again is no fault.
    CREATE TABLE claims (
        number INTEGER PRIMARY KEY,
        id TEXT NOT NULL UNIQUE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        json TEXT NOT NULL
    );
    CREATE INDEX claimsOfUser ON claims (user);

    CREATE TABLE purchases (
        id TEXT PRIMARY KEY,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        product TEXT NOT NULL,
        price INTEGER NOT NULL,   -- as the player saw it
        currency INTEGER NOT NULL,
        isPaid INTEGER NOT NULL DEFAULT 0
    ) WITHOUT ROWID;
    CREATE INDEX purchasesOfUser ON purchases (user, product);

    CREATE TABLE giftCodes (
        code TEXT PRIMARY KEY,    -- hashed
        product TEXT NOT NULL,
        description TEXT NOT NULL,
        user TEXT                 -- who has redeemed it; stays when his account goes, or the code would be new again
    ) WITHOUT ROWID;
    CREATE INDEX redeemedGiftCodes ON giftCodes (user) WHERE user IS NOT NULL;
    CREATE INDEX openGiftCodes ON giftCodes (product) WHERE user IS NULL;

    CREATE TABLE userQuests (
        number INTEGER PRIMARY KEY,
        id TEXT NOT NULL UNIQUE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        day INTEGER NOT NULL,     -- since 1970; what was begun is carried over to later ones
        json TEXT NOT NULL,
        drawnOn INTEGER NOT NULL DEFAULT 0,
        isBegun INTEGER NOT NULL DEFAULT 0
    );
    CREATE INDEX userQuestsOfUser ON userQuests (user);

    CREATE TABLE raffleTickets (
        raffle TEXT NOT NULL,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        tickets INTEGER NOT NULL,
        PRIMARY KEY (raffle, user)
    ) WITHOUT ROWID;
    CREATE INDEX raffleTicketsOfUser ON raffleTickets (user);

    CREATE TABLE adImpressions (
        id TEXT PRIMARY KEY,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        product TEXT NOT NULL,
        isComplete INTEGER NOT NULL DEFAULT 0
    ) WITHOUT ROWID;
    CREATE INDEX adImpressionsOfUser ON adImpressions (user);

    CREATE TABLE notifications (
        number INTEGER PRIMARY KEY, -- the newest has the highest
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        type INTEGER NOT NULL,
        targetUser TEXT REFERENCES users ON DELETE CASCADE,
        isSeen INTEGER NOT NULL DEFAULT 0,
        json TEXT NOT NULL,
        subject TEXT              -- what it is about
            AS (coalesce(json ->> '$.clientData.level.id', json ->> '$.clientData.itemInfo.inventoryItemId')) VIRTUAL
    );
    CREATE INDEX notificationsOfUser ON notifications (user);
    CREATE INDEX notificationsOfTargetUser ON notifications (targetUser, type, subject);

    -- Of a new level (3) or of somebody's offer (8) only as long as others can have it.
    CREATE VIEW currentNotifications AS
    SELECT notifications.*, item.price, item.currency FROM notifications LEFT JOIN inventoryItems item
        ON type = 8 AND item.id = notifications.json ->> '$.clientData.itemInfo.inventoryItemId'
        AND item.user = targetUser
    WHERE CASE type
        WHEN 3 THEN EXISTS (SELECT 1 FROM levels WHERE published IS NOT NULL AND
                            id = notifications.json ->> '$.clientData.level.id')
        WHEN 8 THEN item.price IS NOT NULL
        ELSE 1 END;
    CREATE TRIGGER newsOfLevelEnds AFTER DELETE ON levels WHEN old.owner IS NOT NULL BEGIN
        DELETE FROM notifications WHERE targetUser = old.owner AND type = 3 AND subject = old.id;
    END;

    -- Guests of whom nothing would be lost. Who has played, built, got or begun anything may come back after years, and
    -- whoever has signed up may still read his letter.
    CREATE VIEW idleGuests AS SELECT id FROM users
        WHERE email IS NULL AND deviceToken IS NOT NULL
        AND ifnull(data ->> '$.inventory.gold', 0) + ifnull(data ->> '$.inventory.gem', 0) = 0
        AND NOT EXISTS (SELECT 1 FROM letters WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM userLevelSessions WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE user = users.id AND json ->> 'plays' > 0)
        AND NOT EXISTS (SELECT 1 FROM levels WHERE owner = users.id AND (published IS NOT NULL OR
            (SELECT total(value) FROM json_each(levels.json, '$.objectCountByName')) > 5)) -- as many as a new one has
        AND NOT EXISTS (SELECT 1 FROM inventoryItems WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM claims WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM giftCodes WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM follows WHERE follower = users.id OR followed = users.id);

    -- Of all data: tells which of two files is the older.
    CREATE TABLE copies (
        number INTEGER PRIMARY KEY
    );
)";

constexpr const char* Steps[] = {
    Tables, // the first version

    R"(
    -- An account has one address, which stands in its record. Its player can also log in with an earlier one. Whoever has
    -- signed up is no guest any more, and is no longer known by his device.
    DROP VIEW idleGuests;
    DROP INDEX begunAccounts;
    DROP INDEX begunPasswords;
    DROP INDEX accountsOfMailbox;
    ALTER TABLE users DROP COLUMN mailbox;
    ALTER TABLE users RENAME COLUMN email TO provenEmail; -- the address, once a link in an e-mail to it was opened
    UPDATE users SET deviceToken = NULL, user = json_set(user, '$.confirmedAt', strftime('%Y-%m-%dT%H:%M:%SZ', 'now'))
        WHERE password IS NOT NULL AND ifnull(user ->> 'confirmedAt', '') = '';
    CREATE INDEX accountsByEmail ON users (user ->> 'email') WHERE password IS NOT NULL;
    ALTER TABLE earlierAddresses DROP COLUMN password;
    ALTER TABLE earlierAddresses DROP COLUMN since;
    DROP INDEX lettersOfHouse;
    DROP INDEX lettersToAddress;
    ALTER TABLE letters DROP COLUMN house;
    ALTER TABLE letters DROP COLUMN isOwn;
    CREATE INDEX lettersByTime ON letters (writtenAt);
    DELETE FROM ownDevices WHERE token GLOB 'network *';

    -- Each player has a quota of his own.
    DROP TRIGGER visitsOutliveLevel;
    DROP VIEW goneForms;
    DROP TRIGGER roomBegun;
    DROP TRIGGER roomChanged;
    DROP TRIGGER roomMoved;
    DROP TRIGGER roomEnded;
    DROP TABLE roomByHouse;
    DROP INDEX roomOfHouse;
    UPDATE room SET bytes = bytes + lasting;
    ALTER TABLE room DROP COLUMN lasting;
    ALTER TABLE room DROP COLUMN house;
    INSERT OR IGNORE INTO room (user, bytes)
        SELECT id, 0 FROM users WHERE deviceToken IS NOT NULL OR password IS NOT NULL;
    CREATE INDEX newcomers ON room (cameAt) WHERE cameAt > 0; -- 0 once a guest is known to have something to lose

    -- Guests who have never won, built or owned anything.
    CREATE VIEW idleGuests AS SELECT id FROM users
        WHERE password IS NULL AND deviceToken IS NOT NULL
        AND ifnull(data ->> '$.inventory.gold', 0) + ifnull(data ->> '$.inventory.gem', 0) = 0
        AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE user = users.id AND json ->> 'wonAt' IS NOT NULL)
        AND NOT EXISTS (SELECT 1 FROM levels WHERE owner = users.id)
        AND NOT EXISTS (SELECT 1 FROM inventoryItems WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM claims WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM giftCodes WHERE user = users.id);

    ALTER TABLE levels DROP COLUMN goneFrom;
    CREATE VIEW goneForms AS -- of the levels that others have been in
    SELECT levels.id AS level, owner, 'gone.' || levels.id AS id,
        json_object('id', 'gone.' || levels.id, 'sharingToken', sharingToken,
        'objectCountByName', json(ifnull(ifnull(published, json) -> '$.objectCountByName', '{}'))) AS json,
        unixepoch() AS goneAt FROM levels WHERE owner IS NOT NULL
        AND EXISTS (SELECT 1 FROM userLevelData WHERE level = levels.id AND user <> owner);
    CREATE TRIGGER visitsOutliveLevel BEFORE DELETE ON levels WHEN old.owner IS NOT NULL BEGIN
        INSERT OR IGNORE INTO levels (id, json, goneAt) SELECT id, json, goneAt FROM goneForms WHERE level = old.id;
        UPDATE OR IGNORE userLevelData SET level = 'gone.' || old.id WHERE level = old.id AND user <> old.owner;
    END;

    -- Each player who has won a level of somebody else's has a vote there.
    DROP TRIGGER levelVisited;
    DROP TRIGGER levelPlayed;
    DROP TRIGGER visitForgotten;
    DROP INDEX votersOfLevel;
    ALTER TABLE userLevelData DROP COLUMN vote;
    ALTER TABLE userLevelData DROP COLUMN house;
    ALTER TABLE userLevelData ADD COLUMN vote INTEGER
        AS (iif(json ->> 'wonAt' IS NULL, 0, ifnull(json ->> 'rating', 0))) VIRTUAL;
    ALTER TABLE userLevelData ADD COLUMN isVisit INTEGER
        AS (ifnull(json ->> 'plays', 0) > 0 OR json ->> 'wonAt' IS NOT NULL) VIRTUAL;
    UPDATE visitedLevels SET (rating, visitors, winners, winTime) =
        (SELECT total(vote), total(isVisit), count(json ->> 'wonAt'), total(json ->> 'timePlayedUntilWin')
         FROM userLevelData WHERE level = visitedLevels.level AND user <> owner);

    CREATE TRIGGER levelVisited AFTER INSERT ON userLevelData BEGIN
        UPDATE visitedLevels SET rating = rating + new.vote, visitors = visitors + new.isVisit,
            winners = winners + (new.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime + ifnull(new.json ->> 'timePlayedUntilWin', 0)
            WHERE level = new.level AND owner <> new.user;
    END;
    CREATE TRIGGER levelPlayed AFTER UPDATE OF json ON userLevelData BEGIN
        UPDATE visitedLevels SET rating = rating + new.vote - old.vote, visitors = visitors + new.isVisit - old.isVisit,
            winners = winners + (new.json ->> 'wonAt' IS NOT NULL) - (old.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime + ifnull(new.json ->> 'timePlayedUntilWin', 0)
                - ifnull(old.json ->> 'timePlayedUntilWin', 0) WHERE level = new.level AND owner <> new.user;
    END;
    CREATE TRIGGER visitForgotten AFTER DELETE ON userLevelData BEGIN
        UPDATE visitedLevels SET rating = rating - old.vote, visitors = visitors - old.isVisit,
            winners = winners - (old.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime - ifnull(old.json ->> 'timePlayedUntilWin', 0)
            WHERE level = old.level AND owner <> old.user;
    END;
    )",
};

} // namespace

int64_t Latest() {
    return First - 1 + static_cast<int64_t>(std::size(Steps));
}

const char* StepTo(int64_t version) {
    return Steps[version - First];
}

} // namespace warren::Schema
