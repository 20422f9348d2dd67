#include "client/Options.h"

#include <charconv>
#include <stdexcept>

const char* Options::GetHelp() {
  return "./run [options]\n"
         "  --headless     without a window\n"
         "  --frames N     ends after N frames\n"
         "  --scene NAME   begins with another scene\n"
         "  --help         prints this\n";
}

Options Options::Parse(const std::vector<std::string>& arguments) {
  Options options;
  for (std::size_t i = 0; i < arguments.size(); i++) {
    const std::string& name = arguments[i];
    const auto takeValue = [&]() -> const std::string& {
      if (i + 1 == arguments.size()) throw std::invalid_argument(name + " needs a value");
      return arguments[++i];
    };
    if (name == "--headless") {
      options.IsHeadless = true;
    } else if (name == "--frames") {
      const std::string& value = takeValue();
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), options.Frames);
      if (error != std::errc() || end != value.data() + value.size() || options.Frames < 1) {
        throw std::invalid_argument("--frames needs a number of frames, not \"" + value + "\"");
      }
    } else if (name == "--scene") {
      options.Scene = takeValue();
    } else if (name == "--help") {
      options.AsksForHelp = true;
    } else {
      throw std::invalid_argument("There is no option " + name);
    }
  }
  return options;
}
