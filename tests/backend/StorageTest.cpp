/*
 * Tests what is kept on disk, from the cipher, Base64 and the encrypted log up to files, levels
 * and the cache of HTTP responses. The tests of StorageTest run with DataFolder pointed at a
 * temporary folder, so they don't touch real data. Logger's settings, DataFolder's override and
 * HttpCache::Instance are shared by the whole process, so a test that changes them has to mind
 * what it finds and leaves behind.
 */
#include "backend/AppConfig.h"
#include "backend/Base64.h"
#include "backend/FileManager.h"
#include "backend/HttpCache.h"
#include "backend/HttpCacheFile.h"
#include "backend/LevelFileManager.h"
#include "backend/Rijndael256.h"
#include "backend/Worker.h"
#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/TemporaryFolder.h"
#include "level/Price.h"

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

namespace warren {
namespace {

// Two digits make one byte, so "2b7e" gives 0x2b and 0x7e. The number of digits must be even,
// because a single last digit would become a byte of its own.
std::string FromHex(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 2)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

TEST(RijndaelTest, KnownAnswer) {
    Rijndael256::Block key;
    // The copy doesn't check the size of the key, so the text must not give more bytes than a
    // block has. Its 64 digits give 32 bytes.
    std::ranges::copy(FromHex("2b7e151628aed2a6abf7158809cf4f3c762e7160f38b4da56a784d9045190cfe"), key.begin());
    const std::string plain = FromHex("3243f6a8885a308d313198a2e03707344a4093822299f31d0082efa98ec4e6c8");
    const Rijndael256 cipher(key);
    std::string text = plain;
    // Encrypt and Decrypt work in place: text holds the encrypted bytes after this call and the
    // plain ones again after Decrypt.
    cipher.Encrypt(text, {});
    EXPECT_EQ(text, FromHex("a49406115dfb30a40418aafa4869b7c6a886ff31602a7dd19c889dc64f7e4e7a"));
    cipher.Decrypt(text, {});
    EXPECT_EQ(text, plain);
}

// A wrong key is only noticed if the padding is invalid, and one in 256 wrong keys gives valid padding by chance. So
// the test decrypts a fixed text instead of one with a random salt.
TEST(EncryptionTest, DecryptsAKnownTextOnlyWithItsKey) {
    const std::string sealed = "AAECAwQFBgcICQoLDA0ODxAREhMUFRYXGBkaGxwdHh8gISIjJCUmJygpKissLS4vMDEyMzQ1Njc4OTo7PD0+"
                               "P7qnxsszD/5vFSXfuGGe9H0c4zyH"
                               "2IOu3HGYsKKLExfQ";
    EXPECT_EQ(*Encryption::Decrypt(sealed, "0123456789abcdef0123456789ABCDEF"), R"({"a":1})");
    EXPECT_FALSE(Encryption::Decrypt(sealed, "other"));
}

TEST(EncryptionTest, DecryptsItsOwnOutputAndRejectsDamage) {
    // 31, 32 and 33 lie around the block of 32 bytes, where the amount of padding changes.
    for (const size_t length : {0, 1, 31, 32, 33, 1000}) {
        const std::string plain(length, 'x');
        const std::string sealed = Encryption::Encrypt(plain, "key");
        EXPECT_EQ(sealed.size(), Encryption::EncryptedLength(length));
        // A line end after the sealed text must not prevent decryption.
        EXPECT_EQ(*Encryption::Decrypt(sealed + "\r\n", "key"), plain);
    }
    const std::string one = Encryption::Encrypt("a");
    // The random salt makes two encryptions of one text differ, so sealed texts can't be compared
    // to find out whether their contents are equal.
    EXPECT_NE(one, Encryption::Encrypt("a"));
    // Four characters of Base64 are three bytes, so the rest still decodes, but to three bytes too
    // few.
    EXPECT_FALSE(Encryption::Decrypt(one.substr(4)));
    EXPECT_FALSE(Encryption::Decrypt("no Base64!"));
}

TEST(EncryptionTest, TheLogIsReadableWithItsKeyOnly) {
    Encryption::SetUpLog();
    Logger::Settings& settings = Logger::GetSettings();
    settings.enableEncryption = true;
    Logger::Info("Test", "hidden");
    // Takes the newest entry, so nothing else may be logged between Info and this line.
    const std::string line = Logger::GetPopulatedLogEntries().back().message;
    settings.enableEncryption = false;
    EXPECT_FALSE(line.find("hidden") != line.npos);
    EXPECT_EQ(Logger::DecryptLogMessage(line), "info: [Test] hidden");
    // The settings belong to the whole process. Without the reset, later tests would log with the
    // ones of this test.
    settings = {};
}

TEST(Base64Test, EncodesAndRejectsInvalidText) {
    EXPECT_EQ(Base64::Encode("any carnal pleas"), "YW55IGNhcm5hbCBwbGVhcw==");
    EXPECT_EQ(Base64::Decode("YW55IGNhcm5hbCBwbGVhcw=="), "any carnal pleas");
    // The wrong texts have a length that isn't a multiple of four, too much padding, or a '-',
    // which belongs to the URL variant of Base64.
    for (const char* wrong : {"YW5", "YW5=5", "Y===", "Y", "YW55=", "YW-5"})
        EXPECT_FALSE(Base64::Decode(wrong)) << wrong;
}

// The folder is declared before the file because the path is built from it. The destructor's body
// runs before the members are destroyed, so the override ends while the folder still exists.
struct StorageTest : testing::Test {
    TemporaryFolder folder;
    std::filesystem::path file = folder.Path() / "device";

