#include "courses.hpp"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "text.hpp"

namespace bake {
namespace {

using Json = nlohmann::ordered_json;
using Box = Characters::Box;
using Limb = Characters::Limb;

constexpr double tallest = 1024;  // the most pixels that a course's thumbnail is high

/// Where a type of face part belongs.
struct Spot {
  std::string type;
  double x, y;  // from the middle of the face, y down
};
/// The lowest comes first. Beards, hair and hats need no offset, since they are drawn in their place.
const std::vector<Spot> spots = {{"mouth", 0, 256},       {"beard", 0, 0}, {"eye", -182, 62}, {"nose", 0, 164},
                                 {"eyebrow", -186, -100}, {"hair", 0, 0},  {"horn", 0, 0},    {"glasses", 0, 60}};

Json transform(double x, double y, double scale) {
  return {
      {"x", rounded(x)}, {"y", rounded(y)}, {"xScale", rounded(scale)}, {"yScale", rounded(scale)}, {"rotation", 0}};
}

const Characters::Part& partOf(const Characters& characters, std::string_view type, std::string_view name) {
  if (const Characters::Part* part = characters.find(type, name)) return *part;
  throw std::runtime_error("there is no " + std::string(type) + "/" + std::string(name));
}

/// A character that grows part by part, measured from its hips.
struct Figure {
  const Assets& assets;
  Json elements = Json::array();
  std::vector<Snippet> snippets = {};
  Box whole = {};

  /// Lays the visible pieces of a limb so that their middle comes to x, y.
  void lay(const Limb& limb, double x, double y, double scale, bool mirrored = false) {
    const Box all = Characters::box(assets, limb);
    const double side = mirrored ? -1 : 1, width = all.width() * scale / 2, height = all.height() * scale / 2;
    for (const Characters::Piece& piece : limb.pieces) {
      if (!piece.shown()) continue;
      const Box paint = Characters::box(assets, limb, piece);
      snippets.push_back({assets.file(limb.picture(piece)), x + side * (paint.x() - all.x()) * scale,
                          y + (paint.y() - all.y()) * scale, side * scale / limb.scale, scale / limb.scale});
    }
    whole.add({x - width, y - height, x + width, y + height});
  }

  void addBody(const Characters::Part& role) {
    for (const Limb& limb : role.limbs) {
      const Box paint = Characters::box(assets, limb);
      const double x = limb.x + paint.x(), y = limb.y + paint.y();
      elements.push_back({{"spineType", "other"},
                          {"spine", "roles1/" + role.name},
                          {"partials", Json::array({Json::array({limb.name, 1})})},
                          {"transform", transform(x, y, 1)}});
      lay(limb, x, y, 1);
    }
  }
};

/// A head whose face stands on the neck. Its members are measured from the middle of the face.
struct Head {
  Figure& figure;
  const Limb& face;
  const Box skin = Characters::box(figure.assets, face);
  const double scale = rounded(.8 * std::min(525 / skin.width(), 525 / skin.height()));  // as the editor shows it
  const double x, y;  // the origin of the face's drawing
  Box all = skin;
  Json members = Json::array();

  Head(Figure& figure, const Characters::Part& part, std::pair<double, double> neck)
      : figure(figure), face(part.limbs[0]), x(neck.first - skin.x() * scale), y(neck.second - skin.bottom * scale) {
    figure.lay(face, x + skin.x() * scale, y + skin.y() * scale, scale);
  }

  void add(const std::string& type, const std::string& name, const Limb& limb, double memberX, double memberY,
           bool mirrored) {
    const Box paint = Characters::box(figure.assets, limb);
    members.push_back({{"spineType", type == "eye" ? "eye" : "headComponent"},
                       {"spine", type + "/" + name},
                       {"transform", transform(memberX - skin.x(), memberY - skin.y(), 1 / limb.scale)}});
    figure.lay(limb, x + memberX * scale, y + memberY * scale, scale, mirrored);
    const double half = type == "eye" ? 1 : 0.5;  // the format counts an eye at twice its size
    all.add({memberX - paint.width() * half, memberY - paint.height() * half, memberX + paint.width() * half,
             memberY + paint.height() * half});
  }

  /// Adds a face part, or both sides of a sided one. `choice` is "NAME" or "NAME@X,Y".
  void addChoice(const Characters& characters, const Spot& spot, const std::string& choice) {
    std::istringstream in(choice);
    std::string name;
    double moveX = 0, moveY = 0;
    char comma;
    std::getline(in, name, '@');
    in >> moveX >> comma >> moveY;
    const bool sided = !characters.find(spot.type, name);
    const std::string first = sided ? name + "_l" : name;
    const Limb& limb = partOf(characters, spot.type, first).limbs[0];
    const Box paint = Characters::box(figure.assets, limb);
    const double memberX = spot.x + moveX + paint.x(), memberY = spot.y + moveY + paint.y();
    add(spot.type, first, limb, memberX, memberY, false);
    if (sided) add(spot.type, name + "_r", limb, -memberX, memberY, true);
  }

