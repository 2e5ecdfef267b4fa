/*
 * Writes and reads whole files, and gives encrypted ones a hidden previous version to fall back
 * on. An encrypted save first tests whether the current file can be decrypted, links it under the
 * previous name, and then writes the new text. The write functions pass their result to
 * ReportSave(), which logs a failure, marks the disk as out of space and raises the event. Nothing
 * here sets that state back to Normal. Deletions ignore errors, while CopyDirectory() returns
 * them.
 */
#include "backend/FileManager.h"

#include "core/Logger.h"
#include "engine/DataFolder.h"
#include "engine/Files.h"
#include "engine/PerGame.h"
#include "engine/Resources.h"
#include "engine/Utf16.h"

#include <vector>

namespace warren::FileManager {

namespace {

namespace fs = std::filesystem;

constexpr std::string_view Tag = "FileManager";

PerGame<DiskState> diskState;

// Decrypts the whole text just to test it. The pass phrase must be the one that the file was saved
// with, or KeepPrevious() may take a good file for a damaged one.
bool IsReadable(const fs::path& path, std::string_view passPhrase) {
    const Result<std::string> text = LoadFile(path);
    return text && Encryption::Decrypt(*text, passPhrase);
}

// Keeps the current file as the previous version if it is readable. Otherwise sets damaged files aside, so that a
// damaged file never replaces a good previous version.
void KeepPrevious(const fs::path& path, std::string_view passPhrase) {
    std::error_code ignored; // some file systems have no hard links; then no previous version is kept
    if (IsReadable(path, passPhrase)) {
        // The old link has to go first, because create_hard_link() fails if the name exists. A
        // link copies no data, so it keeps the old content only if the next write puts a new file
        // in place instead of changing the bytes.
        fs::remove(PreviousFile(path), ignored);
        fs::create_hard_link(path, PreviousFile(path), ignored);
        return;
    }
    for (const fs::path& each : {path, PreviousFile(path)}) {
        if (fs::exists(each, ignored) && !IsReadable(each, passPhrase))
            SetAside(each);
    }
}

} // namespace

Event<>& OnSaveFailed() {
    static PerGame<Event<>> event;
    return *event;
}

DiskState GetDiskState() {
    return *diskState;
}

bool ReportSave(std::error_code error, size_t length, const fs::path& path) {
    if (!error)
        return true;
    Logger::Exception(Tag, std::system_error(error),
                      "Failed to save " + std::to_string(length) + " bytes to " + path.string());
    *diskState = DiskState::OutOfSpace;
    OnSaveFailed().Raise();
    return false;
}

bool SaveToFile(std::string_view text, const fs::path& path) {
    return ReportSave(Files::Write(path, std::string(text) + '\n'), ToUtf16(text).size(), path);
}

Result<std::string> LoadFile(const fs::path& path) {
    Result<std::string> text = LoadFileBytes(path);
    // Removes a single line end, so a text that has its own keeps it: "a\n" is stored as "a\n\n"
    // and comes back as "a\n".
    if (text && text->ends_with('\n'))
        text->pop_back();
    return text;
}

bool SaveBytesToFile(std::string_view bytes, const fs::path& path) {
    return ReportSave(Files::Write(path, bytes), bytes.size(), path);
}

Result<std::string> LoadFileBytes(const fs::path& path) {
    std::string bytes;
    if (const std::error_code error = Files::Read(path, bytes))
        return Failure{path.string() + ": " + error.message()};
    return bytes;
}

bool SaveEncryptedFile(std::string_view text, const fs::path& path, std::string_view passPhrase) {
    KeepPrevious(path, passPhrase);
    return SaveToFile(Encryption::Encrypt(text, passPhrase), path);
}

bool SaveEncryptedFileTwice(std::string_view text, const fs::path& path, std::string_view passPhrase) {
    // With A on the disk, the first save leaves A as the previous version and B as the current
    // one. The second links that B as the previous version and writes B again. It is skipped if
    // the first fails.
    return SaveEncryptedFile(text, path, passPhrase) && SaveEncryptedFile(text, path, passPhrase);
}

bool AreBothReadable(const fs::path& path, std::string_view passPhrase) {
    return IsReadable(path, passPhrase) && IsReadable(PreviousFile(path), passPhrase);
}

void SetAside(const fs::path& path) {
    fs::path newName;
    if (!Files::SetAside(path, newName))
        Logger::Warn(Tag, "The damaged " + path.string() + " was kept as " + newName.string());
}

// Deletes the previous version first. If the program crashed in between, a later load would otherwise restore it.
void DeleteFile(const fs::path& path) {
    std::error_code ignored;
    fs::remove(PreviousFile(path), ignored);
    fs::remove(path, ignored);
}

void DeleteContentsOfDirectory(const fs::path& folder, std::string_view ignoredExtension) {
    std::error_code error;
    // Collects the paths before deleting, because it is unspecified whether a running
    // directory_iterator notices removed entries.
    std::vector<fs::path> entries;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder, error)) {
        if (entry.is_directory(error) || ignoredExtension.empty() || entry.path().extension() != ignoredExtension)
            entries.push_back(entry.path());
    }
    for (const fs::path& entry : entries)
        fs::remove_all(entry, error);
}

void CleanDirectory(const fs::path& folder) {
    std::error_code ignored;
    fs::create_directories(folder, ignored);
    DeleteContentsOfDirectory(folder);
}

std::error_code CopyDirectory(const fs::path& source, const fs::path& destination, bool copiesSubfolders) {
    std::error_code error;
    // If the source can't be opened, this equals the end iterator, so the loop is skipped and the
    // error is returned without creating the destination.
    const fs::directory_iterator entries(source, error);
    if (!error)
        fs::create_directories(destination, error);
    for (const fs::directory_entry& entry : entries) {
        if (error)
            break;
        const fs::path copy = destination / entry.path().filename();
        if (!entry.is_directory())
            fs::copy_file(entry.path(), copy, fs::copy_options::overwrite_existing, error);
        else if (copiesSubfolders)
            error = CopyDirectory(entry.path(), copy, true);
    }
    return error;
}

fs::path EncryptedResourcePath(std::string_view resource) {
    return Resources::PathOf(std::string(resource) + ".bytes").value_or(fs::path());
}

void DeleteResource(std::string_view resource) {
    std::error_code ignored;
    fs::remove(EncryptedResourcePath(resource), ignored);
}

bool CheckDiskSpace(uint64_t byteCount) {
    std::error_code error;
    fs::path folder = DataFolder::Path();
    // Free space can only be queried for an existing path, so this climbs to the nearest existing
    // parent. The second condition ends the climb at the root, which is its own parent.
    while (!fs::exists(folder, error) && folder.has_relative_path())
        folder = folder.parent_path();
    const fs::space_info space = fs::space(folder, error);
    if (error) {
        Logger::Exception(Tag, std::system_error(error), "Failed to check disk space");
        return false;
    }
    if (space.available >= byteCount)
        return true;
    *diskState = DiskState::OutOfSpace;
    return false;
}

fs::path PreviousFile(const fs::path& path) {
    // "/data/device" gives "/data/.device.previous". Staying in the same folder keeps both names
    // on one file system, as a hard link requires.
    return path.parent_path() / ("." + path.filename().string() + ".previous");
}

void ReportUnreadable(const fs::path& path, std::string_view problem) {
    Logger::Error(Tag, "Failed to load encrypted file: " + path.string() + "\n" + std::string(problem));
}

} // namespace warren::FileManager
