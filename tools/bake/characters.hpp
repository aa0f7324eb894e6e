#pragma once

#include <nlohmann/json.hpp>

#include "assets.hpp"
#include "list.hpp"

namespace bake {

/// The parts of which children build characters: face parts and bodies, each a small skeleton with its pictures.
///   part TYPE/NAME DRAWING name=value ...                    a face part; sided ones are named <n>_l
///   role NAME body=DRAWING hand=DRAWING leg=DRAWING ...      a body with its limbs; holds= and back= add to the hands
///   skeleton NAME DRAWING name=value ...                     a skeleton that is no part of a character
///   motion TYPE ANIMATION,... PIECE,... CHANNEL TIME:VALUE ...   moves pieces in every part of the type that has them;
///                                                            "even" before the times: without slowing down at each
///   reach, follow, along ...                                 pieces that find their place, see constraints.hpp
///   parts LIST TYPE/NAME ...                                 a list of face parts for the app's parts configuration
class Characters {
 public:
  /// The lines must outlive this object.
  explicit Characters(const std::vector<Line>& lines);

  void orderPictures(Assets& assets);
  /// Orders the pictures for the picker's cells and for dragging. Those of `orderPictures` must have been rendered.
  void orderThumbnails(Assets& assets);
  /// Writes every part's skeleton, and the lists of parts and roles.
  void writeDocuments(Assets& assets) const;

  /// A bounding box in the units of the drawing, y downwards. It begins empty.
  struct Box {
    double left = 1e9, top = 1e9, right = -1e9, bottom = -1e9;
    void add(const Box& other);
    double width() const { return right - left; }
    double height() const { return bottom - top; }
    double x() const { return (left + right) / 2; }
    double y() const { return (top + bottom) / 2; }
  };

  /// A bone of a skeleton and what it shows: a few sheets of the drawing that move together, or nothing.
  struct Piece {
    std::string name = {};
    std::string sheets = {};        // their ids, separated by commas
    std::string parent = "root";    // the piece that it hangs on
    double length = 0;              // to its tip, which lies to the right of its joint; 0 if nobody asks for it
    std::vector<double> line = {};  // see `curvesOf`; empty if other pieces can't lie along this one
    double jointX = 0, jointY = 0;  // the point that it turns around
    bool hasPivot = false;          // whether the drawing tells that point
    double restX = 1, restY = 1;    // its scale at rest; nearly 0 keeps it out of sight until a motion shows it
    bool shown() const { return restX > .5 && restY > .5; }
  };

  /// A drawing with its pieces: a whole face part, or the body, a hand or a leg of a role.
  struct Limb {
    std::string name = {};  // the names of its pieces begin with it
    std::string folder = {}, thumbnail = {}, drawing = {};
    double scale = 1;     // pixels of its pictures in a unit of the drawing
    double x = 0, y = 0;  // its place in the role, measured from the hips, y downwards
    bool flip = false;
    std::vector<Piece> pieces = {};
    const Line* line = nullptr;
    Values extras = {};  // the drawings of what a hand holds and has behind it

    /// Returns the drawing with only the given sheets, at the given scale.
    Drawing drawn(const std::string& sheets, double size) const;
    std::string picture(const Piece& piece) const { return folder + "/images/" + piece.name + ".png"; }
  };

  /// A skeleton. A role has five limbs, the left leg first and the body last; any other part has one.
  struct Part {
    std::string type = {}, name = {};
    std::vector<Limb> limbs = {};
    nlohmann::ordered_json constraints = {};
    bool isRole() const { return type == "roles1"; }
    std::string folder() const { return "spine/shape/" + type + (name.empty() ? "" : "/" + name); }
  };

  /// Returns null when there is no such part.
  const Part* find(std::string_view type, std::string_view name) const;
  // These return the box of a piece, and of all that is seen of a limb at rest. Its pictures must have been rendered.
  static Box box(const Assets& assets, const Limb& limb, const Piece& piece);
  static Box box(const Assets& assets, const Limb& limb);
  /// Returns the point of a body's drawing where the head stands.
  static std::pair<double, double> neck(const Part& role);

 private:
  struct Motion {
    std::string type, animation, piece, channel;
    std::vector<std::string> keys;
    std::string place;  // file and line
  };

  struct Event {
    std::string type, animation, name;
    double time;  // seconds
  };

  void addPart(const Line& line);
  void addMotion(const Line& line);
  void addEvent(const Line& line);
  void addSkeleton(const Line& line);
  void addConstraint(const Line& line);
  void addRole(const Line& line);
  /// Throws when a face part is larger than the app allows.
  void checkSize(const Part& part, const Assets& assets) const;
  void writeSkeleton(const Part& part, Assets& assets) const;
  /// Returns the piece of the part that a motion moves, or null.
  static const Piece* moved(const Part&, const Motion&);
  /// Returns the animations that the motions give to a part.
  nlohmann::ordered_json animations(const Part& part) const;

  std::vector<Part> parts_;
  std::vector<Motion> motions_;
  std::vector<Event> events_;
  std::map<std::string, std::vector<std::string>> lists_;  // the full names of parts, by the name of their list
  std::map<std::string, double> thumbnailScales_;
};

}  // namespace bake
