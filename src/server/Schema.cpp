#include "server/Schema.h"

#include <iterator>

namespace warren::Schema {

namespace {

// Records are stored as JSON. Only what queries search for, or what must be unique, has a column of its own, so a new
// member of a record needs no migration. Released migrations must not change: append a new one to `Steps`.
constexpr const char* Tables = R"(
    -- Players: guests and accounts.
    CREATE TABLE users (
        id TEXT PRIMARY KEY,
        email TEXT UNIQUE,        -- in lower case; NULL until it is confirmed
        password TEXT,            -- hashed
        deviceToken TEXT UNIQUE,  -- hashed; identifies a guest
        user TEXT NOT NULL,
        data TEXT NOT NULL,
        appData TEXT NOT NULL,
        memory TEXT NOT NULL,
        winsInDeletedLevels INTEGER NOT NULL DEFAULT 0,
        mailbox TEXT AS ( -- the same for all addresses of a mailbox: without a suffix and dots
            replace(substr(email, 1, instr(replace(email, '@', '+'), '+') - 1), '.', '') ||
            substr(email, instr(email, '@'))) VIRTUAL,
        goldInDeletedLevels INTEGER NOT NULL DEFAULT 0
    ) WITHOUT ROWID;
    CREATE INDEX begunAccounts ON users (user ->> 'email') WHERE email IS NULL;
    CREATE INDEX begunPasswords ON users (user ->> 'email', password) WHERE email IS NULL;
    CREATE INDEX accountsOfMailbox ON users (mailbox) WHERE mailbox IS NOT NULL;

    -- Addresses that the player has entered before the current one. The player can still log in with them.
    CREATE TABLE earlierAddresses (
        email TEXT NOT NULL,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        since INTEGER NOT NULL,   -- in seconds since 1970
        password TEXT,            -- hashed for this address
        PRIMARY KEY (email, user)
    ) WITHOUT ROWID;
    CREATE INDEX earlierAddressesOfUser ON earlierAddresses (user);

    CREATE TABLE sessions (
        id TEXT PRIMARY KEY,      -- hash of the cookie
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        usedAt INTEGER NOT NULL,  -- in seconds since 1970; not updated at each request
        device TEXT               -- hashed device where the session has begun
    ) WITHOUT ROWID;
    CREATE INDEX sessionsOfUser ON sessions (user);
    CREATE INDEX sessionsByTime ON sessions (usedAt);

    CREATE TABLE devices (
        token TEXT PRIMARY KEY,   -- hash of the token
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        json TEXT NOT NULL
    ) WITHOUT ROWID;
    CREATE INDEX devicesOfUser ON devices (user);

