-- Gives the player items, won levels, sales and friends, so that `pages` can draw pages that are full:
--     pages --data tools/pages/full.sql 380x736 en,de sheet.png zbp_profile_page notifications_page

CREATE TEMP TABLE me AS SELECT id FROM users WHERE deviceToken IS NOT NULL;

WITH RECURSIVE numbers(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM numbers WHERE i < 2000),
     things AS (SELECT json ->> 'itemClass' AS itemClass, row_number() OVER (PARTITION BY json ->> 'itemClass' ORDER BY position) AS place,
                       count(*) OVER (PARTITION BY json ->> 'itemClass') AS count, json
                FROM content WHERE kind = 'item' AND json ->> 'rarity' < 5)
INSERT INTO inventoryItems (id, user, itemClass, rarity, price, currency, listedAt, json)
SELECT 'item' || itemClass || i, me.id, itemClass, json ->> 'rarity',
       iif(i % 9 = 4, 120, NULL), iif(i % 9 = 4, 3, NULL), iif(i % 9 = 4, strftime('%Y-%m-%dT%H:%M:%SZ'), NULL),
       json_object('itemClass', itemClass, 'initialUses', 1, 'storeProduct', json ->> 'storeProduct', 'sourceInfo',
                   json_object('skinName', json ->> 'skinName', 'displayName', json ->> 'displayName',
                               'rarity', json ->> 'rarity', 'numberId', i))
FROM numbers JOIN things ON place = 1 + i % count JOIN me
WHERE itemClass = 'rabbit' OR i <= 30;

UPDATE inventoryItems SET rabbit = 'itemrabbit11' WHERE id = 'itemring4';
UPDATE inventoryItems SET rabbit = 'itemrabbit10' WHERE id = 'itemring6';

WITH friends(name, skin) AS (VALUES ('Ada', 'merlin'), ('Björn', 'captain'), ('Chloé', 'ember'), ('daisy_the_digger', 'nimbus'),
                                    ('Емеля', 'buzz'), ('ふわふわ', 'snowdrop'), ('ยักษ์เล็ก', 'luna'))
INSERT INTO users (id, user, data, appData, memory)
SELECT 'friend_' || name,
       json_set(user, '$.id', 'friend_' || name, '$.username', name, '$.usernameDisplay', name, '$.confirmedAt', '2026-01-01T00:00:00Z'),
       json_set(data, '$.equippedRabbit', json_object('itemClass', 'rabbit', 'skinName', skin)), appData, memory
FROM friends JOIN users JOIN me ON me.id = users.id;

INSERT INTO issuedItems (item, count) VALUES ('rabbit_bolt', 1);
INSERT INTO inventoryItems (id, user, itemClass, rarity, json)
VALUES ('the_only_bolt', 'friend_Ada', 'rabbit', 5,
        json_object('itemClass', 'rabbit', 'initialUses', 1, 'storeProduct', 'rabbit_bolt', 'sourceInfo',
                    json_object('skinName', 'bolt', 'displayName', 'Bolt', 'rarity', 5, 'numberId', 1, 'nftTokenId', 1)));

INSERT INTO follows SELECT users.id, me.id, '2026-12-2' || length(users.id) % 10 || 'T10:00:00Z' FROM users JOIN me ON users.id <> me.id;
INSERT INTO follows SELECT me.id, users.id, '2026-12-20T10:00:00Z' FROM users JOIN me ON users.id <> me.id WHERE users.id > 'friend_C';

UPDATE users SET data = json_set(data, '$.itemsCount', 2030, '$.followersCount', 7, '$.followingCount', 5, '$.inventory.gold', 1234, '$.inventory.gem', 56,
                                 '$.equippedRabbit', json_object('itemClass', 'rabbit', 'skinName', 'luna', 'numberId', 10, 'inventoryItemId', 'itemrabbit10',
                                     'equippedRing', json_object('itemClass', 'ring', 'skinName', 'stardust')))
WHERE id IN (SELECT id FROM me);

INSERT INTO userLevelData (id, user, level, json)
SELECT 'mine_' || levels.id, me.id, levels.id, json_object('id', 'mine_' || levels.id, 'plays', 2, 'goldFoundMask', levels.rowid % 8)
FROM levels JOIN me WHERE published IS NOT NULL AND owner IS NOT NULL;

-- Records that already exist keep their ids, because the running game knows them.
INSERT INTO userLevelData (id, user, level, json)
SELECT 'won_' || level.value, me.id, level.value, json_object('id', 'won_' || level.value, 'plays', 3, 'wonAt', '2026-12-20T10:00:00Z',
                                                              'goldFoundMask', iif(level.key % 3 = 2, 3, 7))
FROM me JOIN content JOIN json_each(content.published, '$.levels') AS level
WHERE kind = 'levelPack' AND (content.id LIKE 'forest%' OR content.id = 'hell_pack_1')
ON CONFLICT (user, level) DO UPDATE SET json = json_set(excluded.json, '$.id', id);

INSERT INTO claims (id, user, json)
SELECT 'sold', id, json_object('id', 'sold', 'user', id, 'itemClass', 'gold', 'initialUses', 108, 'claimableUses', 108, 'itemInfo',
                               json_object('itemClass', 'rabbit', 'skinName', 'captain', 'numberId', 3)) FROM me;
INSERT INTO claims (id, user, json)
SELECT id || '.level.4.gold', id, json_object('id', id || '.level.4.gold', 'user', id, 'itemClass', 'gold', 'initialUses', 25, 'claimableUses', 25,
                                              'levelReached', 4) FROM me;
INSERT INTO notifications (user, type, targetUser, json)
SELECT me.id, type, friend, json_object('createdAt', time, 'targetUser', friend, 'type', type, 'clientData', json(about))
FROM me JOIN (
    SELECT 0 AS type, 'friend_ふわふわ' AS friend, '2026-12-24T18:00:00Z' AS time, '{}' AS about
    UNION ALL SELECT 7, NULL, '2026-12-24T20:00:00Z', '{"itemInfo": {"itemClass": "ring", "skinName": "melody", "numberId": 8}}'
    UNION ALL SELECT 0, 'friend_Ada', '2026-12-25T08:00:00Z', '{}'
    UNION ALL SELECT 8, 'friend_daisy_the_digger', '2026-12-25T09:00:00Z', '{"itemInfo": {"itemClass": "rabbit", "skinName": "nimbus", "numberId": 12}}');

INSERT OR REPLACE INTO content (kind, id, position, json, published)
SELECT 'raffle', 'winter', 0, raffle, raffle FROM (
    SELECT json_object('endAt', strftime('%Y-%m-%dT%H:%M:%SZ', 'now', '+2 days'), 'prizes', json_array(json_object('inventoryItem',
           json_object('itemClass', 'rabbit', 'sourceInfo', json_object('skinName', 'aurelia'))))) AS raffle);

-- Makes the player the author of levels that ship with the game.
UPDATE levels SET owner = (SELECT id FROM me) WHERE owner = 'juniper';
UPDATE levels SET published = NULL WHERE id IN (SELECT levels.id FROM levels JOIN me ON owner = me.id LIMIT 1);
INSERT INTO notifications (user, type, json)
SELECT me.id, 14, json_object('createdAt', '2026-12-25T09:00:00Z', 'type', 14, 'clientData', json_object('level', json_object('id', levels.id)))
FROM me JOIN levels ON owner = me.id WHERE published IS NULL;
UPDATE users SET appData = json_set(appData, '$.publishedLevelsCount', (SELECT count(*) FROM levels WHERE owner = users.id)) WHERE id IN (SELECT id FROM me);
