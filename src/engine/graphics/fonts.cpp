/*
 * Finds fonts through fontconfig, opens them with SDL_ttf, and measures text or renders it into
 * textures. Both measuring and rendering first ask for a face that suits the text, which sets the
 * size on a shared font object. Finished labels are remembered by weak references, so a texture
 * lives only as long as someone outside uses it.
 */
#include "engine/graphics/fonts.hpp"

#include <SDL_ttf.h>
#include <fontconfig/fontconfig.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/files/files.hpp"
#include "engine/run.hpp"

namespace engine {
namespace fonts {

constexpr size_t longestLine = 1000;  // bytes; names and messages from outside may be endless
constexpr double measured = 96;       // pixels; lines are measured at this size and scaled

// Decodes UTF-8 for the search for a font. Control characters such as line breaks are left out,
// since a font without them would otherwise count as lacking letters.
std::u32string letters(const std::string& text) {
  std::u32string result;
  const auto* bytes = reinterpret_cast<const FcChar8*>(text.data());
  for (int at = 0, end = static_cast<int>(std::min(text.size(), longestLine)); at < end;) {
    FcChar32 letter = 0;
    const int used = FcUtf8ToUcs4(bytes + at, &letter, end - at);
    if (used > 0 && letter >= ' ' && letter <= 0x10ffff) result += char32_t(letter);
    // A malformed byte yields no length, so it is skipped alone and the loop still advances.
    at += std::max(used, 1);
  }
  return result;
}

/// Returns the system's best font file for a wish such as "sans:bold", with these letters if there is one.
std::string match(const char* wish, const std::u32string& letters) {
  FcPattern* pattern = FcNameParse(reinterpret_cast<const FcChar8*>(wish));
  FcCharSet* set = FcCharSetCreate();
  for (char32_t letter : letters) FcCharSetAddChar(set, letter);
  FcPatternAddCharSet(pattern, FC_CHARSET, set);
  FcPatternAddBool(pattern, FC_SCALABLE, FcTrue);
  // Fontconfig expects both substitutions before a match: the first applies the user's
  // configuration, the second fills in what is still unset.
  FcConfigSubstitute(nullptr, pattern, FcMatchPattern);
  FcDefaultSubstitute(pattern);
  FcResult outcome;
  FcPattern* found = FcFontMatch(nullptr, pattern, &outcome);
  FcChar8* file = nullptr;
  if (found) FcPatternGetString(found, FC_FILE, 0, &file);
  // The file name belongs to the found pattern, so it is copied before that is destroyed.
  const std::string result = file ? reinterpret_cast<const char*>(file) : "";
  if (found) FcPatternDestroy(found);
  FcCharSetDestroy(set);
  FcPatternDestroy(pattern);
  return result;
}

}  // namespace fonts

struct Fonts::Faces {
  // Fonts must be closed while the library is still running.
  ~Faces() {
    for (auto& [file, face] : open) TTF_CloseFont(face);
    TTF_Quit();
  }

  TTF_Font* load(const std::string& file) {
    // A file that fails to open stays in the map as null, so it is not tried again.
    const auto [entry, isNew] = open.try_emplace(file);
    if (isNew && (entry->second = TTF_OpenFont(file.c_str(), 16)))
      TTF_SetFontHinting(entry->second, TTF_HINTING_NONE);  // widths grow evenly with the size
    return entry->second;
  }

  /// Returns a face that has the letters, set to this size in pixels.
  TTF_Font* face(Font font, double pixels, const std::string& text) {
    constexpr const char* wishes[] = {"Quicksand:bold", "sans", "sans:bold"};
    const char* wish = wishes[static_cast<int>(font)];
    // The value of the font indexes both arrays, so their order must follow that of the
    // enumeration.
    std::string& file = files[static_cast<int>(font)];
    if (file.empty()) file = fonts::match(wish, {});
    TTF_Font* face = load(file);
    const auto letters = fonts::letters(text);
    const auto lacks = [&](char32_t letter) { return !TTF_GlyphIsProvided32(face, letter); };
    // Another font is looked for only if the usual one is missing or lacks a letter. If that fails
    // too, the usual one serves, gaps and all.
    if (!face || std::any_of(letters.begin(), letters.end(), lacks))
      if (TTF_Font* other = load(fonts::match(wish, letters))) face = other;
    // The library takes whole points: an eighth of a pixel each at this resolution.
    if (face) TTF_SetFontSizeDPI(face, std::max(8, static_cast<int>(std::lround(pixels * 8))), 9, 9);
    return face;
  }

  std::string files[3];
  std::unordered_map<std::string, TTF_Font*> open;
};

Fonts::Fonts() : faces_(std::make_unique<Faces>()) { TTF_Init(); }

// Defined here because `Faces` must be complete where it is destroyed.
Fonts::~Fonts() = default;

void Fonts::setAppFont(const std::string& file) {
  const bool found = run().files->exists(file, Directory::resource);
  faces_->files[static_cast<int>(Font::app)] = found ? run().files->path(file, Directory::resource) : "";
  // The keys name the font by number and not by file, so old labels would otherwise still be
  // found.
  labels_.clear();
}

Size Fonts::measure(Font font, double size, const std::string& text) {
  int width = 0, height = 0;
  TTF_Font* face = faces_->face(font, fonts::measured, text);
  // Without a face, or if measuring fails, the text counts as having no width but keeps its line
  // height.
  if (!face || TTF_SizeUTF8(face, text.substr(0, fonts::longestLine).c_str(), &width, &height)) return {0, size};
  return {width * size / fonts::measured, height * size / fonts::measured};
}

TextureRef Fonts::label(Font font, double pixels, const std::string& text) {
  // Rounds to the eighths that a face can take, so that close sizes share a texture: 20.3 becomes
  // 20.25.
  pixels = std::round(std::clamp(pixels, 1.0, largestLetters) * 8) / 8;
  // The text comes last, so spaces in it cannot blur the parts of the key.
  const std::string key = std::to_string(static_cast<int>(font)) + " " + std::to_string(pixels) + " " + text;
  if (const auto known = labels_.find(key); known != labels_.end())
    if (auto held = known->second.lock()) return held;

  TTF_Font* face = faces_->face(font, pixels, text);
  SDL_Surface* drawn =
      face ? TTF_RenderUTF8_Blended(face, text.substr(0, fonts::longestLine).c_str(), {255, 255, 255, 255}) : nullptr;
  if (!drawn) return nullptr;
  Picture picture{drawn->w, drawn->h, {}};
  picture.pixels.reserve(static_cast<size_t>(drawn->w) * drawn->h * 4);
  for (int y = 0; y < drawn->h; ++y) {
    // Rows are found by the pitch, because they may be padded beyond the width.
    const auto* row = reinterpret_cast<const Uint32*>(static_cast<const char*>(drawn->pixels) +
                                                      static_cast<size_t>(y) * drawn->pitch);
    for (int x = 0; x < drawn->w; ++x)
      picture.pixels.insert(picture.pixels.end(), 4, static_cast<unsigned char>(row[x] >> 24));
  }
  SDL_FreeSurface(drawn);

  const TextureRef made = run().textures->make(picture);
  // Drops entries whose textures are gone, so the map does not grow with each text ever shown.
  std::erase_if(labels_, [](const auto& label) { return label.second.expired(); });
  labels_[key] = made;
  return made;
}

}  // namespace engine
