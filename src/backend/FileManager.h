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

// The program's own files as texts and records. Paths are whole: DataFolder::Path() / "device".
namespace FileManager {

enum class DiskState { Normal, OutOfSpace };

// OutOfSpace from the first save that failed, for the rest of the run.
DiskState GetDiskState();
// The player should know before he does more that can't be kept.
Event<>& OnSaveFailed();

// All saves log what went wrong. The old file stays whole until the new one is on the disk.
//
// With a line end.
bool SaveToFile(std::string_view text, const std::filesystem::path& path);
// Without the line end that saving added.
Result<std::string> LoadFile(const std::filesystem::path& path);

// The file as it is, without a line end.
bool SaveBytesToFile(std::string_view bytes, const std::filesystem::path& path);
Result<std::string> LoadFileBytes(const std::filesystem::path& path);

// Under a pass phrase, or that of this build. The file before the last save is kept beside it, hidden, and stands in
// for a damaged one, which is set aside by the next save.
bool SaveEncryptedFile(std::string_view text, const std::filesystem::path& path, std::string_view passPhrase = {});

// For what nobody can bring back: the one before is the same, so that each can stand in for the other. Whoever finds
// one of them damaged, or missing, saves it again.
bool SaveEncryptedFileTwice(std::string_view text, const std::filesystem::path& path, std::string_view passPhrase = {});
bool AreBothReadable(const std::filesystem::path& path, std::string_view passPhrase = {});

// A damaged file: somebody may still rescue it.
void SetAside(const std::filesystem::path& path);

// With all that is kept of it.
void DeleteFile(const std::filesystem::path& path);

// Deletes all files of the folder but those with the ignored extension, such as ".meta", and all folders in it.
void DeleteContentsOfDirectory(const std::filesystem::path& folder, std::string_view ignoredExtension = {});
// Deletes everything in the folder. Creates a missing one.
void CleanDirectory(const std::filesystem::path& folder);
// Replaces existing files. Stops at the first error.
[[nodiscard]] std::error_code CopyDirectory(const std::filesystem::path& source,
                                            const std::filesystem::path& destination, bool copiesSubfolders);

// An encrypted file that ships with the program. The path is empty for an invalid name.
std::filesystem::path EncryptedResourcePath(std::string_view resource);
void DeleteResource(std::string_view resource);

// Whether that many bytes would fit beside the program's data.
bool CheckDiskSpace(uint64_t byteCount);

// What every save does about its outcome; false for an error. For files that are written elsewhere.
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

// As a binary stream.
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

// None when there is neither a file nor one before it that can be read; the log names a damaged one.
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

// Encrypted records that ship with the program. Only tools save them.
template<class T>
bool SaveObjectToEncryptedResource(const T& object, std::string_view resource, std::string_view passPhrase = {}) {
    return SaveToFile(Encryption::EncryptObject(object, passPhrase), EncryptedResourcePath(resource));
}

template<class T> std::optional<T> LoadEncryptedResource(std::string_view resource, std::string_view passPhrase = {}) {
    return LoadObjectFromEncryptedFile<T>(EncryptedResourcePath(resource), passPhrase);
}

} // namespace FileManager

} // namespace warren
