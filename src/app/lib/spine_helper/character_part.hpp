#pragma once
// What a character is made of: a head, a part of the face, a body, a hand or a leg, drawn or cut from paper. What a
// kind has no use for does nothing. Points are on the screen. `remove()` lets go of all that a part holds.

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/lib/spine_helper/character_document.hpp"
#include "engine/display/shapes.hpp"

namespace app {

class MemberContainer;
class PaperSurface;
class SpineAnimation;

class CharacterPart : public engine::Group {
 public:
  const char* kind() const override { return "part"; }

  const PartKind spineType;
  const PartType type;
  /// As a document names it: "eye/3_r", "roles1/princess", "hand/custom".
  const std::string spineName;
  /// Whether it is a face, drawn or cut.
  bool isFace() const { return type == PartType::face; }

  /// Its own pieces of paper, the lowest first; not those of its members.
  virtual std::vector<PaperSurface*> surfaces() const { return {}; }
  /// Of a drawn part.
  virtual SpineAnimation* spine() const { return nullptr; }
  /// May a finger pick it up here?
  virtual bool shapeContains(engine::Point content) const;
  /// Can another part be put on it here?
  virtual bool polygonContains(engine::Point content) const { return shapeContains(content); }

  /// Returns the box, in its own coordinates, by whose middle a document places it. That is the box of its content,
  /// except that the format counts every drawn eye at twice its size.
  virtual engine::Bounds storedBounds();
  /// Moves the origin to the middle of `storedBounds`; nothing moves on the screen.
  void centering();
  /// Puts the middle of the content on a point of the parent.
  void translateTo(engine::Point);

  /// The editor's size slider, from -1 to 1; at 0 the part has `initScaleValue`, or else the scale that it had first.
  void setScaleValue(double);
  /// How far a scale, or the present one, lies above `initScaleValue`.
  double getScaleValue(std::optional<double> scale = {}) const;
  std::optional<double> initScaleValue;

  /// The mark of the part that the slider sizes, or the shadow of a lifted one: whichever was asked for last.
  void setOutlineVisible(bool);
  void setDropShadowVisible(bool);
  /// Pale while it is dragged outside the work area.
  virtual void setDragAlpha(double alpha) { setAlpha(alpha); }
  /// Of its pieces of paper.
  virtual void hideShadow();

  // Of faces.
  virtual MemberContainer* members() { return nullptr; }
  /// The face's own paper without its members, by which it is measured and placed.
  virtual engine::DisplayObject* originMain() const { return nullptr; }
  /// How large fresh members are for it.
  virtual double resizeRatio() const { return 1; }
  /// Takes a photo from the screen into the paint; where there is no room for one, it only goes.
  virtual void paint(const std::shared_ptr<engine::DisplayObject>& photo) { photo->remove(); }
  virtual void setEyeBlinkable(bool) {}
  /// The eyes follow the object as long as it is there; without one they rest.
  virtual void stareAt(engine::DisplayObject*) {}

 protected:
  CharacterPart(PartKind, PartType, std::string spineName);

  /// The whole part as one picture behind it, for outline and drop shadow.
  struct SelectedOutline {
    std::shared_ptr<engine::Shape> image = {};
    double pixelScale = 1;  // of the effects' widths
    double blur = 3;
  };
  /// Makes it and puts it in place. Asked as long as there is none.
  virtual SelectedOutline makeSelectedOutline() { return {}; }
  const std::shared_ptr<engine::Shape>& selectedOutline() const { return selectedOutline_.image; }
  /// After the part's form has changed.
  void clearSelectedOutline();

 private:
  engine::Shape* showSelectedOutline(bool visible, const char* effect);
  void fitOutlineWidth();

  SelectedOutline selectedOutline_;
};

}  // namespace app