    -- Devices where a player has entered the right password. Wrong passwords from elsewhere don't lock the player out
    -- there.
    CREATE TABLE ownDevices (
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        token TEXT NOT NULL,      -- hashed device token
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

    -- Links in e-mails that are still valid.
    CREATE TABLE letters (
        token TEXT PRIMARY KEY,   -- hash of the token
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        purpose TEXT NOT NULL,
        writtenAt INTEGER NOT NULL, -- in seconds since 1970
        email TEXT NOT NULL,
        house TEXT,               -- group of accounts: see the table room
        isOwn INTEGER NOT NULL DEFAULT 0 -- the player has requested it while logged in
    ) WITHOUT ROWID;
    CREATE INDEX lettersOfUser ON letters (user, purpose);
    CREATE INDEX lettersOfHouse ON letters (house, writtenAt);
    CREATE INDEX lettersToAddress ON letters (email, purpose, writtenAt);

    -- Responses to calls that mustn't run twice, for clients that retry.
    CREATE TABLE answers (
        number INTEGER PRIMARY KEY, -- the newest row has the highest
        id TEXT NOT NULL UNIQUE,  -- hashed
        user TEXT REFERENCES users ON DELETE CASCADE, -- NULL without a login
        answeredAt INTEGER NOT NULL, -- in seconds since 1970
        json TEXT NOT NULL,
        call TEXT                 -- hash of its method and path
    );
    CREATE INDEX answersOfUser ON answers (user);

    CREATE TABLE bugReports (
        number INTEGER PRIMARY KEY, -- the newest row has the highest
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        createdAt TEXT NOT NULL,
        json TEXT NOT NULL,
        isWritten INTEGER NOT NULL DEFAULT 1 -- by the player, not automatically by the game
    );
    CREATE INDEX bugReportsOfUser ON bugReports (user, isWritten);

    -- The names by which players are searched.
    CREATE TABLE names (
        number INTEGER PRIMARY KEY,
        user TEXT NOT NULL UNIQUE REFERENCES users ON DELETE CASCADE,
        name TEXT NOT NULL        -- in lower case
    );
    CREATE INDEX namesInOrder ON names (name);

    -- Index for searching by any three characters of a name.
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

    -- Disk space that players use. The guests of a network are a group, which is called a house. Each account is a
    -- group of its own.
    CREATE TABLE room (
        user TEXT PRIMARY KEY REFERENCES users ON DELETE CASCADE,
        house TEXT NOT NULL,      -- a hashed network, or the user
        bytes INTEGER NOT NULL,   -- in records that can be deleted
        cameAt INTEGER NOT NULL DEFAULT 0, -- first login in seconds since 1970
        lasting INTEGER NOT NULL DEFAULT 0 -- bytes in records that can't be deleted
    ) WITHOUT ROWID;
    CREATE INDEX roomOfHouse ON room (house, bytes);

    -- Sums for each group. When damaged data is recovered, the triggers have already filled this table.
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

    -- Content that administrators edit: items, products, realms and so on. An update of the program only replaces what
    -- is still equal to `shipped`.
    CREATE TABLE content (
        kind TEXT NOT NULL,
        id TEXT NOT NULL,
        position INTEGER NOT NULL,
        json TEXT,                -- the administrators' draft; NULL if it was deleted
        shipped TEXT,
        published TEXT,           -- the version that players get
        publishedAt TEXT,
        PRIMARY KEY (kind, id)
    ) WITHOUT ROWID;

    CREATE TABLE levels (
        id TEXT PRIMARY KEY,
        owner TEXT REFERENCES users ON DELETE CASCADE, -- NULL for the game's own levels
        sharingToken TEXT UNIQUE,
        json TEXT NOT NULL,       -- draft, as its author sees it
        published TEXT,           -- the version that players get
        shipped TEXT,
        hashVersion INTEGER NOT NULL DEFAULT 2, -- version of the rules for computing its hash
        origin TEXT,              -- the player's level from which this kingdom level was copied
        wonHash INTEGER,          -- hash of the content in which the hint tester has seen a player win
        goneAt INTEGER,           -- time of deletion in seconds since 1970; see goneForms
        goneFrom TEXT             -- the previous owner's group: see the table room
    );
    CREATE INDEX levelsOfOwner ON levels (owner);
    CREATE INDEX levelsByHashVersion ON levels (hashVersion);
    CREATE INDEX levelsByOrigin ON levels (origin) WHERE origin IS NOT NULL;
    CREATE INDEX goneLevels ON levels (goneAt) WHERE goneAt IS NOT NULL;

    -- Content and won rounds of levels. The levels' records only have their hashes.
    CREATE TABLE levelTexts (
        number INTEGER PRIMARY KEY,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE DEFERRABLE INITIALLY DEFERRED,
        name TEXT NOT NULL,       -- hash of the text
        json TEXT NOT NULL,
        UNIQUE (level, name)
    );

    -- A random number that changes whenever published content does.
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
        visit INTEGER NOT NULL DEFAULT 0, -- in levels of others; the latest has the highest
        house TEXT,               -- group, as in the table room; NULL if the visit doesn't count
        openedAt INTEGER,         -- in seconds since 1970; the player can't have played longer
        vote INTEGER AS (iif(ifnull(house, '') = '' OR json ->> 'wonAt' IS NULL, 0, ifnull(rating, 0))) VIRTUAL,
        playsWhenPaid INTEGER,    -- in a kingdom level: rounds ended when the player last paid for a try
        UNIQUE (user, level)
    );
    CREATE INDEX userLevelDataOfLevel ON userLevelData (level);
    CREATE INDEX ratingsOfLevel ON userLevelData (level, rating);
    CREATE INDEX votersOfLevel ON userLevelData (level, house) WHERE house IS NOT NULL;

