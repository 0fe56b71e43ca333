# Headers that nearly every file uses are read once instead of a thousand times.
set(COMMON_HEADERS <algorithm> <array> <atomic> <cmath> <coroutine> <cstdint> <cstring> <exception> <functional> <limits> <map>
  <memory> <optional> <span> <string> <string_view> <unordered_map> <utility> <variant> <vector> <fmt/core.h>)
