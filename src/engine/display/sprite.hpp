#pragma once
// Sprite sheets, and sprites that show one of their frames or play a sequence of them.
//
//   auto sheet = loadSheet("images/tomato.png", Sheet::grid(100, 100, 6, {600, 100}));
//   auto splash = stage.add<Sprite>(sheet, std::vector<Sprite::Sequence>{{.name = "fly", .frames = {1, 2, 3}}});
//   splash->play();

#include <string>
#include <vector>

#include "engine/core/events.hpp"
#include "engine/display/shapes.hpp"
#include "engine/graphics/texture.hpp"

namespace engine {

/// A texture cut into frames. The frames are measured from its top left corner, as if the whole texture had the size
/// `contentSize`, so they stay valid when the file has another resolution.
struct Sheet {
  struct Frame {
    double x = 0, y = 0, width = 0, height = 0;
    std::string spriteName = {};  // optional, for finding a frame by name
  };
  TextureRef texture;
  Size contentSize;
  std::vector<Frame> frames;

  /// Returns `count` frames of equal size that fill a sheet of the size `content` row by row.
  static std::vector<Frame> grid(double width, double height, int count, Size content);
};
using SheetRef = std::shared_ptr<const Sheet>;

/// Returns null if the file is missing or damaged. Without a content size, one pixel of the file is one unit.
SheetRef loadSheet(const std::string& file, std::vector<Sheet::Frame> frames, Size content = {},
                   Directory = Directory::resource);

/// Sent to a sprite's listeners when a sequence with a `loopCount` has been played to its end.
struct SequenceEnded {};

/// A sprite has the size of the frame that it shows, centred on its origin. Frames count from 1. For a frame that the
/// sheet lacks, it shows nothing and has no size.
class Sprite : public Shape {
 public:
  struct Sequence {
    std::string name;
    std::vector<int> frames;  // numbers of the sheet's frames
    double time = 1000;       // ms for one pass through all frames
    int loopCount = 0;        // the number of passes; 0 plays for ever
    SheetRef sheet = {};      // if set, it is used in place of the sprite's sheet
  };
  /// Shows one still frame of the sheet.
  Sprite(SheetRef, int frame);
  /// Shows the first frame of the first sequence, until `play` is called.
  Sprite(SheetRef, std::vector<Sequence>);
  const char* kind() const override { return "sprite"; }

  /// Plays on from the present frame, or from the first one if the last pass is over.
  void play();
  void pause();
  bool playing() const { return playing_.active(); }
  /// Switches to a sequence and pauses at its first frame. An unknown name does nothing.
  void setSequence(const std::string& name);
  const std::string& sequence() const { return sequences_[sequence_].name; }
  /// Shows a frame of the present sequence, counted from 1. A number outside the sequence does nothing.
  void setFrame(int);
  int frame() const { return frame_; }
  /// Returns the sheet of the present sequence, or null if its file is missing.
  const Sheet* sheet() const;

  double width() const override;
  double height() const override;
  Bounds localBounds() const override { return Bounds::around({}, {width(), height()}); }

 protected:
  Patch patch(const Matrix& toPixels) override;
  void onRemove() override { pause(); }

 private:
  /// Returns the sheet's frame that is showing, or null if the sheet lacks it.
  const Sheet::Frame* shown() const;
  void step(double now);
  void show(int frame);

  SheetRef sheet_;
  std::vector<Sequence> sequences_;
  size_t sequence_ = 0;
  int frame_ = 1;
  double played_ = 0;  // ms since the first frame of the sequence
  double last_ = 0;    // frame clock at the last step
  ScopedSubscription playing_;
};

}  // namespace engine
