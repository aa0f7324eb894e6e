#pragma once
// The base of everything that a character is made of: a head, a part of the face, a body, a hand or a leg, each either
// drawn or cut from paper. An operation that makes no sense for a kind of part does nothing there. Points are in
// content coordinates unless a comment says otherwise. `remove()` releases all that a part holds.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/character/character_document.hpp"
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
  /// Its full name, as a document stores it: "eye/3_r", "roles1/princess", "hand/custom".
  const std::string spineName;
  /// Whether it is a face, drawn or cut.
  bool isFace() const { return type == PartType::face; }

  /// Returns its own pieces of paper, the lowest first, without those of its members.
  virtual std::vector<PaperSurface*> surfaces() const { return {}; }
  /// Returns the skeleton of a drawn part; null for a cut one.
  virtual SpineAnimation* spine() const { return nullptr; }
  /// Whether a finger at this point picks the part up. Small and thin parts get some room around them.
  virtual bool shapeContains(engine::Point content) const;
  /// Whether another part that is dropped at this point lies on this one.
  virtual bool polygonContains(engine::Point content) const { return shapeContains(content); }

  /// Returns the box, in its own coordinates, by whose middle a document places it. That is the box of its content,
  /// except that the format counts every drawn eye at twice its size.
  virtual engine::Bounds storedBounds();
  /// Moves the origin to the middle of `storedBounds`; nothing moves on the screen.
  void centering();
  /// Centres the part and then moves it to a point in its parent's coordinates.
  void translateTo(engine::Point);

  /// Sizes the part for a value of the editor's slider, from -1 to 1. At 0 its scale is `initScaleValue`.
  void setScaleValue(double);
  /// Returns the given scale, or the present one, minus `initScaleValue`; 0 while that is unset.
  double getScaleValue(std::optional<double> scale = {}) const;
  /// The scale at the slider's middle. If it is unset, the first `setScaleValue` takes the present scale.
  std::optional<double> initScaleValue;

  /// Show or hide the outline of the selected part and the shadow of a lifted one. Both use one image, so the later
  /// call wins.
  void setOutlineVisible(bool);
  void setDropShadowVisible(bool);
  /// Fades the part while it is dragged outside the work area; 1 restores it. Cream paper lies behind a faded part that
  /// shows its drop shadow, so that it pales like tracing paper whatever it is dragged over.
  virtual void setDragAlpha(double alpha);
  // Hide and show the thin shadows around its pieces of paper.
  void hideShadow() { setShadowVisible(false); }
  void showShadow() { setShadowVisible(true); }

  // The following only do something for faces.

  /// Returns the group that holds its eyes, mouth, hair and so on; null for other parts.
  virtual MemberContainer* members() { return nullptr; }
  /// Returns the face's own paper without its members, by which it is measured and placed.
  virtual engine::DisplayObject* originMain() const { return nullptr; }
  /// Returns the factor by which a member fresh from the picker is scaled for this face.
  virtual double resizeRatio() const { return 1; }
  /// Paints a photo onto the middle of a drawn face, in the face's own units, and removes it. Other parts only remove
  /// it.
  virtual void paint(const std::shared_ptr<engine::DisplayObject>& photo) { photo->remove(); }
  virtual void setEyeBlinkable(bool) {}
  /// Makes the eyes follow an object until it is removed. With null they look ahead.
  virtual void stareAt(engine::DisplayObject*) {}
  /// Makes the eyes look at a point until they are told otherwise.
  virtual void stareAt(engine::Point /*content*/) {}

 protected:
  CharacterPart(PartKind, PartType, std::string spineName);

  /// An image of the whole part that lies behind it. Effects turn it into the outline or the drop shadow.
  struct SelectedOutline {
    std::shared_ptr<engine::Shape> image = {};
    double pixelScale = 1;  // the image's pixels for each unit, which scales the effects' widths
    double blur = 3;
  };
  /// Makes the image and inserts it. It is called on first use, and again while it returns no image.
  virtual SelectedOutline makeSelectedOutline() { return {}; }
  const std::shared_ptr<engine::Shape>& selectedOutline() const { return selectedOutline_.image; }
  /// Turns a drop shadow into a sheet of paper with that shadow, or back. Does nothing when neither is visible.
  /// `picture` is how much of the image shines through the paper.
  void layOnPaper(bool paper, double picture = 0);
  /// Drops the image. Call it when the part's form has changed.
  void clearSelectedOutline();

 private:
  void setShadowVisible(bool);
  engine::Shape* showSelectedOutline(bool visible, const char* effect);
  void showShadow(bool visible, const char* effect);
  void fitOutlineWidth();

  SelectedOutline selectedOutline_;
};

using PartRef = std::shared_ptr<CharacterPart>;

/// Returns the children of a group that are parts, the lowest first.
std::vector<PartRef> partsIn(const engine::Group&);

}  // namespace app
