// Second codes that only the game client's own sources and the stand-in server need; sub_opcodes.h has the others.
#pragma once

namespace QelCharacterListOpcode {
enum : uint8_t { List = 1, Names = 3, Arrange };
}
namespace QelClientDataOpcode {
enum : uint8_t { Load = 1 };
}
namespace QelNameChangeOpcode {
enum : uint8_t { InGame, AtSelect = 2, Clan = 16, Tag = 30 };
}
namespace QelZoneRequestOpcode {
enum : uint8_t { Loading = 1, Loaded, Teleport, Channel };
}
namespace QelBundleOpcode {
enum : uint8_t { Dropped = 1, Open, Take };
}
namespace QelLetterOpcode {  // Notification asks for the number of new ones
enum : uint8_t { Notification = 1, List, History, GetItem, Read, SendNew, Delete };
}
