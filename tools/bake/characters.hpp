#pragma once

#include "assets.hpp"
#include "list.hpp"

#include <nlohmann/json.hpp>

namespace bake {

/// The parts of which children build characters: face parts and bodies, each a small skeleton with its pictures.
///   part TYPE/NAME DRAWING name=value ...                    a face part; sided ones are named <n>_l
///   role NAME body=DRAWING hand=DRAWING leg=DRAWING ...      a body with its limbs; holds= and back= add to the hands
///   skeleton NAME DRAWING name=value ...                     a skeleton that is no part of a character
///   motion TYPE ANIMATION,... PIECE,... CHANNEL TIME:VALUE ...   moves pieces in every part of the type that has them;
///                                                            "even" before the times: without slowing down at each
class Characters {
 public:
  explicit Characters(const std::vector<Line>& lines);

  void orderPictures(Assets& assets);
  /// Picker cells and drag pictures: their sizes follow from the pictures above.
  void orderThumbnails(Assets& assets);
  void writeDocuments(Assets& assets) const;

  struct Box {  ///< in the units of the drawing
    double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
    void add(const Box& other);
    double width() const { return right - left; }
    double height() const { return bottom - top; }
    double x() const { return (left + right) / 2; }
    double y() const { return (top + bottom) / 2; }
  };

  struct Piece {  ///< one attachment: a few sheets of the drawing that stay together
    std::string name = {}, sheets = {};
    double jointX = 0, jointY = 0;  ///< what it turns around
    double restX = 1, restY = 1;    ///< its scale at rest; nearly 0 keeps it out of sight until a motion shows it
    bool shown() const { return restX > .5 && restY > .5; }
  };

  struct Limb {             ///< a drawing with its pieces: a whole face part, or the body, a hand or a leg of a role
    std::string name = {};  ///< the names of its pieces begin with it
    std::string folder = {}, thumbnail = {}, drawing = {};
    double scale = 1, x = 0, y = 0;  ///< place in the role, seen from the hips, y down
    bool flip = false;
    std::vector<Piece> pieces = {};
    const Line* line = nullptr;
    Values extras = {};  ///< what a hand holds and has behind it
    Drawing drawn(const std::string& sheets, double size) const;
    std::string picture(const Piece& piece) const { return folder + "/images/" + piece.name + ".png"; }
  };

  struct Part {
    std::string type = {}, name = {};
    std::vector<Limb> limbs = {};
    std::string folder() const { return "spine/shape/" + type + (name.empty() ? "" : "/" + name); }
  };

  const Part* find(const std::string& type, const std::string& name) const;
  /// The paint of a piece, or of all that is seen of a limb at rest, in the limb's drawing.
  static Box box(const Assets& assets, const Limb& limb, const Piece& piece);
  static Box box(const Assets& assets, const Limb& limb);
  /// The point of a body's drawing where the head stands.
  static std::pair<double, double> neck(const Part& role);

 private:
  struct Motion {
    std::string type, animation, piece, channel;
    std::vector<std::string> keys;
  };

  void addPart(const Line& line);
  void addMotion(const Line& line);
  void addSkeleton(const Line& line);
  void addRole(const Line& line);
  nlohmann::ordered_json animations(const Part& part) const;

  std::vector<Part> parts;
  std::vector<Motion> motions;
  std::map<std::string, double> thumbnailScales;
};

}  // namespace bake
