#include "courses.hpp"

#include <algorithm>
#include <cmath>
#include <sstream>

namespace bake {
namespace {

using Json = nlohmann::ordered_json;
using Box = Characters::Box;

constexpr double headScale = .4;

struct Spot {
  std::string type;
  double x, y;
};
const std::vector<Spot> spots = {  // on a face, from its middle, y down; hair, hats and beards are drawn in their place
    {"mouth", 0, 262}, {"beard", 0, 0},     {"eye", -190, 36}, {"nose", 0, 150},
    {"eyebrow", -196, -142}, {"hair", 0, 0}, {"horn", 0, 0},    {"glasses", 0, 40}};

double rounded(double value) { return std::round(value * 100) / 100 + 0.0; }

Json transform(double x, double y, double scale) {
  return {{"x", rounded(x)}, {"y", rounded(y)}, {"xScale", rounded(scale)}, {"yScale", rounded(scale)}, {"rotation", 0}};
}

struct Choice {  // NAME@X,Y,SCALE
  std::string name;
  double x = 0, y = 0, scale = 1;

  explicit Choice(const std::string& text) : name(text.substr(0, text.find('@'))) {
    if (name.size() == text.size()) return;
    char comma;
    std::istringstream in(text.substr(name.size() + 1));
    in >> x >> comma >> y >> comma >> scale;
  }
};

}  // namespace

Courses::Courses(const std::vector<Line>& lines, const Characters& characters) : characters(characters) {
  for (const Line& line : lines)
    if (line.words[0] == "course") courses.push_back({.line = &line});
}

std::vector<Snippet> Courses::assemble(const Assets& assets, Course& course) const {
  const Line& line = *course.line;
  auto value = [&](const std::string& name) {
    const auto found = line.values.find(name);
    return found == line.values.end() ? std::string() : found->second;
  };
  auto find = [&](const std::string& type, const std::string& name) {
    const Characters::Part* part = characters.find(type, name);
    if (!part) throw std::runtime_error(line.place + ": there is no " + type + "/" + name);
    return part;
  };
  auto papers = [&](const Characters::Limb& limb, Json& element) {
    for (const Characters::Piece& piece : limb.pieces)
      if (const std::string id = value("paper." + piece.name); !id.empty())
        element["custom"][piece.name]["material"] = "large/" + id;
  };
  std::vector<Snippet> snippets;
  Json info = Json::array();
  Box whole;

  const Characters::Part& role = *find("roles1", line.words.at(2));
  for (const Characters::Limb& limb : role.limbs) {  // seen from the hips
    const Box paint = Characters::box(assets, limb);
    Json element{{"spineType", "other"}, {"spine", "roles1/" + role.name}, {"partials", Json::array({Json::array({limb.name, 1})})}};
    element["transform"] = transform(limb.x + paint.x(), limb.y + paint.y(), 1);
    papers(limb, element);
    info.push_back(std::move(element));
    for (const Characters::Piece& piece : limb.pieces) {
      const Box place = Characters::box(assets, limb, piece);
      snippets.push_back({assets.file(limb.picture(piece)), limb.x + place.x(), limb.y + place.y()});
    }
    whole.add({limb.x + paint.left, limb.y + paint.top, limb.x + paint.right, limb.y + paint.bottom});
  }

  const Characters::Part& face = *find("face", value("face"));
  const Characters::Limb& skull = face.limbs[0];
  const Box skin = Characters::box(assets, skull, skull.pieces.back());  // the other pieces lie behind it
  const auto [neckX, neckY] = Characters::neck(role);
  const double chinX = neckX - skin.x() * headScale, chinY = neckY - skin.bottom * headScale;  // the face's middle
  Json head{{"spineType", "head"}, {"spine", "face/" + face.name}};
  papers(skull, head);
  Json members = Json::array();
  Box all = Characters::box(assets, skull);
  auto addHead = [&](const Characters::Limb& limb, double x, double y, double scale, bool mirrored) {
    for (const Characters::Piece& piece : limb.pieces) {
      if (!piece.shown()) continue;
      const Box paint = Characters::box(assets, limb, piece);
      const double size = scale * headScale / limb.scale;
      snippets.push_back({assets.file(limb.picture(piece)), chinX + (x + (mirrored ? -1 : 1) * paint.x() * scale) * headScale,
                          chinY + (y + paint.y() * scale) * headScale, mirrored ? -size : size, size});
    }
  };
  addHead(skull, 0, 0, 1, false);
  for (const Spot& spot : spots) {
    std::istringstream choices(value(spot.type));
    for (std::string text; std::getline(choices, text, '+');) {
      const Choice choice(text);
      const bool sided = !characters.find(spot.type, choice.name);
      const Characters::Part& part = *find(spot.type, sided ? choice.name + "_l" : choice.name);
      const Characters::Limb& limb = part.limbs[0];
      const Box paint = Characters::box(assets, limb);
      for (const bool right : {false, true}) {
        if (right && !sided) continue;
        const double side = right ? -1 : 1, x = side * (spot.x + choice.x), y = spot.y + choice.y;
        const double middleX = x + side * paint.x() * choice.scale, middleY = y + paint.y() * choice.scale;
        Json member{{"spineType", spot.type == "eye" ? "eye" : "headComponent"},
                    {"spine", spot.type + "/" + (right ? choice.name + "_r" : part.name)}};
        member["transform"] = transform(middleX - skin.x(), middleY - skin.y(), choice.scale / limb.scale);
        papers(limb, member);
        members.push_back(std::move(member));
        addHead(limb, x, y, choice.scale, right);
        const double halfWidth = paint.width() * choice.scale / 2, halfHeight = paint.height() * choice.scale / 2;
        all.add({middleX - halfWidth, middleY - halfHeight, middleX + halfWidth, middleY + halfHeight});
      }
    }
  }
  // A head is placed by the middle of all that it carries.
  head["transform"] = transform(chinX + all.x() * headScale, chinY + all.y() * headScale, headScale);
  head["children"] = std::move(members);
  info.push_back(std::move(head));
  whole.add({chinX + all.left * headScale, chinY + all.top * headScale, chinX + all.right * headScale, chinY + all.bottom * headScale});

  for (Json& element : info) {
    Json& place = element["transform"];
    place["x"] = rounded(place["x"].get<double>() - whole.x());
    place["y"] = rounded(place["y"].get<double>() - whole.y());
  }
  course.document = {{"version", 1}, {"roleScale", 1}, {"info", std::move(info)}};
  for (Snippet& snippet : snippets) {
    snippet.x -= whole.left;
    snippet.y -= whole.top;
  }
  return snippets;
}

void Courses::orderPictures(Assets& assets) {
  for (Course& course : courses) {
    const std::vector<Snippet> snippets = assemble(assets, course);
    std::ostringstream sources;
    double right = 0, bottom = 0;
    for (const Snippet& snippet : snippets) {
      const std::string path = std::filesystem::relative(snippet.file, assets.file(""));
      const Image& image = assets.image(path);
      sources << assets.digest(path) << ' ' << snippet.x << ' ' << snippet.y << ' ' << snippet.scaleX << ' ' << snippet.scaleY << '\n';
      right = std::max(right, snippet.x + image.width * std::abs(snippet.scaleX) / 2);
      bottom = std::max(bottom, snippet.y + image.height * std::abs(snippet.scaleY) / 2);
    }
    assets.picture("course/" + course.line->words.at(1) + "/thumb.png", sources.str(),
                   [=] { return Made{collage(snippets, int(std::ceil(right)), int(std::ceil(bottom)))}; });
  }
}

void Courses::writeDocuments(Assets& assets) const {
  Json table = Json::object();
  for (const Course& course : courses) {
    const std::string& key = course.line->words.at(1);
    assets.write("course/" + key + "/data.json", course.document.dump() + "\n");
    table[key]["id"] = std::stoi(course.line->values.at("id"));
  }
  assets.write("course_info.json", table.dump() + "\n");
}

}  // namespace bake
