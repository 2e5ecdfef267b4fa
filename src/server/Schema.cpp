#include "server/Schema.h"

namespace warren::Schema {

namespace {

// A record is stored as its JSON. Beside it stand only the columns by which it is found or which must be unique, so a
// new member of a record needs no step here. A step that has been released never changes: append another one.
constexpr const char* All[] = {
    R"(
    CREATE TABLE users (
        id TEXT PRIMARY KEY,
        email TEXT UNIQUE,        -- in lower case; a guest has none
        password TEXT,            -- stretched
        deviceToken TEXT UNIQUE,  -- hashed; how a guest is known
        user TEXT NOT NULL,
        data TEXT NOT NULL,
        appData TEXT NOT NULL,
        memory TEXT NOT NULL
    ) WITHOUT ROWID;

    CREATE TABLE sessions (
        id TEXT PRIMARY KEY,      -- hashed
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        usedAt INTEGER NOT NULL   -- in seconds since 1970, not to the second
    ) WITHOUT ROWID;
    CREATE INDEX sessionsOfUser ON sessions (user);

    CREATE TABLE devices (
        token TEXT PRIMARY KEY,   -- hashed
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        json TEXT NOT NULL
    ) WITHOUT ROWID;
    CREATE INDEX devicesOfUser ON devices (user);

    CREATE TABLE appSessions (
        id TEXT PRIMARY KEY,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        json TEXT NOT NULL
    );
    CREATE INDEX appSessionsOfUser ON appSessions (user);

    -- What administrators edit, by kind: items, products, realms and so on. Beside it stands what last came with the
    -- program: an update of the program replaces what nobody has changed.
    CREATE TABLE content (
        kind TEXT NOT NULL,
        id TEXT NOT NULL,
        position INTEGER NOT NULL,
        json TEXT,                -- absent once an administrator has removed it
        shipped TEXT,
        PRIMARY KEY (kind, id)
    ) WITHOUT ROWID;

    CREATE TABLE levels (
        id TEXT PRIMARY KEY,
        owner TEXT REFERENCES users ON DELETE CASCADE, -- none for the game's own
        sharingToken TEXT UNIQUE,
        json TEXT NOT NULL,       -- as its author sees it
        published TEXT,           -- as players get it
        shipped TEXT
    );
    CREATE INDEX levelsOfOwner ON levels (owner);

    CREATE TABLE userLevelData (
        id TEXT PRIMARY KEY,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE,
        json TEXT NOT NULL,
        UNIQUE (user, level)
    );
    CREATE INDEX userLevelDataOfLevel ON userLevelData (level);

    CREATE TABLE userLevelSessions (
        number INTEGER PRIMARY KEY, -- the newest has the highest
        id TEXT NOT NULL UNIQUE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE,
        json TEXT NOT NULL
    );
    CREATE INDEX userLevelSessionsOfUser ON userLevelSessions (user);
    CREATE INDEX userLevelSessionsOfLevel ON userLevelSessions (level);
    )",

    R"(
    CREATE TABLE follows (
        follower TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        followed TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        createdAt TEXT NOT NULL,  -- ISO 8601, which sorts by time
        PRIMARY KEY (follower, followed)
    ) WITHOUT ROWID;
    CREATE INDEX followsOfFollower ON follows (follower, createdAt);
    CREATE INDEX followsOfFollowed ON follows (followed, createdAt);

    CREATE TABLE notifications (
        number INTEGER PRIMARY KEY, -- the newest has the highest
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        type INTEGER NOT NULL,
        targetUser TEXT REFERENCES users ON DELETE CASCADE,
        isSeen INTEGER NOT NULL DEFAULT 0,
        json TEXT NOT NULL
    );
    CREATE INDEX notificationsOfUser ON notifications (user);
    CREATE INDEX notificationsOfTargetUser ON notifications (targetUser);

    CREATE TABLE bugReports (
        number INTEGER PRIMARY KEY, -- the newest has the highest
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        createdAt TEXT NOT NULL,
        json TEXT NOT NULL
    );
    CREATE INDEX bugReportsOfUser ON bugReports (user);
    )",

    R"(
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
    CREATE INDEX inventoryItemsOfUser ON inventoryItems (user);
    CREATE INDEX inventoryItemsOfRabbit ON inventoryItems (rabbit) WHERE rabbit IS NOT NULL;
    CREATE INDEX inventoryItemsForSale ON inventoryItems (price) WHERE price IS NOT NULL;

