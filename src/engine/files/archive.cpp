#include "engine/files/archive.hpp"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <memory>
#include <set>
#include <tuple>

namespace engine {

namespace archive {

constexpr zip_int64_t mostFiles = 1000;
constexpr size_t mostBytes = 64 << 20;  // paintings are compressed already, and no download is larger

struct Close {
  void operator()(zip_t* zip) const { zip_discard(zip); }
  void operator()(zip_file_t* file) const { zip_fclose(file); }
};

/// Tells whether this is a plain file name without a folder, and not one that `Files::write` uses for its temporary
/// file.
bool isBareName(std::string_view name) {
  if (name.empty() || name.size() > 200 || name == "." || name == ".." || name.ends_with("@tmp")) return false;
  return std::ranges::none_of(name, [](unsigned char c) { return c < 0x20 || c == '/' || c == '\\' || c == ':'; });
}

/// Returns nothing if the entry is damaged or has more than `limit` bytes.
std::optional<std::string> readEntry(zip_t* zip, zip_uint64_t index, size_t limit) {
  const std::unique_ptr<zip_file_t, Close> file(zip_fopen_index(zip, index, 0));
  if (!file) return {};
  std::string data;
  char part[1 << 16];
  while (const auto got = zip_fread(file.get(), part, sizeof part)) {
    if (got < 0 || data.size() + got > limit) return {};
    data.append(part, got);
  }
  return data;
}

struct Entry {
  std::string name, data;
};

/// Reads the whole archive into memory. Returns nothing when it is damaged, too large, or has a bad or repeated name.
std::optional<std::vector<Entry>> readEntries(const std::string& path) {
  const std::unique_ptr<zip_t, Close> zip(zip_open(path.c_str(), ZIP_RDONLY, nullptr));
  if (!zip) return {};
  const zip_int64_t count = zip_get_num_entries(zip.get(), 0);
  if (count > mostFiles) return {};
  std::vector<Entry> entries;
  std::set<std::string> names;
  size_t left = mostBytes;
  for (zip_int64_t i = 0; i < count; ++i) {
    const char* name = zip_get_name(zip.get(), i, 0);
    if (!name || !isBareName(name) || !names.insert(name).second) return {};
    auto data = readEntry(zip.get(), i, left);
    if (!data) return {};
    left -= data->size();
    entries.push_back({name, std::move(*data)});
  }
  return entries;
}

}  // namespace archive

Result compress(Files& files, const std::vector<std::string>& sources, Directory from, const std::string& name,
                Directory to) {
  std::vector<std::string> contents;  // libzip reads them only when the archive is closed
  for (auto& source : sources) {
    auto data = files.read(source, from);
    if (!data) return {"Cannot read " + source};
    contents.push_back(std::move(*data));
  }
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* buffer = zip_source_buffer_create(nullptr, 0, 0, &error);
  zip_source_keep(buffer);
  const std::unique_ptr<zip_source_t, decltype(&zip_source_free)> kept(buffer, &zip_source_free);
  std::unique_ptr<zip_t, archive::Close> zip(zip_open_from_source(buffer, ZIP_TRUNCATE, &error));
  if (!zip) return {zip_error_strerror(&error)};
  for (size_t i = 0; i < sources.size(); ++i) {
    zip_source_t* data = zip_source_buffer(zip.get(), contents[i].data(), contents[i].size(), 0);
    const std::string bare = std::filesystem::path(sources[i]).filename();
    const zip_int64_t index = zip_file_add(zip.get(), bare.c_str(), data, ZIP_FL_ENC_UTF_8);
    if (index < 0) {
      zip_source_free(data);
      return {zip_strerror(zip.get())};
    }
    if (bare.ends_with(".png") || bare.ends_with(".zip")) zip_set_file_compression(zip.get(), index, ZIP_CM_STORE, 0);
  }
  if (zip_close(zip.get()) != 0) return {zip_strerror(zip.get())};
  std::ignore = zip.release();  // closing has freed it

  zip_stat_t status;
  if (zip_source_stat(buffer, &status) != 0 || zip_source_open(buffer) != 0) return {"Cannot pack " + name};
  std::string packed(status.size, '\0');
  const auto got = zip_source_read(buffer, packed.data(), packed.size());
  zip_source_close(buffer);
  if (got != static_cast<zip_int64_t>(packed.size())) return {"Cannot pack " + name};
  return files.write(name, packed, to);
}

Unpacked uncompress(Files& files, const std::string& name, Directory from, Directory to, const std::string& folder) {
  const auto entries = archive::readEntries(files.path(name, from));
  if (!entries) return {Unpacked::Failure::damaged};
  Unpacked unpacked;
  for (const archive::Entry& entry : *entries) {
    if (!files.write(folder + entry.name, entry.data, to)) {
      for (auto& written : unpacked.names) files.remove(folder + written, to);
      return {Unpacked::Failure::noStorage};
    }
    unpacked.names.push_back(entry.name);
  }
  return unpacked;
}

namespace {

std::string hexadecimal(const unsigned char* digest, unsigned size) {
  std::string text;
  for (unsigned i = 0; i < size; ++i) {
    text += "0123456789abcdef"[digest[i] >> 4];
    text += "0123456789abcdef"[digest[i] & 15];
  }
  return text;
}

}  // namespace

std::string md5(std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), digest, &size, EVP_md5(), nullptr);
  return hexadecimal(digest, size);
}

std::string hmacSha512(std::string_view key, std::string_view bytes) {
  unsigned char digest[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  HMAC(EVP_sha512(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(bytes.data()),
       bytes.size(), digest, &size);
  return hexadecimal(digest, size);
}

}  // namespace engine