    -- What players choose levels by, so that queries needn't read the levels themselves. The triggers below update it.
    CREATE TABLE visitedLevels (
        level TEXT PRIMARY KEY REFERENCES levels ON DELETE CASCADE,
        owner TEXT NOT NULL,
        publishedAt TEXT,         -- NULL while other players can't get the level
        tags TEXT,
        rating INTEGER NOT NULL DEFAULT 0,
        visitors INTEGER NOT NULL DEFAULT 0,
        winners INTEGER NOT NULL DEFAULT 0,
        winTime INTEGER NOT NULL DEFAULT 0, -- sum of all winners
        lossRate REAL AS (max(visitors - winners - 3, 0) * 1.0 / (visitors + 10)), -- less if there are few visitors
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

    -- Players keep the wins and the gold from levels that are deleted.
    CREATE TRIGGER winOutlivesLevel AFTER DELETE ON userLevelData WHEN old.json ->> 'wonAt' IS NOT NULL BEGIN
        UPDATE users SET winsInDeletedLevels = winsInDeletedLevels + 1 WHERE id = old.user;
    END;
    CREATE TRIGGER goldOutlivesLevel AFTER DELETE ON userLevelData WHEN old.json ->> 'goldFoundMask' <> 0 BEGIN
        UPDATE users SET goldInDeletedLevels = goldInDeletedLevels + (old.json ->> 'goldFoundMask' & 1)
            + (old.json ->> 'goldFoundMask' >> 1 & 1) + (old.json ->> 'goldFoundMask' >> 2 & 1) WHERE id = old.user;
    END;

    -- Deleting a level moves other players' visits to a placeholder without an owner, so that they can finish their
    -- rounds. It is deleted after some days, or with the last visit.
    CREATE VIEW goneForms AS -- placeholders for levels that other players have visited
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

    -- Recorded rounds that others can watch.
    CREATE TABLE userLevelSessions (
        number INTEGER PRIMARY KEY, -- the newest row has the highest
        id TEXT NOT NULL UNIQUE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE,
        json TEXT NOT NULL,
        contentHash INTEGER       -- of the content in which they can be watched; NULL without rounds
            AS (iif(json_array_length(json, '$.replays') > 0, json ->> 'levelDefinitionHash', NULL)) VIRTUAL,
        outcome INTEGER           -- 0 without rounds; 1 with some; 2 if one was won (quotes in them are escaped)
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
        definitionHash INTEGER NOT NULL -- hash of the content to which the hint belongs
    ) WITHOUT ROWID;

    -- Hints by players who have won in fewer moves, or with more gold, than the author.
    CREATE TABLE playersHints (
        level TEXT PRIMARY KEY REFERENCES levels ON DELETE CASCADE,
        id TEXT NOT NULL UNIQUE,
        definitionHash INTEGER NOT NULL, -- of the content in which it won
        json TEXT NOT NULL
    ) WITHOUT ROWID;

    -- Rounds that may be better hints, until the hint tester has seen them.
    CREATE TABLE untestedHints (
        number INTEGER PRIMARY KEY, -- the newest row has the highest
        id TEXT NOT NULL UNIQUE,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE,
        user TEXT REFERENCES users ON DELETE CASCADE,
        definitionHash INTEGER NOT NULL,
        json TEXT NOT NULL,
        UNIQUE (level, user)
    );
    CREATE INDEX untestedHintsOfUser ON untestedHints (user);

    -- Players for whom a hint has failed, and who don't get it again.
    CREATE TABLE failedHints (
        hint TEXT NOT NULL REFERENCES playersHints (id) ON DELETE CASCADE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        PRIMARY KEY (hint, user)
    ) WITHOUT ROWID;
    CREATE INDEX failedHintsOfUser ON failedHints (user);

    -- Rabbits and rings, one row for each copy. The json is what never changes about it.
    CREATE TABLE inventoryItems (
        number INTEGER PRIMARY KEY,
        id TEXT NOT NULL UNIQUE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        itemClass TEXT NOT NULL,
        rarity INTEGER NOT NULL,
        rabbit TEXT REFERENCES inventoryItems (id) ON DELETE SET NULL, -- the rabbit that wears the ring
        price INTEGER,            -- NULL unless it is for sale, like the next two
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

    -- The default rabbit can wear a ring, too, although it isn't an item.
    CREATE VIEW ownedItems AS
    SELECT inventoryItems.*, rabbit IS NOT NULL OR
           coalesce(users.data ->> '$.equippedRabbit.inventoryItemId' = inventoryItems.id, 0) OR
           coalesce(users.data ->> '$.equippedRabbit.equippedRing.inventoryItemId' = inventoryItems.id, 0) AS isEquipped
    FROM inventoryItems JOIN users ON users.id = inventoryItems.user;

    -- How many copies of an item were ever made.
    CREATE TABLE issuedItems (
        item TEXT PRIMARY KEY,
        count INTEGER NOT NULL
    ) WITHOUT ROWID;

    -- Rewards that a player can claim. They are kept after that, so that a second request isn't an error.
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
        price INTEGER NOT NULL,   -- as it was shown to the player
        currency INTEGER NOT NULL,
        isPaid INTEGER NOT NULL DEFAULT 0
    ) WITHOUT ROWID;
    CREATE INDEX purchasesOfUser ON purchases (user, product);

    CREATE TABLE giftCodes (
        code TEXT PRIMARY KEY,    -- hash of the code
        product TEXT NOT NULL,
        description TEXT NOT NULL,
        user TEXT                 -- the player who has redeemed it; kept when the account is deleted
    ) WITHOUT ROWID;
    CREATE INDEX redeemedGiftCodes ON giftCodes (user) WHERE user IS NOT NULL;
    CREATE INDEX openGiftCodes ON giftCodes (product) WHERE user IS NULL;

    CREATE TABLE userQuests (
        number INTEGER PRIMARY KEY,
        id TEXT NOT NULL UNIQUE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        day INTEGER NOT NULL,     -- first day of the period, since 1970; begun quests move to the next one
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
        number INTEGER PRIMARY KEY, -- the newest row has the highest
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        type INTEGER NOT NULL,
        targetUser TEXT REFERENCES users ON DELETE CASCADE,
        isSeen INTEGER NOT NULL DEFAULT 0,
        json TEXT NOT NULL,
        subject TEXT              -- the level or item that it is about
            AS (coalesce(json ->> '$.clientData.level.id', json ->> '$.clientData.itemInfo.inventoryItemId')) VIRTUAL
    );
    CREATE INDEX notificationsOfUser ON notifications (user);
    CREATE INDEX notificationsOfTargetUser ON notifications (targetUser, type, subject);

    -- Leaves out new levels (3) and offers (8) that players can't get any more.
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

    -- Guests who would lose nothing if they were deleted. Leaves out those who have played, built or owned anything,
    -- and those who have signed up but not confirmed their address.
    CREATE VIEW idleGuests AS SELECT id FROM users
        WHERE email IS NULL AND deviceToken IS NOT NULL
        AND ifnull(data ->> '$.inventory.gold', 0) + ifnull(data ->> '$.inventory.gem', 0) = 0
        AND NOT EXISTS (SELECT 1 FROM letters WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM userLevelSessions WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE user = users.id AND json ->> 'plays' > 0)
        AND NOT EXISTS (SELECT 1 FROM levels WHERE owner = users.id AND (published IS NOT NULL OR
            (SELECT total(value) FROM json_each(levels.json, '$.objectCountByName')) > 5)) -- a new one has five objects
        AND NOT EXISTS (SELECT 1 FROM inventoryItems WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM claims WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM giftCodes WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM follows WHERE follower = users.id OR followed = users.id);

    -- The numbers of the backups. They tell which of two files is older.
    CREATE TABLE copies (
        number INTEGER PRIMARY KEY
    );
)";

// The first versions used other names than today: `room` is the disk space that a player uses, `house` a group of
// accounts, and `letters` are e-mails.
constexpr const char* Steps[] = {
    Tables, // the first version

    R"(
    -- An account has one address, the one in its record. The player can still log in with earlier ones. An account is
    -- no longer identified by its device.
    DROP VIEW idleGuests;
    DROP INDEX begunAccounts;
    DROP INDEX begunPasswords;
    DROP INDEX accountsOfMailbox;
    ALTER TABLE users DROP COLUMN mailbox;
    ALTER TABLE users RENAME COLUMN email TO provenEmail; -- NULL until a link in an e-mail to the address was opened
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

    -- Each player has a separate quota.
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
    CREATE INDEX newcomers ON room (cameAt) WHERE cameAt > 0; -- 0 if the guest is known to have something to lose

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
    CREATE VIEW goneForms AS -- placeholders for levels that other players have visited
    SELECT levels.id AS level, owner, 'gone.' || levels.id AS id,
        json_object('id', 'gone.' || levels.id, 'sharingToken', sharingToken,
        'objectCountByName', json(ifnull(ifnull(published, json) -> '$.objectCountByName', '{}'))) AS json,
        unixepoch() AS goneAt FROM levels WHERE owner IS NOT NULL
        AND EXISTS (SELECT 1 FROM userLevelData WHERE level = levels.id AND user <> owner);
    CREATE TRIGGER visitsOutliveLevel BEFORE DELETE ON levels WHEN old.owner IS NOT NULL BEGIN
        INSERT OR IGNORE INTO levels (id, json, goneAt) SELECT id, json, goneAt FROM goneForms WHERE level = old.id;
        UPDATE OR IGNORE userLevelData SET level = 'gone.' || old.id WHERE level = old.id AND user <> old.owner;
    END;

    -- Each player who has won another player's level has a vote there.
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
