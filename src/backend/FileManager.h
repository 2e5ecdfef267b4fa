#pragma once

#include "backend/Encryption.h"
#include "backend/Serializer.h"
#include "engine/Event.h"

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace warren {

// Saves and loads the program's own files. Paths are absolute, such as DataFolder::Path() / "device".
namespace FileManager {

enum class DiskState { Normal, OutOfSpace };

// OutOfSpace after the first failed save, until the program ends.
DiskState GetDiskState();
// Raised when a save fails, so that the player can be warned before more work gets lost.
Event<>& OnSaveFailed();

// All save functions log errors. The old file stays intact until the new one is on the disk.

// Writes the text and a line end.
bool SaveToFile(std::string_view text, const std::filesystem::path& path);
// Reads the text without the line end that SaveToFile() has added.
Result<std::string> LoadFile(const std::filesystem::path& path);

// Writes the bytes without an added line end.
bool SaveBytesToFile(std::string_view bytes, const std::filesystem::path& path);
Result<std::string> LoadFileBytes(const std::filesystem::path& path);

// Encrypts with the pass phrase, or with the build's default key if it is empty. Keeps the previous version in a hidden
// file. If the current file is damaged, loading falls back to the previous version, and the next save sets the damaged
// file aside.
bool SaveEncryptedFile(std::string_view text, const std::filesystem::path& path, std::string_view passPhrase = {});

// Makes the previous version identical to the current one, so that either can replace the other. Use it for data that
// can't be restored from elsewhere. If AreBothReadable() is false after loading, save again.
bool SaveEncryptedFileTwice(std::string_view text, const std::filesystem::path& path, std::string_view passPhrase = {});
bool AreBothReadable(const std::filesystem::path& path, std::string_view passPhrase = {});

// Renames a damaged file instead of deleting it, because its data may still be recoverable.
void SetAside(const std::filesystem::path& path);

// Deletes the file and its previous version.
void DeleteFile(const std::filesystem::path& path);

// Deletes all subfolders, and all files except those with the ignored extension, such as ".meta".
void DeleteContentsOfDirectory(const std::filesystem::path& folder, std::string_view ignoredExtension = {});
// Deletes everything in the folder. Creates the folder if it is missing.
void CleanDirectory(const std::filesystem::path& folder);
// Replaces existing files. Stops at the first error.
[[nodiscard]] std::error_code CopyDirectory(const std::filesystem::path& source,
                                            const std::filesystem::path& destination, bool copiesSubfolders);

// The path of an encrypted file that ships with the program. Empty if the name is invalid.
std::filesystem::path EncryptedResourcePath(std::string_view resource);
void DeleteResource(std::string_view resource);

// Whether the disk with the program's data has that many bytes free.
bool CheckDiskSpace(uint64_t byteCount);

// Logs a failed save, and raises OnSaveFailed. Returns whether the save succeeded. Call it after writing a file by
// other means than the functions above.
bool ReportSave(std::error_code error, size_t length, const std::filesystem::path& path);

std::filesystem::path PreviousFile(const std::filesystem::path& path);
void ReportUnreadable(const std::filesystem::path& path, std::string_view problem);

template<class T> bool SaveObjectToFile(const T& object, const std::filesystem::path& path) {
    return SaveToFile(ToJson(object), path);
}

template<class T> Result<T> LoadObjectFromFile(const std::filesystem::path& path) {
    const Result<std::string> json = LoadFile(path);
    return json ? FromJson<T>(*json) : Failure{json.Error()};
}

// Saves in the binary format of Serializer.
template<class T> bool SaveObjectToBytesFile(const T& object, const std::filesystem::path& path) {
    return SaveBytesToFile(Serializer::SerializeToBytes(object), path);
}

template<class T> Result<T> LoadObjectFromBytes(std::string_view bytes) {
    return Serializer::Deserialize<T>(bytes);
}

template<class T> Result<T> LoadObjectFromBytesFile(const std::filesystem::path& path) {
    const Result<std::string> bytes = LoadFileBytes(path);
    return bytes ? LoadObjectFromBytes<T>(*bytes) : Failure{bytes.Error()};
}

template<class T>
bool SaveObjectToEncryptedFile(const T& object, const std::filesystem::path& path, std::string_view passPhrase = {}) {
    return SaveEncryptedFile(ToJson(object), path, passPhrase);
}

template<class T>
bool SaveObjectToEncryptedFileTwice(const T& object, const std::filesystem::path& path,
                                    std::string_view passPhrase = {}) {
    return SaveEncryptedFileTwice(ToJson(object), path, passPhrase);
}

// Falls back to the previous version if the file is missing or damaged. Empty if neither can be read. Damaged files are
// logged.
template<class T>
std::optional<T> LoadObjectFromEncryptedFile(const std::filesystem::path& path, std::string_view passPhrase = {}) {
    std::error_code ignored;
    for (const std::filesystem::path& each : {path, PreviousFile(path)}) {
        if (!std::filesystem::exists(each, ignored))
            continue;
        const Result<std::string> text = LoadFile(each);
        Result<T> object = text ? Encryption::DecryptToObject<T>(*text, passPhrase) : Failure{text.Error()};
        if (object)
            return std::move(*object);
        ReportUnreadable(each, object.Error());
    }
    return std::nullopt;
}

// Encrypted records that ship with the program. Only build tools save them.
template<class T>
bool SaveObjectToEncryptedResource(const T& object, std::string_view resource, std::string_view passPhrase = {}) {
    return SaveToFile(Encryption::EncryptObject(object, passPhrase), EncryptedResourcePath(resource));
}

template<class T> std::optional<T> LoadEncryptedResource(std::string_view resource, std::string_view passPhrase = {}) {
    return LoadObjectFromEncryptedFile<T>(EncryptedResourcePath(resource), passPhrase);
}

} // namespace FileManager

} // namespace warren