    CREATE VIEW ownedItems AS
    SELECT inventoryItems.*, rabbit IS NOT NULL OR
           coalesce(users.data ->> '$.equippedRabbit.inventoryItemId' = inventoryItems.id, 0) AS isEquipped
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
    )",

    R"(
    CREATE TABLE giftCodes (
        code TEXT PRIMARY KEY,    -- hashed
        product TEXT NOT NULL,
        description TEXT NOT NULL,
        user TEXT                 -- who has redeemed it; stays when his account goes, or the code would be new again
    ) WITHOUT ROWID;
    )",

    R"(
    CREATE TABLE userQuests (
        number INTEGER PRIMARY KEY,
        id TEXT NOT NULL UNIQUE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        day INTEGER NOT NULL,     -- that it was drawn for, since 1970
        json TEXT NOT NULL
    );
    CREATE INDEX userQuestsOfUser ON userQuests (user);
    )",

    R"(
    CREATE TABLE raffleTickets (
        raffle TEXT NOT NULL,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        tickets INTEGER NOT NULL,
        PRIMARY KEY (raffle, user)
    ) WITHOUT ROWID;
    CREATE INDEX raffleTicketsOfUser ON raffleTickets (user);
    )",

    R"(
    -- Sessions that failed to play back for a viewer, who doesn't get them again.
    CREATE TABLE hiddenSessions (
        session TEXT NOT NULL REFERENCES userLevelSessions (id) ON DELETE CASCADE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        PRIMARY KEY (session, user)
    ) WITHOUT ROWID;

    CREATE TABLE testedHints (
        level TEXT PRIMARY KEY REFERENCES levels ON DELETE CASCADE,
        definitionHash INTEGER NOT NULL -- of the content whose hint it was
    ) WITHOUT ROWID;

    -- Of the rules by which its hash was made.
    ALTER TABLE levels ADD COLUMN hashVersion INTEGER NOT NULL DEFAULT 2;
    )",

    R"(
    -- The json is what administrators prepare; this is what players get.
    ALTER TABLE content ADD COLUMN published TEXT;
    ALTER TABLE content ADD COLUMN publishedAt TEXT;
    UPDATE content SET published = json, publishedAt = '2026-01-01T00:00:00Z';

    -- The player's level of which the kingdom has this copy.
    ALTER TABLE levels ADD COLUMN origin TEXT;
    )",

    R"(
    CREATE TABLE adImpressions (
        id TEXT PRIMARY KEY,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        product TEXT NOT NULL,
        isComplete INTEGER NOT NULL DEFAULT 0
    ) WITHOUT ROWID;
    CREATE INDEX adImpressionsOfUser ON adImpressions (user);
    )",

    R"(
    -- Where a player has won in fewer moves, or with more gold, than the author.
    CREATE TABLE playersHints (
        level TEXT PRIMARY KEY REFERENCES levels ON DELETE CASCADE,
        id TEXT NOT NULL UNIQUE,
        definitionHash INTEGER NOT NULL, -- of the content in which it won
        json TEXT NOT NULL
    ) WITHOUT ROWID;
    )",

    R"(
    -- The links in letters that still lead somewhere.
    CREATE TABLE letters (
        token TEXT PRIMARY KEY,   -- hashed
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        purpose TEXT NOT NULL,
        writtenAt INTEGER NOT NULL, -- in seconds since 1970
        UNIQUE (user, purpose)
    ) WITHOUT ROWID;
    )",

    R"(
    -- Better ways that players say they have found, until the hint tester has seen them. Those of before were never
    -- tested.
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
    INSERT INTO untestedHints (id, level, definitionHash, json)
        SELECT id, level, definitionHash, json FROM playersHints;
    DELETE FROM playersHints;

    -- Players for whom a hint didn't play back, and who don't get it again.
    CREATE TABLE failedHints (
        hint TEXT NOT NULL REFERENCES playersHints (id) ON DELETE CASCADE,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        PRIMARY KEY (hint, user)
    ) WITHOUT ROWID;
    CREATE INDEX failedHintsOfUser ON failedHints (user);
    )",

    R"(
    -- A letter proves only the address that it went to. Who waits for one of before asks for another.
    DELETE FROM letters;
    ALTER TABLE letters ADD COLUMN email TEXT NOT NULL DEFAULT '';

    -- Where a player has given his password: there nobody else's wrong ones hold him up.
    CREATE TABLE ownDevices (
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        token TEXT NOT NULL,      -- hashed
        usedAt INTEGER NOT NULL,  -- in seconds since 1970
        PRIMARY KEY (user, token)
    ) WITHOUT ROWID;
    )",

    R"(
    -- Of the content in which somebody else than its author has won the level. The rounds themselves don't stay.
    ALTER TABLE levels ADD COLUMN wonHash INTEGER;
    UPDATE levels SET wonHash = published ->> 'definitionHash' WHERE published IS NOT NULL AND (
        EXISTS (SELECT 1 FROM userLevelData won WHERE won.level = levels.id AND won.user IS NOT levels.owner
                AND won.json ->> 'wonAt' >= levels.published ->> 'publishedAt'
                AND ifnull(won.json ->> 'hintUsedAt', '') = '') OR
        EXISTS (SELECT 1 FROM userLevelSessions session, json_each(session.json, '$.replays') round
                WHERE session.level = levels.id AND session.user IS NOT levels.owner
                AND session.json ->> 'levelDefinitionHash' = levels.published ->> 'definitionHash'
                AND round.value ->> 'endResult' = 1));
    )",

    R"(
    -- Content and won rounds of levels, which their records only name.
    CREATE TABLE levelTexts (
        number INTEGER PRIMARY KEY,
        level TEXT NOT NULL REFERENCES levels ON DELETE CASCADE DEFERRABLE INITIALLY DEFERRED,
        name TEXT NOT NULL,       -- the text, hashed
        json TEXT NOT NULL,
        UNIQUE (level, name)
    );

    -- Of all data: tells which of two files is the older.
    CREATE TABLE copies (
        number INTEGER PRIMARY KEY
    );

    -- Of somebody's offer (8) only as long as he makes it.
    CREATE VIEW currentNotifications AS
    SELECT notifications.*, item.price, item.currency FROM notifications LEFT JOIN inventoryItems item
        ON type = 8 AND item.id = notifications.json ->> '$.clientData.itemInfo.inventoryItemId'
        AND item.user = targetUser
    WHERE type <> 8 OR item.price IS NOT NULL;
    )",

    R"(
    -- To calls that mustn't be done twice, for a client that didn't get the answer and asks again.
    CREATE TABLE answers (
        number INTEGER PRIMARY KEY, -- the newest has the highest
        id TEXT NOT NULL UNIQUE,    -- hashed
        user TEXT REFERENCES users ON DELETE CASCADE, -- none for a stranger
        answeredAt INTEGER NOT NULL, -- in seconds since 1970
        json TEXT NOT NULL
    );
    CREATE INDEX answersOfUser ON answers (user);
    )",

    R"(
    -- The number of what there is only once.
    UPDATE inventoryItems SET json = json_set(json, '$.sourceInfo.nftTokenId', 1) WHERE rarity = 5;
    )",

    R"(
    -- What is asked for many players at once, without reading all their records.
    ALTER TABLE userLevelData ADD COLUMN rating INTEGER AS (json ->> 'rating') VIRTUAL;
    CREATE INDEX ratingsOfLevel ON userLevelData (level, rating);
    CREATE INDEX userLevelSessionsOfUserInLevel ON userLevelSessions (user, level);
    )",

    R"(
    -- Of a new level (3) or of somebody's offer (8) only as long as others can have it.
    DROP VIEW currentNotifications;
    CREATE VIEW currentNotifications AS
    SELECT notifications.*, item.price, item.currency FROM notifications LEFT JOIN inventoryItems item
        ON type = 8 AND item.id = notifications.json ->> '$.clientData.itemInfo.inventoryItemId'
        AND item.user = targetUser
    WHERE CASE type
        WHEN 3 THEN EXISTS (SELECT 1 FROM levels WHERE published IS NOT NULL AND
                            id = notifications.json ->> '$.clientData.level.id')
        WHEN 8 THEN item.price IS NOT NULL
        ELSE 1 END;
    )",

    R"(
    -- What was begun is carried over to later days.
    ALTER TABLE userQuests ADD COLUMN drawnOn INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE userQuests ADD COLUMN isBegun INTEGER NOT NULL DEFAULT 0;
    UPDATE userQuests SET drawnOn = day, isBegun = ifnull(json ->> 'completedAmount', 0) > 0;

    -- Of the player's visits to levels of others: the latest has the highest.
    ALTER TABLE userLevelData ADD COLUMN visit INTEGER NOT NULL DEFAULT 0;

    -- Now only of the content in which the hint tester has seen a player win: anybody can say that he has.
    UPDATE levels SET wonHash = NULL WHERE shipped IS NULL AND wonHash IS NOT
        (SELECT definitionHash FROM playersHints WHERE level = levels.id);

    -- The largest are looked for when there are too many.
    ALTER TABLE bugReports ADD COLUMN size INTEGER NOT NULL DEFAULT 0;
    UPDATE bugReports SET size = length(CAST(json AS BLOB));
    CREATE INDEX sizesOfBugReports ON bugReports (user, size);
    )",

    R"(
    -- The usual rabbit, which is no item, wears rings, too.
    DROP VIEW ownedItems;
    CREATE VIEW ownedItems AS
    SELECT inventoryItems.*, rabbit IS NOT NULL OR
           coalesce(users.data ->> '$.equippedRabbit.inventoryItemId' = inventoryItems.id, 0) OR
           coalesce(users.data ->> '$.equippedRabbit.equippedRing.inventoryItemId' = inventoryItems.id, 0) AS isEquipped
    FROM inventoryItems JOIN users ON users.id = inventoryItems.user;
    )",

    R"(
    -- What players take of the disk. Guests of a network share a house; of those who were here before, and of whoever has
    -- confirmed his address, each has his own.
    CREATE TABLE room (
        user TEXT PRIMARY KEY REFERENCES users ON DELETE CASCADE,
        house TEXT NOT NULL,      -- a network, hashed, or the user
        bytes INTEGER NOT NULL    -- that can make way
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

    INSERT INTO room
        SELECT user, user, sum(bytes) FROM (
            SELECT user, length(CAST(json AS BLOB)) AS bytes FROM userLevelSessions
            UNION ALL SELECT user, length(CAST(json AS BLOB)) FROM appSessions
            UNION ALL SELECT user, size FROM bugReports
            UNION ALL SELECT user, length(CAST(json AS BLOB)) FROM answers
            UNION ALL SELECT owner, length(CAST(levelTexts.json AS BLOB)) FROM levelTexts JOIN levels ON levels.id = level)
        WHERE user IS NOT NULL GROUP BY user;

    DROP INDEX sizesOfBugReports;
    ALTER TABLE bugReports DROP COLUMN size;
    )",

    R"(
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
        lossRate REAL AS (1 - winners * 1.0 / nullif(visitors, 0)),
        meanTime REAL AS (winTime * 1.0 / nullif(winners, 0))
    );
    INSERT INTO visitedLevels (level, owner, publishedAt, tags)
        SELECT id, owner, published ->> 'publishedAt', published ->> 'tags' FROM levels WHERE owner IS NOT NULL
        ORDER BY rowid;
    UPDATE visitedLevels SET rating = sum.rating, visitors = sum.visitors, winners = sum.winners, winTime = sum.winTime
        FROM (SELECT level, total(rating) AS rating, count(*) AS visitors, count(json ->> 'wonAt') AS winners,
                     total(json ->> 'timePlayedUntilWin') AS winTime
              FROM userLevelData NOT INDEXED GROUP BY level) sum WHERE sum.level = visitedLevels.level;
    CREATE INDEX bestLevels ON visitedLevels (rating DESC) WHERE publishedAt IS NOT NULL;
    CREATE INDEX newestLevels ON visitedLevels (publishedAt DESC) WHERE publishedAt IS NOT NULL;
    CREATE INDEX hardestLevels ON visitedLevels (lossRate DESC, meanTime DESC) WHERE publishedAt IS NOT NULL;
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
    CREATE TRIGGER levelVisited AFTER INSERT ON userLevelData BEGIN
        UPDATE visitedLevels SET rating = rating + ifnull(new.rating, 0), visitors = visitors + 1,
            winners = winners + (new.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime + ifnull(new.json ->> 'timePlayedUntilWin', 0) WHERE level = new.level;
    END;
    CREATE TRIGGER levelPlayed AFTER UPDATE OF json ON userLevelData BEGIN
        UPDATE visitedLevels SET rating = rating + ifnull(new.rating, 0) - ifnull(old.rating, 0),
            winners = winners + (new.json ->> 'wonAt' IS NOT NULL) - (old.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime + ifnull(new.json ->> 'timePlayedUntilWin', 0)
                - ifnull(old.json ->> 'timePlayedUntilWin', 0) WHERE level = new.level;
    END;
    CREATE TRIGGER visitForgotten AFTER DELETE ON userLevelData BEGIN
        UPDATE visitedLevels SET rating = rating - ifnull(old.rating, 0), visitors = visitors - 1,
            winners = winners - (old.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime - ifnull(old.json ->> 'timePlayedUntilWin', 0) WHERE level = old.level;
    END;

    -- What players are searched by.
    CREATE TABLE names (
        number INTEGER PRIMARY KEY,
        user TEXT NOT NULL UNIQUE REFERENCES users ON DELETE CASCADE,
        name TEXT NOT NULL        -- in lower case
    );
    CREATE INDEX namesInOrder ON names (name);
    INSERT INTO names (user, name) SELECT id, lower(user ->> 'usernameDisplay') FROM users;

    -- By any three letters of them.
    CREATE VIRTUAL TABLE partsOfNames USING fts5(name, content = 'names', content_rowid = 'number', tokenize = 'trigram');
    INSERT INTO partsOfNames (partsOfNames) VALUES ('rebuild');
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

    -- As the market shows them, and whose offers have ended.
    DROP INDEX inventoryItemsForSale;
    CREATE INDEX inventoryItemsByPrice ON inventoryItems (price);
    CREATE INDEX inventoryItemsByRarity ON inventoryItems (rarity DESC);
    CREATE INDEX rarestForSale ON inventoryItems (rarity DESC) WHERE price IS NOT NULL;
    CREATE INDEX oldestForSale ON inventoryItems (listedAt) WHERE price IS NOT NULL;
    DROP INDEX inventoryItemsOfUser;
    CREATE INDEX inventoryItemsOfUser ON inventoryItems (user, rarity);

    -- What each piece of news is about.
    ALTER TABLE notifications ADD COLUMN subject TEXT AS
        (coalesce(json ->> '$.clientData.level.id', json ->> '$.clientData.itemInfo.inventoryItemId')) VIRTUAL;
    DROP INDEX notificationsOfTargetUser;
    CREATE INDEX notificationsOfTargetUser ON notifications (targetUser, type, subject);

    CREATE INDEX hiddenSessionsOfUser ON hiddenSessions (user);
    CREATE INDEX sessionsByTime ON sessions (usedAt);
    CREATE INDEX levelsByHashVersion ON levels (hashVersion);
    CREATE INDEX levelsByOrigin ON levels (origin) WHERE origin IS NOT NULL;
    )",

    R"(
    -- An address is in its column once it is confirmed. Before that many may have begun an account with it.
    UPDATE users SET email = NULL WHERE user ->> 'confirmedAt' IS NULL;
    CREATE INDEX begunAccounts ON users (user ->> 'email') WHERE email IS NULL;

    -- A letter doesn't end the one before: anybody can ask for another.
    ALTER TABLE letters RENAME TO earlierLetters;
    CREATE TABLE letters (
        token TEXT PRIMARY KEY,     -- hashed
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        purpose TEXT NOT NULL,
        writtenAt INTEGER NOT NULL, -- in seconds since 1970
        email TEXT NOT NULL
    ) WITHOUT ROWID;
    INSERT INTO letters SELECT token, user, purpose, writtenAt, email FROM earlierLetters;
    DROP TABLE earlierLetters;
    CREATE INDEX lettersOfUser ON letters (user, purpose);
    )",

    R"(
    -- Only some votes move a level up or down: those of winners, and of few guests of a network. The house is that of such
    -- a voter, as in the table room.
    ALTER TABLE userLevelData ADD COLUMN house TEXT;
    ALTER TABLE userLevelData ADD COLUMN vote INTEGER
        AS (iif(house IS NULL OR json ->> 'wonAt' IS NULL, 0, ifnull(rating, 0))) VIRTUAL;
    DROP TRIGGER levelVisited;
    DROP TRIGGER levelPlayed;
    DROP TRIGGER visitForgotten;
    UPDATE userLevelData SET house = ifnull((SELECT house FROM room WHERE room.user = userLevelData.user), user)
        WHERE rating <> 0;
    CREATE INDEX votersOfLevel ON userLevelData (level, house) WHERE house IS NOT NULL;
    UPDATE visitedLevels SET rating =
        (SELECT total(vote) FROM userLevelData WHERE level = visitedLevels.level AND house IS NOT NULL);

    CREATE TRIGGER levelVisited AFTER INSERT ON userLevelData BEGIN
        UPDATE visitedLevels SET rating = rating + new.vote, visitors = visitors + 1,
            winners = winners + (new.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime + ifnull(new.json ->> 'timePlayedUntilWin', 0) WHERE level = new.level;
    END;
    CREATE TRIGGER levelPlayed AFTER UPDATE OF json, house ON userLevelData BEGIN
        UPDATE visitedLevels SET rating = rating + new.vote - old.vote,
            winners = winners + (new.json ->> 'wonAt' IS NOT NULL) - (old.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime + ifnull(new.json ->> 'timePlayedUntilWin', 0)
                - ifnull(old.json ->> 'timePlayedUntilWin', 0) WHERE level = new.level;
    END;
    CREATE TRIGGER visitForgotten AFTER DELETE ON userLevelData BEGIN
        UPDATE visitedLevels SET rating = rating - old.vote, visitors = visitors - 1,
            winners = winners - (old.json ->> 'wonAt' IS NOT NULL),
            winTime = winTime - ifnull(old.json ->> 'timePlayedUntilWin', 0) WHERE level = old.level;
    END;
    )",

    R"(
    -- Guests of whom nothing would be lost. Who has played, built, got or begun anything may come back after years, and
    -- whoever has signed up may still read his letter.
    CREATE VIEW idleGuests AS SELECT id FROM users
        WHERE email IS NULL AND deviceToken IS NOT NULL
        AND NOT EXISTS (SELECT 1 FROM letters WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE user = users.id AND json ->> 'plays' > 0)
        AND NOT EXISTS (SELECT 1 FROM levels WHERE owner = users.id AND (published IS NOT NULL OR
            (SELECT total(value) FROM json_each(json, '$.objectCountByName')) > 5)) -- as many as a new one has
        AND NOT EXISTS (SELECT 1 FROM inventoryItems WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM claims WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM follows WHERE follower = users.id OR followed = users.id);
    )",

    R"(
    -- In seconds since 1970: nobody has played a level for longer than he has known it. Absent for those of before.
    ALTER TABLE userLevelData ADD COLUMN openedAt INTEGER;
    )",

    R"(
    -- All addresses by which letters reach the same reader. Accounts that have it in common share a house, and so does a
    -- new account with the network that it was made in.
    ALTER TABLE users ADD COLUMN mailbox TEXT AS (iif(instr(email, '+') BETWEEN 2 AND instr(email, '@'),
        substr(email, 1, instr(email, '+') - 1) || substr(email, instr(email, '@')), email)) VIRTUAL;
    CREATE INDEX accountsOfMailbox ON users (mailbox) WHERE mailbox IS NOT NULL;

    -- Visits and wins count as votes do: those of few of a house. What there was before counts as it did, also the visits
    -- of those whose votes didn't: their house is empty.
    DROP TRIGGER levelVisited;
    DROP TRIGGER levelPlayed;
    DROP TRIGGER visitForgotten;
    ALTER TABLE userLevelData DROP COLUMN vote;
    ALTER TABLE userLevelData ADD COLUMN vote INTEGER
        AS (iif(ifnull(house, '') = '' OR json ->> 'wonAt' IS NULL, 0, ifnull(rating, 0))) VIRTUAL;
    UPDATE userLevelData SET house = iif(rating <> 0 AND json ->> 'wonAt' IS NOT NULL, '',
            ifnull((SELECT house FROM room WHERE room.user = userLevelData.user), user))
        WHERE house IS NULL AND json ->> 'plays' > 0
        AND EXISTS (SELECT 1 FROM visitedLevels WHERE level = userLevelData.level AND owner <> userLevelData.user);
    UPDATE visitedLevels SET (visitors, winners, winTime) =
        (SELECT count(*), count(json ->> 'wonAt'), total(json ->> 'timePlayedUntilWin')
         FROM userLevelData WHERE level = visitedLevels.level AND house IS NOT NULL);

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

    -- Three who have lost may be one who wants a level to seem hard, and few tell little.
    DROP INDEX hardestLevels;
    ALTER TABLE visitedLevels DROP COLUMN lossRate;
    ALTER TABLE visitedLevels DROP COLUMN meanTime;
    ALTER TABLE visitedLevels ADD COLUMN lossRate REAL AS (max(visitors - winners - 3, 0) * 1.0 / (visitors + 10));
    ALTER TABLE visitedLevels ADD COLUMN meanTime REAL AS (iif(winners > 3, winTime * 1.0 / winners, 0));
    CREATE INDEX hardestLevels ON visitedLevels (lossRate DESC, meanTime DESC) WHERE publishedAt IS NOT NULL;
    )",

    R"(
    -- In seconds since 1970: what guests leave who never come back may go. 0 for those of before.
    ALTER TABLE room ADD COLUMN cameAt INTEGER NOT NULL DEFAULT 0;
    )",

    R"(
    -- Those who count as one with the reader, as in the table room.
    ALTER TABLE letters ADD COLUMN house TEXT;
    CREATE INDEX lettersOfHouse ON letters (house, writtenAt);
    )",

    R"(
    -- To what, hashed. Absent where any call with that id gets it.
    ALTER TABLE answers ADD COLUMN call TEXT;
    )",

    R"(
    -- Beside the bytes that may make way those that can't: it has been tried.
    ALTER TABLE room ADD COLUMN lasting INTEGER NOT NULL DEFAULT 0;
    UPDATE room SET lasting = max(ifnull((SELECT sum(length(CAST(levelTexts.json AS BLOB))) FROM levels
        JOIN levelTexts ON level = levels.id WHERE owner = room.user), 0) - bytes, 0);
    )",

    R"(
    -- On which somebody logged in, hashed. Absent for those of before.
    ALTER TABLE sessions ADD COLUMN device TEXT;
    )",

    R"(
    -- Whoever has won keeps his rank when the author takes the level away.
    ALTER TABLE users ADD COLUMN winsInDeletedLevels INTEGER NOT NULL DEFAULT 0;
    CREATE TRIGGER winOutlivesLevel AFTER DELETE ON userLevelData WHEN old.json ->> 'wonAt' IS NOT NULL BEGIN
        UPDATE users SET winsInDeletedLevels = winsInDeletedLevels + 1 WHERE id = old.user;
    END;
    )",

    R"(
    -- Many providers read over dots, too.
    DROP INDEX accountsOfMailbox;
    ALTER TABLE users DROP COLUMN mailbox;
    ALTER TABLE users ADD COLUMN mailbox TEXT AS (
        replace(substr(email, 1, instr(replace(email, '@', '+'), '+') - 1), '.', '') || substr(email, instr(email, '@'))
        ) VIRTUAL;
    CREATE INDEX accountsOfMailbox ON users (mailbox) WHERE mailbox IS NOT NULL;
    )",

    R"(
    -- As before, but levels that were only built count, and so does a gift.
    CREATE INDEX redeemedGiftCodes ON giftCodes (user) WHERE user IS NOT NULL;
    DROP VIEW idleGuests;
    CREATE VIEW idleGuests AS SELECT id FROM users
        WHERE email IS NULL AND deviceToken IS NOT NULL
        AND NOT EXISTS (SELECT 1 FROM letters WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE user = users.id AND json ->> 'plays' > 0)
        AND NOT EXISTS (SELECT 1 FROM levels WHERE owner = users.id AND (published IS NOT NULL OR
            (SELECT total(value) FROM json_each(levels.json, '$.objectCountByName')) > 5)) -- as many as a new one has
        AND NOT EXISTS (SELECT 1 FROM inventoryItems WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM claims WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM giftCodes WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM follows WHERE follower = users.id OR followed = users.id);
    )",

    R"(
    CREATE INDEX publishedLevels ON visitedLevels (level) WHERE publishedAt IS NOT NULL;
    )",

    R"(
    CREATE INDEX usersOfDevice ON ownDevices (token);
    )",

    R"(
    -- Whoever is in a level when it goes ends his round there: his visit belongs to one that nobody owns, and that goes
    -- some days later.
    ALTER TABLE levels ADD COLUMN goneAt INTEGER; -- in seconds since 1970
    CREATE INDEX goneLevels ON levels (goneAt) WHERE goneAt IS NOT NULL;
    CREATE TRIGGER visitsOutliveLevel BEFORE DELETE ON levels WHEN old.owner IS NOT NULL
    AND EXISTS (SELECT 1 FROM userLevelData WHERE level = old.id AND user <> old.owner) BEGIN
        INSERT OR IGNORE INTO levels (id, json, goneAt) VALUES ('gone.' || old.id, json_object('id', 'gone.' || old.id,
            'sharingToken', old.sharingToken,
            'objectCountByName', json(ifnull(ifnull(old.published, old.json) -> '$.objectCountByName', '{}'))),
            unixepoch());
        UPDATE OR IGNORE userLevelData SET level = 'gone.' || old.id WHERE level = old.id AND user <> old.owner;
    END;

    -- In a level of the kingdom: so many rounds the player had ended when he last paid for a try.
    ALTER TABLE userLevelData ADD COLUMN playsWhenPaid INTEGER;

    -- Codes for what there is only so often.
    CREATE INDEX openGiftCodes ON giftCodes (product) WHERE user IS NULL;
    )",

    R"(
    -- Whether the player has asked for it himself, where he is logged in.
    ALTER TABLE letters ADD COLUMN isOwn INTEGER NOT NULL DEFAULT 0;

    -- As before, but whoever has earned something in another way than by playing is no idle guest either.
    DROP VIEW idleGuests;
    CREATE VIEW idleGuests AS SELECT id FROM users
        WHERE email IS NULL AND deviceToken IS NOT NULL
        AND ifnull(data ->> '$.inventory.gold', 0) + ifnull(data ->> '$.inventory.gem', 0) = 0
        AND NOT EXISTS (SELECT 1 FROM letters WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE user = users.id AND json ->> 'plays' > 0)
        AND NOT EXISTS (SELECT 1 FROM levels WHERE owner = users.id AND (published IS NOT NULL OR
            (SELECT total(value) FROM json_each(levels.json, '$.objectCountByName')) > 5)) -- as many as a new one has
        AND NOT EXISTS (SELECT 1 FROM inventoryItems WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM claims WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM giftCodes WHERE user = users.id)
        AND NOT EXISTS (SELECT 1 FROM follows WHERE follower = users.id OR followed = users.id);
    )",

    R"(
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
    )",

    R"(
    -- Of a visit to a level: the content in which its rounds can be watched, absent without any; and whether there are
    -- none (0), some (1), or one that was won (2). A round lies in the record as a text, whose own quotes are escaped.
    ALTER TABLE userLevelSessions ADD COLUMN contentHash INTEGER
        AS (iif(json_array_length(json, '$.replays') > 0, json ->> 'levelDefinitionHash', NULL)) VIRTUAL;
    ALTER TABLE userLevelSessions ADD COLUMN outcome INTEGER
        AS (iif(json_array_length(json, '$.replays') > 0, 1 + (instr(json, '"endResult":1') > 0), 0)) VIRTUAL;
    DROP INDEX userLevelSessionsOfUserInLevel;
    CREATE INDEX userLevelSessionsOfUserInLevel ON userLevelSessions (user, level, outcome);
    DROP INDEX userLevelSessionsOfLevel;
    CREATE INDEX userLevelSessionsOfLevel ON userLevelSessions (level, contentHash);

    -- By the player, not by his game.
    ALTER TABLE bugReports ADD COLUMN isWritten INTEGER NOT NULL DEFAULT 1;
    DROP INDEX bugReportsOfUser;
    CREATE INDEX bugReportsOfUser ON bugReports (user, isWritten);
    )",

    R"(
    -- With which a player has begun his account before the one in his record. They hold until he has read a letter.
    CREATE TABLE earlierAddresses (
        email TEXT NOT NULL,
        user TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
        since INTEGER NOT NULL,   -- in seconds since 1970
        password TEXT,            -- stretched for this address
        PRIMARY KEY (email, user)
    ) WITHOUT ROWID;
    CREATE INDEX earlierAddressesOfUser ON earlierAddresses (user);
    )",

    R"(
    -- What decides which rounds of a level are read: one may have a megabyte, and thousands may lie there.
    ALTER TABLE userLevelSessions ADD COLUMN size INTEGER AS (length(json)) VIRTUAL;
    DROP INDEX userLevelSessionsOfLevel;
    CREATE INDEX userLevelSessionsOfLevel ON userLevelSessions (level, contentHash, number, outcome, user, size);
    )",

    R"(
    -- A level that is gone is there for who was in it: without him it would take room that is nobody's.
    CREATE TRIGGER goneLevelEnds AFTER DELETE ON userLevelData WHEN old.level GLOB 'gone.*' BEGIN
        DELETE FROM levels WHERE id = old.level AND goneAt IS NOT NULL
            AND NOT EXISTS (SELECT 1 FROM userLevelData WHERE level = old.level);
    END;
    )",

    R"(
    CREATE INDEX lettersToAddress ON letters (email, purpose, writtenAt);
    CREATE INDEX begunPasswords ON users (user ->> 'email', password) WHERE email IS NULL;
    )",

    R"(
    -- As before, and whose it was: the house or the user, as in the table room.
    ALTER TABLE levels ADD COLUMN goneFrom TEXT;
    DROP TRIGGER visitsOutliveLevel;
    CREATE TRIGGER visitsOutliveLevel BEFORE DELETE ON levels WHEN old.owner IS NOT NULL
    AND EXISTS (SELECT 1 FROM userLevelData WHERE level = old.id AND user <> old.owner) BEGIN
        INSERT OR IGNORE INTO levels (id, json, goneAt, goneFrom) VALUES ('gone.' || old.id,
            json_object('id', 'gone.' || old.id, 'sharingToken', old.sharingToken,
            'objectCountByName', json(ifnull(ifnull(old.published, old.json) -> '$.objectCountByName', '{}'))),
            unixepoch(), ifnull((SELECT house FROM room WHERE user = old.owner), old.owner));
        UPDATE OR IGNORE userLevelData SET level = 'gone.' || old.id WHERE level = old.id AND user <> old.owner;
    END;
    CREATE TRIGGER levelsGoBeforeOwner BEFORE DELETE ON users BEGIN
        DELETE FROM levels WHERE owner = old.id;
    END;
    )",

    R"(
    -- Others can watch the rounds of whoever has left before his play was counted.
    DROP VIEW idleGuests;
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
    )",

    R"(
    -- Some data has the view and the last trigger already.
    DROP VIEW IF EXISTS goneForms;
    CREATE VIEW goneForms AS -- of the levels that others have been in
    SELECT levels.id AS level, owner, 'gone.' || levels.id AS id,
        json_object('id', 'gone.' || levels.id, 'sharingToken', sharingToken,
        'objectCountByName', json(ifnull(ifnull(published, json) -> '$.objectCountByName', '{}'))) AS json,
        unixepoch() AS goneAt, ifnull((SELECT house FROM room WHERE user = owner), owner) AS goneFrom
        FROM levels WHERE owner IS NOT NULL
        AND EXISTS (SELECT 1 FROM userLevelData WHERE level = levels.id AND user <> owner);
    DROP TRIGGER visitsOutliveLevel;
    CREATE TRIGGER visitsOutliveLevel BEFORE DELETE ON levels WHEN old.owner IS NOT NULL BEGIN
        INSERT OR IGNORE INTO levels (id, json, goneAt, goneFrom)
            SELECT id, json, goneAt, goneFrom FROM goneForms WHERE level = old.id;
        UPDATE OR IGNORE userLevelData SET level = 'gone.' || old.id WHERE level = old.id AND user <> old.owner;
    END;

    -- Each of thousands of followers has some.
    CREATE TRIGGER IF NOT EXISTS newsOfLevelEnds AFTER DELETE ON levels WHEN old.owner IS NOT NULL BEGIN
        DELETE FROM notifications WHERE targetUser = old.owner AND type = 3 AND subject = old.id;
    END;
    )",

    R"(
    -- His profile tells how much gold he has found, wherever it lay.
    ALTER TABLE users ADD COLUMN goldInDeletedLevels INTEGER NOT NULL DEFAULT 0;
    CREATE TRIGGER goldOutlivesLevel AFTER DELETE ON userLevelData WHEN old.json ->> 'goldFoundMask' <> 0 BEGIN
        UPDATE users SET goldInDeletedLevels = goldInDeletedLevels + (old.json ->> 'goldFoundMask' & 1)
            + (old.json ->> 'goldFoundMask' >> 1 & 1) + (old.json ->> 'goldFoundMask' >> 2 & 1) WHERE id = old.user;
    END;
    )",
};

} // namespace

std::span<const char* const> Steps() {
    return All;
}

} // namespace warren::Schema