  /// Returns the head's entry in the document, which is placed by the middle of the face with all its members.
  Json element(const std::string& name) const {
    return {{"spineType", "head"},
            {"spine", "face/" + name},
            {"transform", transform(x + all.x() * scale, y + all.y() * scale, scale)},
            {"children", members}};
  }
};

Figure assemble(const Line& line, const Characters& characters, const Assets& assets) {
  const Characters::Part& role = partOf(characters, "roles1", line.word(2));
  const Characters::Part& face = partOf(characters, "face", line.value("face"));
  Figure figure{.assets = assets};
  figure.addBody(role);
  Head head(figure, face, Characters::neck(role));
  for (const Spot& spot : spots)
    if (const auto value = line.values.find(spot.type); value != line.values.end())
      for (const std::string& choice : piecesOf(value->second, '+')) head.addChoice(characters, spot, choice);
  figure.elements.push_back(head.element(face.name));
  return figure;
}

/// Returns the character's document, whose origin is the middle of the figure.
Json documentOf(const Figure& figure) {
  Json elements = figure.elements;
  for (Json& element : elements) {
    Json& place = element["transform"];
    place["x"] = rounded(place["x"].get<double>() - figure.whole.x());
    place["y"] = rounded(place["y"].get<double>() - figure.whole.y());
  }
  return {{"version", 1}, {"roleScale", 1}, {"info", std::move(elements)}};
}

/// Returns the character's face alone, in the older kind of document that `app::FaceLoader` reads.
Json faceDocumentOf(const Json& character) {
  const Json& head = character["info"].back();
  Json members = Json::object();
  for (const Json& member : head["children"]) {
    const std::string name = member["spine"];
    const Json& place = member["transform"];
    members[name.substr(0, name.find('/'))].push_back(
        {{"jsonFilename", name}, {"transform", {{"position", {place["x"], place["y"]}}, {"localSpace", true}}}});
  }
  return {{"layout", Json::array({{{"jsonFilename", head["spine"]}, {"parts", {{"main", std::move(members)}}}}})}};
}

void orderThumbnail(const std::string& path, const Figure& figure, Assets& assets) {
  const Box& whole = figure.whole;
  const double size = std::min(1., tallest / whole.height());
  const int width = int(whole.width() * size), height = int(whole.height() * size);
  std::vector<Snippet> snippets = figure.snippets;
  std::ostringstream sources;
  sources << width << ' ' << height << '\n';
  for (Snippet& snippet : snippets) {
    snippet.x = (snippet.x - whole.left) * size;
    snippet.y = (snippet.y - whole.top) * size;
    snippet.scaleX *= size;
    snippet.scaleY *= size;
    sources << assets.digest(std::filesystem::relative(snippet.file, assets.file(""))) << ' ' << snippet.x << ' '
            << snippet.y << ' ' << snippet.scaleX << ' ' << snippet.scaleY << '\n';
  }
  assets.picture(path, sources.str(), [=] { return Rendering{collage(snippets, width, height)}; });
}

}  // namespace

Courses::Courses(const std::vector<Line>& lines, const Characters& characters) : characters_(characters) {
  std::map<double, std::string> places;  // by id
  for (const Line& line : lines) {
    if (line.words[0] != "course") continue;
    blame(line.place, [&] {
      const double id = numberOf(line.value("id"));
      const auto [first, isNew] = places.emplace(id, line.place);
      if (!isNew) throw std::runtime_error("id=" + line.value("id") + " is taken by " + first->second);
      courses_.push_back({line.word(1), int(id), &line});
    });
  }
}

void Courses::orderPictures(Assets& assets) {
  for (Course& course : courses_)
    assets.makeFor(course.line->place, [&] {
      const Figure figure = assemble(*course.line, characters_, assets);
      course.document = documentOf(figure);
      orderThumbnail("course/" + course.key + "/thumb.png", figure, assets);
    });
}

void Courses::writeDocuments(Assets& assets) const {
  Json table = Json::object();
  for (const Course& course : courses_) {
    assets.write("course/" + course.key + "/data.json", course.document.dump() + "\n");
    assets.write("faces/" + course.key + "/data.json", faceDocumentOf(course.document).dump() + "\n");
    table[course.key]["id"] = course.id;
  }
  assets.write("course_info.json", table.dump() + "\n");
}

}  // namespace bake
