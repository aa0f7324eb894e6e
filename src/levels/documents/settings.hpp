#pragma once
// The settings and lists that all levels share. They last as long as the app.

#include <memory>
#include <string>
#include <vector>

#include "engine/display/object.hpp"
#include "engine/files/directory.hpp"
#include "levels/documents/property_list.hpp"

namespace levels {

class QuillmapLoader;

/// Where documents and pictures are sought. A level keeps the settings with which it was loaded, for the sprites that
/// it makes later.
struct QuillmapSettings {
  std::string levelsSubfolder = "assets/levels";
  std::string imagesSubfolder = "assets/levels/sprites";  // sheet pictures and sprite-sheet documents
  engine::Directory resourceDir = engine::Directory::resource;
  bool dynamicLoad = false;  // layers and batches do not build their sprites but list them in `dynamicLoadedSprites`

  std::weak_ptr<engine::Group> directorGroup = {};  // for what belongs to no level

  /// Puts an object into `directorGroup`, if there is one.
  void qm_addToDirectorGroup(const std::shared_ptr<engine::DisplayObject>&) const;
  std::string imageFileWithFolder(const std::string& file) const {
    return imagesSubfolder.empty() ? file : imagesSubfolder + "/" + file;
  }
};

struct QMSettings {
  static QMSettings& sharedInstance();

  /// The loaded levels, the oldest first. A sprite may follow a path of any of them.
  std::vector<std::weak_ptr<QuillmapLoader>> levels;

  struct PendingSprite {
    QMDictionary info;
    std::weak_ptr<engine::Group> parent;  // the layer or batch in which the document puts it
  };
  std::vector<PendingSprite> dynamicLoadedSprites;

  // Counters for the names of nodes that a document leaves unnamed, and for `identityText`.
  int untitledSprites = 0, untitledLayers = 0, untitledBatches = 0;
  long identities = 0;
};

}  // namespace levels
