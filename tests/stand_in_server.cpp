// Runs the tests' stand-in for the maker's server until it is interrupted, so that anyone can try the online gallery.
// `tests/serve` builds it, and starts it in the root of the repository.

#include <cstdlib>
#include <iostream>

#include "unit/gallery_server.hpp"

int main(int count, char** arguments) try {
  const auto number = [&](int place, int otherwise) { return place < count ? std::stoi(arguments[place]) : otherwise; };
  StandInServer server(number(2, 8642));
  GalleryServer gallery(server);
  gallery.addSamples("assets/course", number(1, 30));
  std::cout << "PAPER_FRIENDS_SERVER=" << server.url() << " ./run" << std::endl;
  pause();
} catch (const std::exception& error) {
  std::cerr << "usage: tests/serve [WORKS [PORT]] (" << error.what() << ")\n";
  return EXIT_FAILURE;
}
