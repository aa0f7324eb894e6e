#include "app/works/works.hpp"

#include <algorithm>
#include <filesystem>
#include <set>

#include "app/character/character_writer.hpp"
#include "engine/graphics/capture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/core/random.hpp"
#include "lib/files/data.hpp"
#include "lib/text/split.hpp"

namespace app {
namespace works {

using engine::Json;
using engine::Result;
using lib::Data;

/// A folder whose name ends so is the rest of a deleted work.
constexpr const char* deletedEnding = "@deleted";
constexpr const char *deleteRecord = "delete.data", *countRecord = "course_build_record";
constexpr int builtNameLength = 16, downloadedNameLength = 12;
constexpr double tallestThumbnail = 1024;  // pixels

engine::Files& files() { return *engine::run().files; }

Result write(const std::string& record, const Json& value) {
  const Result written = files().write(record, engine::printJson(value));
  if (written) files().syncFolder("");
  return written;
}

/// Tells the child of a failure. Returns whether all went well.
bool report(const Result& result) {
  if (result) return true;
  lib::app().log.error("Cannot store a work: " + result.error);
  Data::alertNoStorage();
  return false;
}

std::string unusedName(const std::string& prefix, int length) {
  while (true)
    if (std::string name = prefix + lib::getUID(length); !files().exists("data/" + name)) return name;
}

/// Keeps a copy of a damaged file for whoever wants to repair it. The file itself stays until it is replaced.
Result setAside(const std::string& path) {
  constexpr auto documents = engine::Directory::documents;
  std::string aside = path + ".damaged";
  for (int number = 2; files().exists(aside); ++number) {
    if (files().read(aside) == files().read(path)) return {};
    aside = path + ".damaged" + std::to_string(number);
  }
  return files().copy(path, documents, aside, documents);
}

bool isListed(const Work& work, const std::vector<Work>& listed) {
  return std::ranges::count(listed, work.name, &Work::name) > 0;
}

// The deletion list.

Json deletionList() {
  const auto paths = Data::loadJson(deleteRecord);
  return paths && paths->is_array() ? *paths : Json::array();
}

/// Whether a folder on the path is a symbolic link. A link at the path's very end does no harm: only the link is
/// deleted.
bool leadsThroughLink(const std::string& path) {
  std::error_code ignored;
  for (size_t slash = path.find('/'); slash != path.npos; slash = path.find('/', slash + 1))
    if (std::filesystem::is_symlink(files().path(path.substr(0, slash)), ignored)) return true;
  return false;
}

/// Deletion waits for the next start, as a screen may still read the files.
Result deleteLater(const std::vector<std::string>& paths) {
  if (paths.empty()) return {};
  Json listed = deletionList();
  for (const std::string& path : paths) listed.push_back(path);
  return write(deleteRecord, listed);
}

/// Deletes at once, for when the disk is too full to note the paths.
void deleteNow(const std::vector<std::string>& paths) {
  for (const std::string& path : paths)
    if (!leadsThroughLink(path)) files().removeDirRecursive(path);
}

/// Deletes what the notes name, as far as no work needs it: the folder of a work that is off the list, and a painting
/// that its document does not name. A backup may have brought back what an edit had replaced.
void deleteNoted(const Json& paths, const std::vector<Work>& listed) {
  std::map<std::string, std::vector<std::string>> inUse;  // the paintings of each work, so that it is read only once
  for (const Json& each : paths) {
    if (!each.is_string()) continue;
    const std::string path = each;
    const auto names = lib::fastSplit(path, '/');
    if (names.size() < 2 || names[0] != "data" || !isPlainName(names[1]) || leadsThroughLink(path)) continue;
    const Work work{std::string(names[1])};
    if (names.size() == 2 && !isListed(work, listed)) files().removeDirRecursive(path);
    if (names.size() != 3 || !names[2].ends_with(".png")) continue;
    const std::string painting = work.source().folder + std::string(names[2]);
    if (!inUse.contains(work.name)) inUse[work.name] = work.paintFiles();
    if (painting != work.thumbnail() && std::ranges::count(inUse[work.name], painting) == 0) files().remove(painting);
  }
}

// The list of works. It is changed as JSON, so that entries keep the keys that other versions gave them.

/// Returns an empty name for an entry that names no folder of its own.
std::string nameOf(const Json& entry) {
  const auto name = entry.find("name");
  if (name == entry.end() || !name->is_string() || !isPlainName(name->get<std::string>())) return "";
  return name->get<std::string>();
}

/// Returns entries for the whole works in "data" that the given list does not name, the oldest first.
Json entriesFromFolders(const Json& listed = Json::array()) {
  std::multimap<std::filesystem::file_time_type, Work> found;
  for (const std::string& name : files().list("data")) {
    const Work work{name};
    const bool isKnown = std::any_of(listed.begin(), listed.end(), [&](auto& entry) { return nameOf(entry) == name; });
    if (isKnown || !isPlainName(name) || !CharacterDocument::load(work.source())) continue;
    std::error_code ignored;
    found.emplace(std::filesystem::last_write_time(files().path(work.source().folder + "data.json"), ignored), work);
  }
  Json entries = Json::array();
  for (const auto& [time, work] : found)
    entries.push_back(
        {{"name", work.name}, {"uploaded", work.isFreeCut() || work.name.size() == downloadedNameLength}});
  return entries;
}

Json entries(const std::string& record = Works::record) {
  if (!files().exists(record)) return Json::array();
  if (auto stored = Data::loadJson(record); stored && stored->is_array()) return std::move(*stored);
  lib::app().log.error("The list of works is damaged, and is made again from their folders");
  Json found = entriesFromFolders();
  if (setAside(record)) write(record, found);  // else the next call finds them again
  return found;
}

/// Takes a work's entry out of the list and returns it. Returns a new entry if the work has none.
Json takeEntry(Json& all, const std::string& name) {
  Json taken = {{"name", name}};
  std::erase_if(all.get_ref<Json::array_t&>(), [&](const Json& entry) {
    if (nameOf(entry) != name) return false;
    taken = entry;
    return true;
  });
  return taken;
}

Result listAsNewest(const Work& work, const std::string& record = Works::record) {
  Json all = entries(record);
  Json entry = takeEntry(all, work.name);
  entry["uploaded"] = work.uploaded;
  entry.erase("id");
  if (!work.id.is_null()) entry["id"] = work.id;
  all.push_back(std::move(entry));
  return write(record, all);
}

// Saving. Document and thumbnail wait under other names until all is written; renaming the document is the one step
// that turns the old work into the new one. So a thumbnail that waits alone belongs to the document in place.

struct Folder {
  explicit Folder(const Work& work) : path(work.source().folder) {}
  const std::string path;
  const std::string document = path + "data.json", nextDocument = document + "@next";
  const std::string thumbnail = path + "thumb.png", nextThumbnail = thumbnail + "@next";
};

/// Ends a save that was begun: undoes it when its document still waits, else puts its thumbnail in place.
Result settle(const Folder& folder) {
  if (files().exists(folder.nextDocument)) {
    files().remove(folder.nextThumbnail);
    return files().remove(folder.nextDocument);
  }
  return files().exists(folder.nextThumbnail) ? files().rename(folder.nextThumbnail, folder.thumbnail) : Result{};
}

std::vector<engine::PictureFile> picturesOf(const Folder& folder, engine::Group& role) {
  std::vector<engine::PictureFile> pictures;
  for (const auto& paint : getPaints(role)) {
    pictures.push_back({paint, folder.path + paint->name + ".png", 1});
    pictures.push_back({paint, folder.path + paint->name + "_small.png", 0.5});
  }
  pictures.push_back({role.ref(), folder.nextThumbnail, std::min(1.0, tallestThumbnail / role.contentHeight())});
  return pictures;
}

Result replaceWork(const Work& work, const Json& document, const std::vector<engine::PictureFile>& pictures) {
  const Folder folder(work);
  Result result = files().makeDirP(folder.path);
  if (result) result = settle(folder);
  if (result && files().exists(folder.document) && !CharacterDocument::load(work.source()))
    result = setAside(folder.document);
  if (result) result = files().write(folder.nextDocument, engine::printJson(document));
  if (result) result = engine::savePictures(pictures);
  if (result) result = files().rename(folder.nextDocument, folder.document);
  files().syncFolder(folder.path);
  files().syncFolder("data");
  return result;
}

/// Gives back the room that a failed save took. The waiting document goes last: until then the start can finish this.
void undoSave(const Work& work, const std::vector<engine::PictureFile>& pictures) {
  const Folder folder(work);
  const auto inUse = work.paintFiles();
  for (const auto& picture : pictures)
    if (std::ranges::count(inUse, picture.name) == 0) files().remove(picture.name);
  settle(folder);
  files().remove(folder.path);  // only when it is empty
}

/// Gives back the room of a save or a download that was killed while its document still waited.
void undoKilledSave(const Work& work, const std::vector<Work>& listed) {
  const Folder folder(work);
  bool hasRemains = false;
  for (const std::string& file : files().list(folder.path))
    if (file.ends_with("@tmp")) hasRemains |= bool(files().remove(folder.path + file));
  if (!files().exists(folder.nextDocument)) {
    if (hasRemains) files().remove(folder.path);  // only when it is empty now
    return;
  }
  if (!files().exists(folder.document) && !isListed(work, listed)) {  // it never was a work
    files().removeDirRecursive(folder.path);
    return;
  }
  // An unreadable document can't tell which paintings it needs.
  if (files().exists(folder.document) && !CharacterDocument::load(work.source())) return;
  auto inUse = work.paintFiles();
  inUse.push_back(folder.thumbnail);
  for (const std::string& file : files().list(folder.path))
    if (file.ends_with(".png") && std::ranges::count(inUse, folder.path + file) == 0)
      files().remove(folder.path + file);
  settle(folder);
  files().remove(folder.path);  // only when it is empty
}

Result save(const Work& work, engine::Group& role) {
  if (!isPlainName(work.name)) return {"\"" + work.name + "\" is no name for a work"};
  const Folder folder(work);
  const Json document = toData(role).toJson();
  const auto pictures = picturesOf(folder, role);
  auto unused = work.paintFiles();
  std::erase_if(unused, [&](const std::string& path) {
    return std::ranges::count(pictures, path, &engine::PictureFile::name) > 0;
  });
  // The note comes first, so that a kill leaves no forgotten paintings. The start keeps those that are still in use.
  const Result noted = deleteLater(unused);
  if (Result replaced = replaceWork(work, document, pictures); !replaced) {
    undoSave(work, pictures);
    return replaced;
  }
  const Result settled = settle(folder);
  const Result listed = listAsNewest({work.name});
  if (!noted) deleteNow(unused);
  return settled ? listed : settled;
}

Result copyInto(const Work& work, const CharacterSource& from) {
  const Folder folder(work);
  Result result = files().makeDirP(folder.path);
  const auto copy = [&](const std::string& file, const std::string& to) {
    if (result) result = files().copy(from.folder + file, from.directory, to, work.source().directory);
  };
  copy("data.json", folder.nextDocument);  // as in a save, the waiting document marks the folder as unfinished
  copy("thumb.png", folder.thumbnail);
  for (const std::string& file : files().list(from.folder, from.directory))
    if (file != "thumb.png" && file != "data.json" && !file.ends_with("@next")) copy(file, folder.path + file);
  if (result) result = files().rename(folder.nextDocument, folder.document);
  return result;
}

std::vector<Work> worksIn(const Json& entries) {
  std::vector<Work> all;
  std::set<std::string> seen{""};
  for (const Json& entry : entries)
    if (const std::string name = nameOf(entry); seen.insert(name).second)
      all.push_back({name, entry.value("uploaded", Json()) == true, entry.value("id", Json())});
  return all;
}

/// Adds the works that the list does not know: it may be damaged or lost, or the app was killed before it could list a
/// new one. Entries whose folder is gone leave the list.
void healList(Json all) {
  const size_t before = all.size();
  std::erase_if(all.get_ref<Json::array_t&>(), [](const Json& entry) {
    const std::string name = nameOf(entry);
    return !name.empty() && !files().exists("data/" + name);
  });
  const Json found = entriesFromFolders(all);
  if (all.size() == before && found.empty()) return;
  for (const Json& entry : found) all.push_back(entry);
  if (const auto written = write(Works::record, all); !written)
    lib::app().log.error("Cannot mend the list of works: " + written.error);
}

}  // namespace works

Work Work::fresh() { return {works::unusedName("", works::builtNameLength)}; }

Work Work::downloaded(const engine::Json& id, bool isFreeMode) {
  return {works::unusedName(isFreeMode ? "free_" : "", works::downloadedNameLength), true, id};
}

Work Work::at(const CharacterSource& source) {
  const auto names = lib::fastSplit(source.folder, '/');
  return {std::string(names.size() > 1 && names[0] == "data" ? names[1] : "")};
}

CharacterDocument Work::document() const {
  return CharacterDocument::load(source()).value_or(CharacterDocument{.source = source()});
}

std::vector<std::string> Work::paintFiles() const {
  std::vector<std::string> paths;
  for (const std::string& paint : document().paintNames())
    for (const char* ending : {".png", "_small.png"}) {
      const std::string path = source().folder + paint + ending;
      if (path != thumbnail() && std::ranges::count(paths, path) == 0 && works::files().exists(path))
        paths.push_back(path);
    }
  return paths;
}

std::vector<Work> Works::list() { return works::worksIn(works::entries()); }

std::vector<Work> Works::newestFirst() {
  std::vector<Work> all = list();
  std::ranges::reverse(all);
  return all;
}

bool Works::save(const Work& work, engine::Group& role) {
  engine::Result result{"an error ended the save"};
  engine::protect([&] { result = works::save(work, role); });
  return works::report(result);
}

bool Works::remove(const Work& work) {
  using namespace works;
  if (!isPlainName(work.name)) return true;  // no such work is ever listed
  // Renaming the folder is the one step that deletes the work, and needs no room. So a child can make room on a full
  // disk, and what a backup brings back later is a work again.
  const std::string folder = "data/" + work.name, deleted = folder + deletedEnding;
  if (files().exists(folder))
    if (const Result renamed = files().rename(folder, deleted); !report(renamed)) return false;
  files().removeDirRecursive(deleted);
  Json all = entries();
  takeEntry(all, work.name);
  return report(write(Works::record, all));
}

bool Works::copyIn(const Work& work, const CharacterSource& from) {
  const engine::Result result = works::copyInto(work, from);
  if (result) return true;
  lib::app().log.error("Cannot store a download: " + result.error);
  works::files().removeDirRecursive(work.source().folder);
  return false;
}

std::optional<Work> Works::import(const Work& copied, const std::string& listedIn) {
  using namespace works;
  Work newest = copied;
  for (const Work& known : worksIn(entries(listedIn)))
    if (!known.id.is_null() && known.id == copied.id) newest = known;
  const bool listed = report(listAsNewest(newest, listedIn));
  if (!listed || newest.name != copied.name) files().removeDirRecursive(copied.source().folder);
  return listed ? std::optional(newest) : std::nullopt;
}

bool Works::markUploaded(const Work& work, const std::string& listedIn) {
  using namespace works;
  Json all = entries(listedIn);
  for (Json& entry : all)
    if (!work.name.empty() && nameOf(entry) == work.name) entry["uploaded"] = true;
  return report(write(listedIn, all));
}

int Works::buildCount() {
  const auto count = lib::Data::loadJson(works::countRecord);
  return count && count->is_number() ? static_cast<int>(std::clamp(count->get<double>(), 0.0, 1e9)) : 0;
}

void Works::countBuild() {
  if (const auto written = works::write(works::countRecord, buildCount() + 1); !written)
    lib::app().log.error("Cannot count the build: " + written.error);
}

void Works::tidyUp() {
  using namespace works;
  Json stored = entries();
  const auto listed = worksIn(stored);
  for (const std::string& name : files().list("data")) {
    if (name.ends_with(deletedEnding)) files().removeDirRecursive("data/" + name);
    if (!isPlainName(name) || leadsThroughLink("data/" + name + "/")) continue;
    undoKilledSave({name}, listed);
    settle(Folder({name}));
  }
  const Json paths = deletionList();
  deleteNoted(paths, listed);
  healList(std::move(stored));
  if (!paths.empty()) write(deleteRecord, Json::array());  // if it fails, the next start finds nothing more to delete
}

}  // namespace app
