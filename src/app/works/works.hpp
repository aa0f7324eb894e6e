#pragma once
// The store of the child's works. Nothing else reads or writes its records in the documents directory:
//
//   data/<name>/          a work: "data.json", "thumb.png", and each painting as "<paint>.png" and "<paint>_small.png"
//   data/<name>@deleted/  the rest of a deleted work, if the app was killed meanwhile; the next start deletes it
//   saved.data            the list of works, the oldest first: [{"name", "uploaded", "id"}]
//   delete.data           what the next start deletes if no work needs it: the old paintings of works that were edited
//   course_build_record   the number of finished builds
//
//   const Work work = Work::fresh();            // when the editor opens; for a re-edit: Work::at(document.source)
//   if (!Works::save(work, *roleGroup)) stay();  // the child has seen the alert, and may try again
//
// Wherever the app is killed and whichever write fails, every work stays whole: it is the old one or the new one. A
// call that returns false or nothing has shown the alert "Not enough storage." once.

#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "app/character/character_document.hpp"

namespace engine {
class Group;
}

namespace app {

struct Work {
  /// The name of its folder: letters, digits, "_" and "-".
  std::string name;
  /// Whether the online gallery has it.
  bool uploaded = false;
  /// The server's id of a downloaded work, as it was received; else null.
  engine::Json id = {};

  /// Returns a work with a new random name. Nothing is written until it is saved.
  static Work fresh();
  /// Does the same for a work from the server, which counts as uploaded.
  static Work downloaded(const engine::Json& id, bool isFreeMode);
  /// Returns the work whose folder this is, by its name alone.
  static Work at(const CharacterSource&);

  CharacterSource source() const { return {"data/" + name + "/"}; }
  /// Returns the path of its picture in the documents directory.
  std::string thumbnail() const { return source().folder + "thumb.png"; }
  /// Whether it was downloaded with a document that says "isFreeMode".
  bool isFreeCut() const { return name.starts_with("free_"); }
  /// Reads its document. One that is missing or unreadable gives a character without parts.
  CharacterDocument document() const;
  /// Returns the paths of the paintings that its document names and its folder holds, in the document's order.
  std::vector<std::string> paintFiles() const;
};

struct Works {
  /// The file that lists the works.
  static constexpr const char* record = "saved.data";

  /// Returns all works, the oldest first. A damaged list is set aside and made again from the folders.
  static std::vector<Work> list();
  /// Returns the same in the order in which the screens show them.
  static std::vector<Work> newestFirst();

  /// Writes the parts among the group's children as this work: paintings, thumbnail and document. The work becomes the
  /// newest of the list, not uploaded and without an id. The thumbnail shows the group as it is on the screen, so hide
  /// selection outlines first. Nothing moves on the screen, and nothing throws.
  [[nodiscard]] static bool save(const Work&, engine::Group& role);
  /// Deletes the work's folder and takes it off the list. On false it is still listed.
  [[nodiscard]] static bool remove(const Work&);

  /// The first step of storing a `Work::downloaded`: fills its folder from one with "data.json", "thumb.png" and the
  /// paintings. It may run beside the loop, and so shows no alert; after a failure the folder is gone again.
  [[nodiscard]] static bool copyIn(const Work&, const CharacterSource& from);
  /// The second step: lists it as the newest. When a work with its id is listed already, that one becomes the newest
  /// instead. Returns the listed work; a new folder that is not listed is deleted.
  [[nodiscard]] static std::optional<Work> import(const Work&, const std::string& listedIn = record);
  /// Notes that the online gallery has it. A work that is not listed is left alone.
  [[nodiscard]] static bool markUploaded(const Work&, const std::string& listedIn = record);

  /// Returns the number of finished builds; a record that is no number counts as 0.
  static int buildCount();
  /// Adds one build. Call it once for a visit to the editor; a failure is only logged.
  static void countBuild();

  /// For the app's start: deletes what waits for it. A save that was cut short is finished if its document is in place,
  /// and undone if not. So is the copy of a download. Then it lists every whole work that the list has lost.
  static void tidyUp();
};

}  // namespace app
