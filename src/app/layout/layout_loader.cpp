/*
 * Builds display objects from layout documents. `createLayoutJson` finds or reads the decoded
 * document, and `LayoutBuilder` walks its elements, calling itself for groups, and chooses a kind
 * of object by the settings in an element's name. Objects point into the document and keep it
 * alive, so the cache can hold it weakly, and `clone` can build an element again without reading
 * anything.
 */
#include "app/layout/layout_loader.hpp"

#include <ranges>

#include "engine/display/shapes.hpp"
#include "engine/graphics/texture.hpp"
#include "engine/run.hpp"
#include "lib/app.hpp"
#include "lib/files/data.hpp"
#include "lib/graphics/color.hpp"
#include "lib/graphics/images.hpp"
#include "lib/graphics/zoom.hpp"
#include "lib/touch/button.hpp"

namespace app {
namespace {

using engine::DisplayObject;

// "menu" becomes "assets/psd/menu/layout.json", while a path that ends in .json is used as it is.
std::string layoutFile(const std::string& layoutPath) {
  return layoutPath.ends_with(".json") ? layoutPath : "assets/psd/" + layoutPath + "/layout.json";
}

bool isLoaded(const LayoutElement& element) { return element.setting.value("load") != "0"; }

bool hasPicture(const LayoutElement& element) { return !element.isGroup && !element.setting.value("rect"); }

// Weak entries let a document go with the last object or caller that holds it; the next request
// then reads the file again.
struct DecodedLayouts : std::map<std::string, std::weak_ptr<const LayoutDocument>> {};

/// Makes the objects of one document. Each of them holds the document through its element.
struct LayoutBuilder {
  // A reference, so a builder must not outlive the caller's string. Here builders live for one
  // expression.
  const std::string& layoutPath;
  // Only owns: it may be the document itself or, in `clone`, a pointer to one element that shares
  // its ownership.
  std::shared_ptr<const void> document;

  std::shared_ptr<LayoutNode> node(const std::vector<LayoutElement>& elements) const {
    auto node = std::make_shared<LayoutNode>(layoutPath);
    // An element with "load=0" is skipped together with its children, and its picture is never
    // loaded.
    for (const LayoutElement& element : elements | std::views::filter(isLoaded)) node->addChild(build(element));
    return node;
  }

  std::shared_ptr<DisplayObject> build(const LayoutElement& element) const {
    const lib::Settings& setting = element.setting;
    const auto object = create(element);
    object->name = element.key;
    // The pair makes a shared pointer that points to the element but owns the document, so the
    // element stays valid as long as the object has its info.
    object->data<LayoutInfo>() = {{document, &element}, hasPicture(element) ? imageFile(element) : ""};
    object->setVisible(!setting.isOn("hide"));
    if (setting.value("button")) lib::Component::add<lib::Button>(*object);
    return object;
  }

  std::shared_ptr<DisplayObject> create(const LayoutElement& element) const {
    // The order decides when several settings meet: a group ignores "rect", and a rectangle
    // ignores "placeholder".
    if (element.isGroup) return group(element);
    if (element.setting.value("rect")) return rectangle(element);
    if (element.setting.isOn("placeholder")) return placeholder(element);
    return image(element);
  }

  std::shared_ptr<DisplayObject> group(const LayoutElement& element) const {
    const auto group = node(element.children);
    // Done after `node` has added the children, since the middle depends on them.
    if (element.setting.value("button")) group->centering();  // it shrinks about its middle when pressed
    return group;
  }

  static std::shared_ptr<DisplayObject> placeholder(const LayoutElement& element) {
    const auto place = std::make_shared<engine::Group>();
    place->setPosition(element.x, element.y);
    return place;
  }

  static std::shared_ptr<DisplayObject> rectangle(const LayoutElement& element) {
    const auto& screen = lib::app().screen;
    // A background takes the screen's middle and size instead of the element's own.
    const auto box = element.setting.isOn("bkg")
                         ? std::make_shared<engine::Rectangle>(screen.cx, screen.cy, screen.rw, screen.rh)
                         : std::make_shared<engine::Rectangle>(element.x, element.y, element.width, element.height);
    box->setColor(lib::hexColor(*element.setting.value("rect")));
    box->setHitTestable(element.setting.isOn("hit"));
    return box;
  }