    StorageTest() { DataFolder::Override(folder.Path()); }
    ~StorageTest() override { DataFolder::Override({}); }

    // Gives nothing if the file can't be loaded, so a test can tell a missing price from a price
    // of 0.
    std::optional<int64_t> Load() const {
        const auto price = FileManager::LoadObjectFromEncryptedFile<Price>(file);
        return price ? std::optional(price->amount) : std::nullopt;
    }
};

TEST_F(StorageTest, ADamagedFileFallsBackToThePreviousVersion) {
    EXPECT_EQ(Load(), std::nullopt);
    EXPECT_TRUE(FileManager::SaveObjectToEncryptedFile(Price{1}, file));
    EXPECT_TRUE(FileManager::SaveObjectToEncryptedFile(Price{2}, file));
    EXPECT_EQ(Load(), 2);

    // Writes past FileManager, so the previous version stays as it was and Load has to return 1
    // instead of 2.
    std::ofstream(file) << "rubbish";
    EXPECT_EQ(Load(), 1);
    // This save meets a damaged current file. It has to put that file aside as ".damaged" and keep
    // 1 as the previous version. If the rubbish took that place, the next damage would leave
    // nothing to load.
    EXPECT_TRUE(FileManager::SaveObjectToEncryptedFile(Price{3}, file));
    EXPECT_TRUE(std::filesystem::exists(file.string() + ".damaged"));
    std::ofstream(file) << "rubbish again";
    EXPECT_EQ(Load(), 1) << "a damaged file must not replace the previous version";

    FileManager::DeleteFile(file);
    EXPECT_EQ(Load(), std::nullopt) << "a deleted file must not be restored from its previous version";
}

TEST_F(StorageTest, LocalLevelsAreFoundAfterTheDataFolderMoves) {
    Level level;
    level.id = "local.abc";
    const auto original = LevelFileManager::LevelFileName(level.id);
    ASSERT_TRUE(LevelFileManager::Save(level, *original));
    const TemporaryFolder copies;
    for (const bool isOfEarlierGame : {false, true}) {
        if (isOfEarlierGame)
            EXPECT_TRUE(FileManager::SaveToFile(original->string(), folder.Path() / "last_loaded_level"));
        const std::filesystem::path copy = copies.Path() / std::to_string(isOfEarlierGame);
        std::filesystem::copy(folder.Path(), copy, std::filesystem::copy_options::recursive);
        DataFolder::Override(copy);
        EXPECT_EQ(LevelFileManager::LastLevelFile(), copy / "levels" / level.id);
        DataFolder::Override(folder.Path());
    }
}

TEST_F(StorageTest, PlainTextKeepsItsLineEnds) {
    EXPECT_TRUE(FileManager::SaveToFile("a\n\n", file));
    EXPECT_EQ(*FileManager::LoadFile(file), "a\n\n");
    EXPECT_TRUE(FileManager::CheckDiskSpace(1));
    // 2^62 bytes are 4 EiB, more than a disk has. The failed check also sets the state that
    // GetDiskState returns below.
    EXPECT_FALSE(FileManager::CheckDiskSpace(uint64_t{1} << 62));
    EXPECT_EQ(FileManager::GetDiskState(), FileManager::DiskState::OutOfSpace);
}

// A child process saves increasing numbers, and reports each that is saved. It is killed at random moments, and the
// file must contain at least the last reported number. WARREN_KILLS sets the number of repetitions.
TEST_F(StorageTest, KillingTheProgramLosesNoFile) {
    const char* setting = std::getenv("WARREN_KILLS");
    // The fixed seed gives the same series of delays in each run, though not the same moments
    // within a save.
    std::mt19937 random(1);
    int64_t saved = 0;
    ASSERT_TRUE(FileManager::SaveObjectToEncryptedFile(Price{0}, file));
    for (int kills = setting ? std::atoi(setting) : 10; kills > 0; --kills) {
        int ends[2];
        ASSERT_EQ(::pipe(ends), 0);
        const pid_t child = ::fork();
        if (child == 0) {
            // The child has its own copy of saved from the fork and counts on from there. It ends
            // only through _exit or the signal, neither of which runs the destructors of the
            // fixture it shares with the parent.
            for (int64_t next = saved + 1;; ++next) {
                if (!FileManager::SaveObjectToEncryptedFile(Price{next}, file) ||
                    ::write(ends[1], &next, sizeof next) != sizeof next)
                    ::_exit(1);
            }
        }
        ::close(ends[1]);
        ::usleep(random() % 20'000);
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        // Reads what the child reported before it died, and the last number stays in saved. If
        // there was no report, saved keeps its old value. The loop ends only because the parent
        // has closed its own writing end; otherwise read would wait forever.
        while (::read(ends[0], &saved, sizeof saved) == sizeof saved) {
        }
        ::close(ends[0]);

        const std::optional<int64_t> found = Load();
        // The child can die after a save but before its report, so the file may be one ahead:
        // after a report of 7, both 7 and 8 are right.
        ASSERT_TRUE(found == saved || found == saved + 1) << found.value_or(-1) << " instead of " << saved;
        // The next child must count on from the number in the file, which may be higher than the
        // last one reported.
        saved = *found;
    }
}

TEST_F(StorageTest, TheCacheStoresOnlyResponsesWithValidators) {
    HttpCache cache;
    HttpHeaders validated;
    cache.CacheResponse("http://one/a", validated, "never");
    EXPECT_EQ(cache.Size(), 0u);

    validated.Set("ETag", "\"1\"");
    cache.CacheResponse("http://one/a?x", validated, "first");
    cache.CacheResponse("http://two/a?x", validated, "second, longer");
    EXPECT_EQ(cache.Size(), 1u) << "the same path on two hosts must share one entry";
    EXPECT_EQ(*cache.GetCachedResponseString("/a?x"), "second, longer");
    // A character of the stored text counts as two bytes. The first response must no longer count,
    // since the second has replaced it.
    EXPECT_EQ(cache.StoredSize(), 2 * static_cast<int64_t>(SerializedResponse::Write("second, longer").size()));

    // A third host still gets the validator, because an entry is found by path and query, here
    // "/a?x".
    WebRequest request{.url = "http://three/a?x"};
    cache.SetCacheHeaders(request);
    EXPECT_EQ(request.headers.Get("If-None-Match"), "\"1\"");
    cache.RemoveEntry("/a?x");
    EXPECT_EQ(cache.StoredSize(), 0);
}

TEST_F(StorageTest, TheCacheDropsTheOldestFirst) {
    HttpCache cache;
    HttpHeaders validated;
    validated.Set("ETag", "1");
    const std::string third(4'000'000, 'x'); // counts as 14 of the cache's 40 MB, because it is stored encrypted
    // Base64 is applied twice and a character counts as two bytes, so an entry takes 4,000,000 *
    // 4/3 * 4/3 * 2, about 14.2 million. Two fit, the third exceeds the limit. The names run
    // backwards, so dropping by name instead of age would be noticed.
    for (const char* url : {"/c", "/b", "/a"})
        cache.CacheResponse(url, validated, third);
    EXPECT_FALSE(cache.GetCachedResponseString("/c"));
    EXPECT_TRUE(cache.GetCachedResponseString("/b") && cache.GetCachedResponseString("/a"));

    // Three times the text is about 42 MB, more than the whole cache may hold, so the older
    // entries go and this one isn't kept either.
    cache.CacheResponse("/huge", validated, third + third + third);
    EXPECT_EQ(cache.Size(), 0u);
    EXPECT_EQ(cache.StoredSize(), 0);
}

TEST_F(StorageTest, TheCacheOutlivesTheProgram) {
    // Other tests of the same process may have filled this shared cache.
    HttpCache::Instance() = {};
    EXPECT_FALSE(HttpCache::LoadDefaultCache());
    const std::string text = "a text with ü\n" + std::string(300, 'x');
    HttpCache::Instance().OverwriteEntry({"/a", text, "Wed, 21 Oct 2015 07:28:00 GMT", "\"1\"", 5});
    const Task<bool> saving = HttpCache::SaveAsDefaultCache();
    HttpCache::Instance().RemoveEntry("/a"); // the running save isn't affected
    // Finished work is delivered in this loop, on the test's own thread. There is no time limit,
    // so a save that doesn't finish would hang the test.
    while (!saving.IsDone()) {
        ::usleep(1000);
        Worker::Instance().Deliver();
    }
    EXPECT_TRUE(saving.Result());

    const auto loaded = HttpCache::LoadDefaultCache();
    ASSERT_TRUE(loaded);
    EXPECT_EQ(*loaded->GetCachedResponseString("/a"), text);
    WebRequest request{.url = "http://host/a"};
    loaded->SetCacheHeaders(request);
    EXPECT_EQ(request.headers.Get("If-Modified-Since"), "Wed, 21 Oct 2015 07:28:00 GMT");
}

TEST(SerializedResponseTest, IsTheRecordStreamOfOneString) {
    const std::string stored = SerializedResponse::Write("abc");
    // Decrypt removes the outer Base64 together with the encryption, and the record stream inside
    // is Base64 once more.
    EXPECT_EQ(*Base64::Decode(*Encryption::Decrypt(stored)),
              FromHex("0001000000FFFFFFFF01000000000000000601000000036162630B"));
    EXPECT_EQ(SerializedResponse::Read(stored), "abc");
    // Intact encryption and Base64 aren't enough: the bytes inside must form a record stream too.
    EXPECT_FALSE(SerializedResponse::Read(Encryption::Encrypt(Base64::Encode("abc"))));
}

} // namespace
} // namespace warren
