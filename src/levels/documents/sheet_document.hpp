#pragma once
// Sprite-sheet documents. A level sprite only names its picture: a document, a sheet of that document and a sprite of
// that sheet. The document tells where the sprite lies in the sheet's picture, and which animations there are.
//
//   auto& document = TBDocumentLoader::sceneNodeForTBDocument("garden.sheet", settings);
//   const int frame = document.sheetOptionsForImageNamed("garden")->frameNumber("hedge");
//
// A lookup that finds nothing writes console lines and returns nothing.

#include <map>
#include <optional>
#include <string>
#include <tuple>

#include "engine/display/sprite.hpp"
#include "levels/documents/settings.hpp"

namespace levels {

/// The frames of one sheet.
class SheetOptions {
 public:
  explicit SheetOptions(const QMDictionary& sheet);

  const std::vector<engine::Sheet::Frame>& frames() const { return frames_; }
  /// Returns the number of the last frame with that name, counted from 1, or 0 when there is none.
  int frameNumber(const std::string& spriteName) const;
  /// Cuts a picture of the images folder into these frames. All sprites of the picture share the result, which is
  /// freed with the last of them. Returns null when the file is missing or damaged.
  engine::SheetRef imageSheet(const std::string& image, const QuillmapSettings&);

 private:
  std::vector<engine::Sheet::Frame> frames_;
  engine::Size contentSize_;
  std::map<std::string, int> frameIndex_;
  std::map<std::string, std::weak_ptr<const engine::Sheet>> imageSheets_;  // by the picture's path
};

/// One sprite-sheet document.
class TBSceneNode {
 public:
  /// `name` is only for messages.
  TBSceneNode(std::string name, const std::optional<QMDictionary>& root);

  std::optional<QMDictionary> dictionaryForSheetNamed(const std::string& sheetName) const;
  std::optional<QMDictionary> dictionaryForSpriteNamed(const std::string& spriteName,
                                                       const std::string& sheetName) const;
  std::optional<QMDictionary> dictionaryForAnimationNamed(const std::string& animName) const;
  /// Returns the frames of a sheet, or null. They are read at the first call and cached.
  SheetOptions* sheetOptionsForImageNamed(const std::string& sheetName);

 private:
  std::string name_;
  std::map<std::string, QMDictionary> sheets_, animations_;
  std::map<std::string, SheetOptions> options_;
};

/// Reads each document once and keeps it for as long as the app lives.
class TBDocumentLoader {
 public:
  /// Seeks the document in the images folder, then in the folder "zcapture" beside it, then under its bare name. One
  /// that is nowhere counts as empty.
  static TBSceneNode& sceneNodeForTBDocument(const std::string& name, const QuillmapSettings&);
  /// Returns whether the folder "zcapture" has this document. Its sprites are then placeholders without a picture.
  static bool isCaptured(const std::string& name, const QuillmapSettings&);
  /// Forgets all documents.
  static void clearInfo();

 private:
  struct Found {
    TBSceneNode* node;
    bool captured;
  };
  const Found& find(const std::string& name, const QuillmapSettings&);

  using Path = std::pair<engine::Directory, std::string>;
  std::map<Path, TBSceneNode> scenes_;  // by the file that was read
  std::map<std::tuple<engine::Directory, std::string, std::string>, Found, std::less<>> found_;  // by folder and name
};

}  // namespace levels
