#include "client/Options.h"

#include <charconv>
#include <stdexcept>

#include "engine/net/Uri.h"
#include "engine/resources/Assets.h"

namespace {

constexpr int kLargestScreen = 8192;

/// A whole number above 0 at the beginning of a text, which is taken away.
int TakeNumber(std::string_view& text) {
  int number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc()) return 0;
  text.remove_prefix(static_cast<std::size_t>(end - text.data()));
  return number;
}

}  // namespace

const char* Options::GetHelp() {
  return "./run [options]\n"
         "  --backend URL        plays against this backend (see ./serve), not against one of its own\n"
         "  --profile NAME       keeps another player's storage apart\n"
         "  --headless           without a window\n"
         "  --frames N           ends after N frames\n"
         "  --scene NAME         begins with another scene\n"
         "  --picture FILE.png   draws without a display, and keeps the last frame as a picture\n"
         "  --size WxH           of the screen, without a window; 1280x720 if not given\n"
         "  --help               prints this\n";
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
      std::string_view rest = value;
      options.Frames = TakeNumber(rest);
      if (options.Frames < 1 || !rest.empty())
        throw std::invalid_argument("--frames needs a number of frames, not \"" + value + "\"");
    } else if (name == "--size") {
      const std::string& value = takeValue();
      std::string_view rest = value;
      options.Width = TakeNumber(rest);
      if (!rest.empty() && rest[0] == 'x') rest.remove_prefix(1);
      options.Height = TakeNumber(rest);
      const auto fits = [](int length) { return length >= 1 && length <= kLargestScreen; };
      if (!fits(options.Width) || !fits(options.Height) || !rest.empty())
        throw std::invalid_argument("--size needs a width and a height like 1280x720, not \"" + value + "\"");
    } else if (name == "--picture") {
      options.Picture = takeValue();
    } else if (name == "--backend") {
      options.Game.BackendUrl = takeValue();
      const auto url = Engine::Uri::TryParse(options.Game.BackendUrl);
      if (!url || (url->GetScheme() != "http" && url->GetScheme() != "https")) {
        throw std::invalid_argument(
            "--backend needs an address like http://127.0.0.1:7340/, with a port below 65536, not \"" +
            options.Game.BackendUrl + "\"");
      }
    } else if (name == "--profile") {
      options.Profile = takeValue();
      const auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '_'; };
      if (options.Profile.empty() || !std::ranges::all_of(options.Profile, isPlain))
        throw std::invalid_argument("--profile needs a name of letters and digits");
    } else if (name == "--scene") {
      options.Game.Scene = takeValue();
      if (!Engine::Assets::Get().Has("scenes/" + options.Game.Scene))
        throw std::invalid_argument("There is no scene \"" + options.Game.Scene + "\"");
    } else if (name == "--help") {
      options.AsksForHelp = true;
    } else {
      throw std::invalid_argument("There is no option " + name);
    }
  }
  // A picture is of the last frame, so there must be one.
  if (!options.Picture.empty() && options.Frames == 0) options.Frames = 60;
  return options;
}
