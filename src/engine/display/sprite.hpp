#pragma once
// Pictures that share a file, still or played one after the other.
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

/// A frame's box is in units of `contentSize` and scales when the file has other pixels.
struct Sheet {
  struct Frame {
    double x = 0, y = 0, width = 0, height = 0;
    std::string spriteName = {};  // for those who find frames by name
  };
  TextureRef texture;
  Size contentSize;
  std::vector<Frame> frames;

  /// Equal frames in rows, from the top left.
  static std::vector<Frame> grid(double width, double height, int count, Size content);
};
using SheetRef = std::shared_ptr<const Sheet>;

/// Nothing when the file is missing or damaged. Without a size one pixel of the file is one unit.
SheetRef loadSheet(const std::string& file, std::vector<Sheet::Frame> frames, Size content = {},
                   Directory = Directory::resource);

/// Has the size of the frame that it shows, about its centre. Frames count from 1; one that the sheet lacks is empty.
class Sprite : public Shape {
 public:
  struct Sequence {
    std::string name;
    std::vector<int> frames;
    double time = 1000;   // one pass, ms
    int loopCount = 0;    // 0: for ever
    SheetRef sheet = {};  // another one than the sprite's
  };
  /// One still frame.
  Sprite(SheetRef, int frame);
  Sprite(SheetRef, std::vector<Sequence>);
  const char* kind() const override { return "sprite"; }

  /// Goes on after a pause, and from the first frame once the last loop is over.
  void play();
  void pause();
  bool playing() const { return playing_.active(); }
  /// Stops at the first frame of the sequence; an unknown name changes nothing.
  void setSequence(const std::string& name);
  const std::string& sequence() const { return sequences_[sequence_].name; }
  /// Counts within the sequence; beyond its end nothing happens.
  void setFrame(int);
  int frame() const { return frame_; }
  /// The sheet that the present sequence shows, or null when its file is missing.
  const Sheet* sheet() const;

  double width() const override;
  double height() const override;
  Bounds localBounds() const override { return Bounds::around({}, {width(), height()}); }

 protected:
  Patch patch(const Matrix& toPixels) override;
  void onRemove() override { pause(); }

 private:
  /// Nothing when the sheet lacks it.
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
