#include "levels/documents/sheet_document.hpp"

#include <algorithm>

#include "engine/files/files.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"

namespace levels {
namespace {

const char* const spritesKey = "Sheet_Sprites_Info";

/// Returns the folder that holds a file or another folder, with its closing slash. It is empty at the top.
std::string parentFolder(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

}  // namespace

SheetOptions::SheetOptions(const QMDictionary& sheet) : contentSize_(sheet.sizeForKey("NpotSize")) {
  const auto sprites = sheet.dictForKey(spritesKey).value_or(QMDictionary());
  for (const auto& key : sprites.allKeys()) {
    const auto texture = sprites.dictForKey(key).value_or(QMDictionary()).dictForKey("TextureProperties");
    if (!texture) continue;
    const auto [origin, size] = texture->rectForKey("Frame");
    frames_.push_back({origin.x, origin.y, size.width, size.height, texture->stringForKey("Name")});
    frameIndex_[frames_.back().spriteName] = int(frames_.size());
  }
}

int SheetOptions::frameNumber(const std::string& spriteName) const {
  const auto found = frameIndex_.find(spriteName);
  return found == frameIndex_.end() ? 0 : found->second;
}

engine::SheetRef SheetOptions::imageSheet(const std::string& image, const QuillmapSettings& settings) {
  const std::string path = settings.imageFileWithFolder(image);
  auto& shared = imageSheets_[path];
  auto sheet = shared.lock();
  if (!sheet) sheet = engine::loadSheet(path, frames_, contentSize_, settings.resourceDir);
  if (!sheet) sheet = engine::loadSheet(path, frames_, contentSize_);
  if (!sheet) console("QUILLMAP ERROR: Image " + path + " could not be loaded.");
  shared = sheet;
  return sheet;
}

TBSceneNode::TBSceneNode(std::string name, const std::optional<QMDictionary>& root) : name_(std::move(name)) {
  if (!root) return;
  for (const auto& sheet : root->arrayForKey("SHEETS_INFO").dictionaries())
    sheets_[sheet.stringForKey("SheetName")] = sheet;
  for (const auto& animation : root->arrayForKey("TB_ANIMATIONS_LIST").dictionaries())
    animations_[animation.stringForKey("UniqueName")] = animation;
}

std::optional<QMDictionary> TBSceneNode::dictionaryForSheetNamed(const std::string& sheetName) const {
  if (const auto sheet = sheets_.find(sheetName); sheet != sheets_.end()) return sheet->second;
  console("Could not find info for sheet named " + sheetName + " in document named " + name_);
  return std::nullopt;
}

std::optional<QMDictionary> TBSceneNode::dictionaryForSpriteNamed(const std::string& spriteName,
                                                                  const std::string& sheetName) const {
  if (const auto sheet = sheets_.find(sheetName); sheet == sheets_.end())
    console("Could not find sheet named " + sheetName);
  else if (auto sprite = sheet->second.dictForKey(spritesKey).value_or(QMDictionary()).dictForKey(spriteName))
    return sprite;
  else
    console("Info for sprite named " + spriteName + " could not be found in sheet named " + sheetName);
  console("Could not find info for sprite named " + spriteName + " in sheet name " + sheetName + " in document name " +
          name_);
  return std::nullopt;
}

std::optional<QMDictionary> TBSceneNode::dictionaryForAnimationNamed(const std::string& animName) const {
  if (const auto animation = animations_.find(animName); animation != animations_.end()) return animation->second;
  console("Could not find info for animation named " + animName + " in document named " + name_);
  return std::nullopt;
}

SheetOptions* TBSceneNode::sheetOptionsForImageNamed(const std::string& sheetName) {
  if (const auto built = options_.find(sheetName); built != options_.end()) return &built->second;
  if (const auto sheet = sheets_.find(sheetName); sheet != sheets_.end() && sheet->second.dictForKey(spritesKey))
    return &options_.emplace(sheetName, sheet->second).first->second;
  console("Could not find sheet named " + sheetName);
  console("Could not find option table for sheet named " + sheetName + " in document named " + name_);
  return nullptr;
}

TBSceneNode& TBDocumentLoader::sceneNodeForTBDocument(const std::string& name, const QuillmapSettings& settings) {
  return *lib::app().shared<TBDocumentLoader>().find(name, settings).node;
}

bool TBDocumentLoader::isCaptured(const std::string& name, const QuillmapSettings& settings) {
  return lib::app().shared<TBDocumentLoader>().find(name, settings).captured;
}

void TBDocumentLoader::clearInfo() { lib::app().shared<TBDocumentLoader>() = {}; }

const TBDocumentLoader::Found& TBDocumentLoader::find(const std::string& name, const QuillmapSettings& settings) {
  const auto directory = settings.resourceDir;
  const auto request = std::tie(directory, settings.imagesSubfolder, name);
  if (const auto known = found_.find(request); known != found_.end()) return known->second;

  const auto& files = *engine::run().files;
  const auto isFile = [&](auto& path) { return files.exists(path, directory) && !files.isDirectory(path, directory); };
  const std::string captured = parentFolder(settings.imagesSubfolder) + "zcapture/" + name;
  const std::string places[] = {settings.imageFileWithFolder(name), captured, name};
  const auto place = std::ranges::find_if(places, isFile);
  const Path path{directory, place == std::end(places) ? places[0] : *place};
  if (!scenes_.contains(path)) {
    std::optional<QMDictionary> root;
    if (const auto text = isFile(path.second) ? files.read(path.second, directory) : std::nullopt)
      root = QMDictionary::read(*text, path.second);
    else
      console("QUILLMAP ERROR: Tilebinder Document " + name + " was not found.");
    scenes_.try_emplace(path, name, root);
  }
  return found_.emplace(request, Found{&scenes_.at(path), isFile(captured)}).first->second;
}

}  // namespace levels