  std::shared_ptr<DisplayObject> image(const LayoutElement& element) const {
    const lib::Settings& setting = element.setting;
    const std::string file = imageFile(element);
    engine::Size size{element.width, element.height};
    // A borrowed picture has its own size, which replaces that of the element; if it is unknown,
    // the element's size remains.
    if (setting.value("ref")) size = lib::app().images->getImageInfo(file).value_or(size);
    auto texture = engine::run().textures->load(file);
    if (!texture) throw engine::Error(layoutPath + ": cannot load " + file);

    const auto image = std::make_shared<engine::Image>(std::move(texture), size);
    image->setPosition(element.x, element.y);
    image->setScale(element.xScale, element.yScale);
    if (setting.isOn("bkg")) {
      const auto& screen = lib::app().screen;
      // The zoom comes before the flip and the offset: the flip then mirrors the final scale, and
      // the offset starts from the screen's middle and is not scaled.
      lib::zoomObject(*image, {screen.rw, screen.rh}, lib::Fit::zoomEven);
      image->setPosition(screen.cx, screen.cy);
    }
    if (setting.isOn("flipX")) image->scale(-1, 1);
    image->translate(setting.number("offsetX"), setting.number("offsetY"));
    return image;
  }

  /// "ref=show.psd,panel" borrows the picture of another layout.
  std::string imageFile(const LayoutElement& element) const {
    const std::string ref = element.setting.value("ref").value_or("");
    const std::string ending = "." + element.setting.value("ext").value_or("png");
    const std::string separator = ".psd,";
    const size_t end = ref.find(separator);
    // Without the separator the picture comes from this layout's own folder, named after `type`.
    // Otherwise "show.psd,panel" is cut at 4 and read on from 9, which gives
    // "assets/psd/show/images/panel.png".
    if (end == ref.npos) return LayoutLoader::getImagePath(layoutPath) + element.type + ending;
    return LayoutLoader::getImagePath(ref.substr(0, end)) + ref.substr(end + separator.size()) + ending;
  }
};

}  // namespace

std::shared_ptr<const LayoutDocument> LayoutLoader::createLayoutJson(const std::string& layoutPath) {
  const std::string file = layoutFile(layoutPath);
  auto& cached = lib::app().shared<DecodedLayouts>()[file];
  // In test mode a document still in use is read again too, so a changed file shows at once.
  if (auto held = cached.lock(); held && !lib::app().config.testMode) return held;
  const auto json = lib::Data::loadJson(file, engine::Directory::resource);
  if (!json) throw engine::Error("cannot read the layout " + file);
  auto document = std::make_shared<const LayoutDocument>(decodeLayout(*json));
  // Stored only after decoding has succeeded; if reading or decoding throws, the entry stays as it
  // was.
  cached = document;
  return document;
}

std::shared_ptr<LayoutNode> LayoutLoader::createLayoutNode(const std::string& layoutPath,
                                                           std::shared_ptr<const LayoutDocument> data) {
  // A caller's own document takes precedence and does not enter the cache. `layoutPath` then still
  // decides where the pictures are looked for.
  const auto document = data ? std::move(data) : createLayoutJson(layoutPath);
  return LayoutBuilder{layoutPath, document}.node(document->layout);
}

std::string LayoutLoader::getImagePath(const std::string& layoutPath) {
  const std::string file = layoutFile(layoutPath);
  // Cuts off the file name: "assets/psd/menu/layout.json" leads to "assets/psd/menu/images/".
  return file.substr(0, file.rfind('/')) + "/images/";
}

std::shared_ptr<DisplayObject> LayoutLoader::clone(const std::string& layoutPath, const DisplayObject& original) {
  const LayoutElement& element = infoOf(original);
  // The copy shows the element as the layout describes it, not what has been done to the original
  // since. `layoutPath` must be the original's, or its pictures are looked for in another folder.
  // The new object has no parent yet.
  return LayoutBuilder{layoutPath, original.findData<LayoutInfo>()->element}.build(element);
}

}  // namespace app
