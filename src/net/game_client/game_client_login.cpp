/*
 * Takes an account from the version check through login, nation and character selection into the
 * running game, and carries later changes of name, tag, hair, nation, job and gender. A call that
 * expects one answer leaves its callback in a pending slot before it sends, and the matching
 * handler in EnterGame answers that slot; other replies are raised as events. The game starts in
 * two steps: phase 1 stores the name and checksum, its acknowledgement sends phase 2 with a batch
 * of load requests, and the second acknowledgement starts the timers.
 */
#include "data/define_game.h"
#include "engine/base/log.h"
#include "kit/engine.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/message_family.h"
#include "net/records/character_records.h"
#include "net/records/ingress_state.h"
#include "net/records/nation_transfer_packet.h"
#include "net/wire/one_line.h"
#include "net/wire/request_codes.h"

namespace {

constexpr size_t kPlaces = 4;  // for characters on an account
constexpr uint8_t kAccountData = 1, kCharacterData = 2;

// The characters that change together, as the server wants them.
QelPacket Roster(Opcode opcode, std::span<const QelNationCharInfo> chars) {
  // The cut comes before the count byte is taken, so six characters send a count of 4 and four
  // records.
  chars = chars.first(std::min<size_t>(chars.size(), 4));
  // The flag after the 2 confirms the change. The cancel calls send the same 2 with false and no
  // list.
  QelPacket packet(opcode, uint8_t{2}, true, static_cast<uint8_t>(chars.size()));
  // Hair goes out as a single byte, ahead of its three colours.
  for (const QelNationCharInfo& c : chars)
    packet.Body.Put(c.Slot, c.Name, c.Race, c.Face, static_cast<uint8_t>(c.Hair), c.HairR, c.HairG, c.HairB);
  return packet;
}

}  // namespace

struct QelGameClient::EnterGame {
  static void Version(QelGameClient& game, QelByteBuffer& body) {
    game.ServerVersion = body.Opt<uint16_t>();
    LogInfo("[QelGame] VersionCheck reply serverVersion={}", game.ServerVersion);
    game.Events.OnVersionChecked(game.ServerVersion);
  }
  static void Login(QelGameClient& game, QelByteBuffer& body) {
    // 255 stands for a body without a result, so that a missing byte is not taken for an answer
    // the server gave.
    const auto result = body.Opt<uint8_t>(255);
    LogInfo("[QelGame] GameServerLogin result={}", result);
    game._loginPending.Answer(result);
  }
  static void Nation(QelGameClient& game, QelByteBuffer& body) {
    const auto nation = body.Get<uint8_t>();
    // Stored before the answer, because the callback may read it as soon as it runs.
    game.LastVozezu = body.Opt<uint8_t>();
    game._nationPending.Answer(nation);
  }
  static void NewCharacter(QelGameClient& game, QelByteBuffer& body) {
    const auto result = body.Opt<uint8_t>(255);
    LogInfo("[QelGame] NewChar result={}", result);
    game._newCharPending.Answer(result);
  }
  static void Select(QelGameClient& game, QelByteBuffer& body) {
    constexpr size_t kWithoutLook = 19;
    const auto c = body.Get<QelSelCharResult>();
    // Affects the log alone; the result is passed on either way. A good reply without a zone look
    // whose body is 23 bytes long logs extra=4, the part beyond the 19 expected bytes.
    if (c.Ok() && c.ZoneLookId < 1 && body.Size() > kWithoutLook)
      LogInfo("[QelGame] SelChar zone look yok, extra={}", body.Size() - kWithoutLook);
    LogInfo("[QelGame] SelChar result={} zone={} look={} ch={} pos=({:.1f},{:.1f},{:.1f})", c.Result, c.Zone,
            c.ZoneLookId, c.Channel, c.X, c.Y, c.Z);
    game._selCharPending.Answer(c);
  }
  static void ServerIndexed(QelGameClient& game, QelByteBuffer& body) {
    game.ServerIndex = body.Opt<uint16_t>();
    LogInfo("[QelGame] ServerIndex={}", game.ServerIndex);
    game.Events.OnServerIndex(game.ServerIndex);
  }

  // The account's characters before the game, and the order in which they stand.
  static void Characters(QelGameClient& game, QelByteBuffer& body) {
    // The first byte tells what the rest holds: 1 the characters, 3 their names in order, 4 the
    // outcome of a new order. Other values are ignored.
    switch (body.Opt<uint8_t>()) {
      case 1: return List(game, body);
      case 3: return ArrangeNames(game, body);
      case 4: return game.Events.OnArrangeResult(body.Opt<uint8_t>(2));
    }
  }
  static void List(QelGameClient& game, QelByteBuffer& body) {
    // Takes one unused byte off the body, without which the records after it would be read one
    // byte too early.
    body.Opt<uint8_t>();
    // Four records are read however many characters exist, so the size logged below is the number
    // of places and not of characters.
    const auto places = body.Get<std::array<QelCharSelectInfo, kPlaces>>();
    LogInfo("[QelGame] AllCharInfo chars={} remain={}", places.size(), body.Remaining());
    game._allCharPending.Answer({places.begin(), places.end()});
  }
  static void ArrangeNames(QelGameClient& game, QelByteBuffer& body) {
    std::vector<std::string> names;
    body.Rows(kPlaces, 2, [&] { names.push_back(body.Get<std::string>()); });
    // Fills up to four with empty names, so listeners can index every place even when fewer names
    // arrived.
    names.resize(kPlaces);
    game.Events.OnArrangeNames(names);
  }

  // The server answers each of the two steps of a game's start.
  static void GameStart(QelGameClient& game, QelByteBuffer& body) {
    switch (body.Opt<uint8_t>(1)) {
      case 1: return Acknowledged(game);
      case 2: return Loaded(game);
    }
  }
  static void Acknowledged(QelGameClient& game) {
    LogInfo("[QelGame] GameStart ack 1 → phase 2 + takip paketleri");
    // Listeners run before phase 2 is sent, so whatever they send themselves reaches the socket
    // ahead of it.
    game.Events.OnGameStartAck();
    // SendGameStart stores the name it is given, which here is the stored name itself, so it keeps
    // its value. Phase 2 neither sends nor changes the checksum.
    game.SendGameStart(2, game._gameStartName, game._gameStartChecksum);
    // What the screens need to know of the character.
    game.SendSkillHotkeyLoad();
    game.SendSkillHotkeySoul();
    game.SendGenieLoadOptions();
    game.SendLetterNotification();
    game.SendFriendRequest();
    game.SendTovriksTop10();
    game.SendAchieveLoad();
    // Asks for the character's block alone; the account's block is not requested at this point.
    // The reply is stored by ClientData.
    game.SendClientDataLoad(kCharacterData);
  }
  static void Loaded(QelGameClient& game) {
    LogInfo("[QelGame] GameStart ack 2 → load complete");
    // The timers wait for this second acknowledgement, and they are running by the time listeners
    // hear that the game is loaded.
    game.StartTimers();
    game.Events.OnGameLoaded();
  }
  static void Logout(QelGameClient& game, QelByteBuffer& body) {
    const auto op = body.Opt<uint8_t>();
    // The flag is read for op 1 alone; for other values the body is left as it is and reconnect is
    // false.
    const bool reconnect = op == 1 && body.Opt<bool>();
    LogInfo("[QelGame] Logout op={} reconnect={}", op, reconnect);
    game.Events.OnLogout(reconnect);
  }

  static void ClientData(QelGameClient&, QelByteBuffer& body) {
    constexpr size_t kBytes = 4000;
    const auto sub = body.Opt<uint8_t>(), type = body.Opt<uint8_t>();
    // Both a full block and a known type are required, so a short or foreign reply leaves the
    // stored data untouched.
    if (sub != 1 || (type != kAccountData && type != kCharacterData) || !body.Has(kBytes)) return;
    auto& state = QelIngressState::Current();
    // The type picks the target below: 1 replaces the account's block and 2 the character's,
    // without an event.
    const auto data = body.GetBytes(kBytes);
    (type == kAccountData ? state.AccountClientData : state.UserClientData).assign(data.begin(), data.end());
    LogInfo("[QelGame] ClientData load type={} bytes={}", type, kBytes);
  }

  // Names of characters, clans and tags.
  static void NameChange(QelGameClient& game, QelByteBuffer& body) {
    const auto sub = body.Opt<uint8_t>();
    std::string name;
    if (sub == 3 || sub == 32) name = body.Opt<std::string>();
    if (sub == 16) name = ClanName(body);
    if (sub == 30) name = Tag(game, body);
    // Raised for unknown codes and for refused changes too, with an empty name. Listeners must
    // therefore take an empty name as no change.
    game.Events.OnNameChange(sub, name);
  }
  static std::string ClanName(QelByteBuffer& body) {
    const auto code = body.Opt<uint8_t>();
    if (code == 2) QelMsgBus::System("That clan name is invalid.");
    if (code == 4) QelMsgBus::System("Only the clan leader can change the clan name.");
    // 16 is the code for success inside this reply, as well as the sub-code that led here.
    // Anything else, including the two refusals reported above, gives an empty name and leaves the
    // player as it was.
    if (code != 16 || !body.Has(2)) return "";
    auto name = body.Get<std::string>();
    QelPlayerState::Current().TovriksName = name;
    QelPlayerState::Current().Changed();
    QelMsgBus::System("Clan name changed to " + name + ".");
    return name;
  }
  static std::string Tag(QelGameClient& game, QelByteBuffer& body) {
    // Whatever the outcome, the server has now answered the tag request, so the copy waiting for
    // the second password is dropped and cannot be sent again.
    game._afterSecondPassword.Forget();
    const auto code = body.Opt<uint8_t>();
    if (code == 0) QelMsgBus::System("Tag change failed!");
    if (code == 2) QelMsgBus::System("Tag item certificate not found!");
    if (code == 3) QelMsgBus::System("Tag change failed. Already same tag.");
    // 1 is success. Other codes end here, whether or not they have a message above.
    if (code != 1 || !body.Has(4)) return "";
    const auto sid = body.Get<int16_t>();
    auto tag = OneLine(body.Get<std::string>());
    // The bytes arrive as r, g, b, a, and variables in one declaration are initialised from left
    // to right, so this order must stay. ARGB32_PACK takes alpha first.
    const auto r = body.Opt<uint8_t>(255), g = body.Opt<uint8_t>(255), b = body.Opt<uint8_t>(255),
               a = body.Opt<uint8_t>(255);
    // The message may be about somebody else nearby. The player's own record changes when the id
    // matches, while OnUserTag is raised in both cases.
    if (auto& player = QelPlayerState::Current(); sid == player.SocketId) {
      player.Tag = tag;
      player.TagColorArgb = DefineGame::ARGB32_PACK(a, r, g, b);
      player.Changed();
    }
    game.Events.OnUserTag(sid, tag, r, g, b, a);
    return tag;
  }
  static void Hair(QelGameClient& game, QelByteBuffer& body) { game.Events.OnHairResult(body.Opt<uint8_t>(1)); }

  static void Zarn(QelGameClient& game, QelByteBuffer& body) {
    const auto sub = body.Opt<uint8_t>();
    // Six bytes are four for the sound id, one for the force flag and one for the volume.
    if (sub == 4 && body.Has(6)) PlaySound(game, body);
    if (sub == 2 && body.Has(4)) {
      // The value goes into the ingress state and the log; no event is raised.
      const auto type = QelIngressState::Current().DumpType = body.Get<int32_t>();
      LogInfo("[QelGame] DumpType {}", type);
    }
  }
  static void PlaySound(QelGameClient& game, QelByteBuffer& body) {
    const auto id = body.Get<uint32_t>();
    const auto force = body.Get<bool>();
    // The volume comes as a percentage, so 50 becomes 0.5.
    float volume = body.Get<uint8_t>() / 100.f;
    // A forced sound with volume 0 plays at 0.4. Without force, volume 0 raises no event at all.
    if (volume == 0 && force) volume = 0.4f;
    if (volume > 0) game.Events.OnPlaySound(id, force, volume);
  }
};

QelGameClient::Routes QelGameClient::LoginRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::VersionCheck, EnterGame::Version},
      {Opcode::GameServerLogin, EnterGame::Login},
      {Opcode::NationSelect, EnterGame::Nation},
      {Opcode::AllCharacterInfoRequest, EnterGame::Characters},
      {Opcode::NewCharacter, EnterGame::NewCharacter},
      {Opcode::CharacterSelect, EnterGame::Select},
      {Opcode::ServerIndex, EnterGame::ServerIndexed},
      {Opcode::GameStart, EnterGame::GameStart},
      {Opcode::ClientData, EnterGame::ClientData},
      {Opcode::Logout, EnterGame::Logout},
      {Opcode::NameChange, EnterGame::NameChange, "[QelGame] NameChange parse failed: "},
      {Opcode::ChangeHair, EnterGame::Hair},
      {Opcode::Zarn, EnterGame::Zarn},
      {Opcode::NationTransfer, Raise<&QelGameEvents::OnNationTransfer>, "[QelGame] NationTransfer parse failed: "},
      {Opcode::JobChange, Raise<&QelGameEvents::OnJobChange>, "[QelGame] JobChange parse failed: "},
      {Opcode::GenderChange, Raise<&QelGameEvents::OnGenderChange>, "[QelGame] GenderChange parse failed: "},
  };
  return kRoutes;
}

void QelGameClient::SendVersionCheck(uint16_t clientVersion, uint8_t clientType) {
  Send(Opcode::VersionCheck, uint8_t{0}, clientVersion, clientType);
}

void QelGameClient::SendComputerInfo() {
  Send(Opcode::Zarn, uint8_t{1}, std::array<std::string, 12>());  // what the device is made of stays here
}

void QelGameClient::Login(const std::string& account, const std::string& hashedPassword, uint64_t hwid,
                          uint32_t checksum, std::function<void(uint8_t)> onResult, bool reconnect) {
  // The callback is in place before the request leaves, so the reply finds somebody waiting. The
  // other calls below that take a callback keep the same order.
  _loginPending.Wait(std::move(onResult));
  // The reconnect flag goes out ahead of hwid and checksum, though it is the last parameter.
  SendSecret(Opcode::GameServerLogin, account, hashedPassword, reconnect, hwid, checksum);
}

void QelGameClient::SelectNation(uint8_t nation, std::function<void(uint8_t)> onResult) {
  _nationPending.Wait(std::move(onResult));
  Send(Opcode::NationSelect, nation);
}

void QelGameClient::RequestAllCharInfo(std::function<void(const std::vector<QelCharSelectInfo>&)> onDone,
                                       bool chooseCharacter) {
  _allCharPending.Wait(std::move(onDone));
  Send(Opcode::AllCharacterInfoRequest, QelCharacterListOpcode::List, chooseCharacter);
}

void QelGameClient::SendClientDataLoad(uint8_t type) { Send(Opcode::ClientData, QelClientDataOpcode::Load, type); }

void QelGameClient::CreateCharacter(const QelNewCharRequest& character, std::function<void(uint8_t)> onResult) {
  _newCharPending.Wait(std::move(onResult));
  Send(Opcode::NewCharacter, character);
}

void QelGameClient::SelectCharacter(const std::string& account, const std::string& charName,
                                    std::function<void(const QelSelCharResult&)> onResult, bool chooseCharacter,
                                    bool reconnect) {
  _selCharPending.Wait(std::move(onResult));
  // The chooseCharacter flag leads on the wire, ahead of both names.
  Send(Opcode::CharacterSelect, chooseCharacter, account, charName, reconnect);
}

void QelGameClient::SendRequestServerIndex() { Send(Opcode::ServerIndex); }

void QelGameClient::SendGameStart(uint8_t phase, const std::string& charName, uint32_t checksum) {
  // Kept in every phase, because the first acknowledgement sends phase 2 with this name and has no
  // other source for it.
  _gameStartName = charName;
  _word.Begin();
  // Phase 1 alone carries the checksum and remembers it. For other phases the argument is ignored.
  if (phase != 1) return Send(Opcode::GameStart, phase, charName);
  _gameStartChecksum = checksum;
  Send(Opcode::GameStart, phase, charName, checksum);
}

void QelGameClient::SendSecondPassword(const std::string& password) {
  // Travels under ItemSeal, and so the answer arrives at the item handlers and is raised there as
  // OnSecondPassword.
  SendSecret(Opcode::ItemSeal, uint8_t{5}, uint8_t{0}, password);
}

// Runs the request that SendTagChange left waiting; the call below drops it unsent.
void QelGameClient::ContinueAfterSecondPassword() { _afterSecondPassword.Answer(); }
void QelGameClient::ClearAfterSecondPassword() { _afterSecondPassword.Forget(); }

void QelGameClient::SendChangeHair(const std::string& userName, uint8_t face, uint8_t hairR, uint8_t hairG,
                                   uint8_t hairB, uint8_t hair) {
  Send(Opcode::ChangeHair, uint8_t{0}, userName, face, hairR, hairG, hairB, hair);
}

void QelGameClient::SendClanNameChange(const std::string& newName) {
  Send(Opcode::NameChange, QelNameChangeOpcode::Clan, newName);
}

void QelGameClient::SendTagChange(const std::string& tag, uint8_t r, uint8_t g, uint8_t b, uint8_t a) {
  // Captures its values by copy, because it may run again after the caller's strings are gone. It
  // also holds `this`, so the client has to outlive it.
  const auto send = [=, this] { Send(Opcode::NameChange, QelNameChangeOpcode::Tag, tag, r, g, b, a); };
  // Stored first and then sent at once. If the server wants the password,
  // ContinueAfterSecondPassword repeats the same request; if it answers the tag directly, Tag
  // forgets it.
  _afterSecondPassword.Wait(send);  // the server may ask for the second password first
  send();
}

// The server's menu 28 leads here as well, through SelectMsg.
void QelGameClient::SendArrangeDialog() { Send(Opcode::AllCharacterInfoRequest, QelCharacterListOpcode::Names); }
void QelGameClient::SendArrangeChange(const std::array<int8_t, 4>& slots) {
  Send(Opcode::AllCharacterInfoRequest, QelCharacterListOpcode::Arrange, slots);
}

// The server needs no word before the new name itself.
void QelGameClient::SendNameChangeRequest() { LogInfo("[QelGame] SendNameChangeRequest (ZARN: no-op)"); }

void QelGameClient::SendNameChange(const std::string& newName) {
  LogInfo("[QelGame] SendNameChange");
  Send(Opcode::NameChange, QelNameChangeOpcode::InGame, newName);
}

void QelGameClient::SendSelectNameChange(const std::string& currentName, const std::string& newName) {
  LogInfo("[QelGame] SendSelectNameChange");
  // Both names are sent at character selection, whereas a change inside the game sends the new one
  // alone.
  Send(Opcode::NameChange, QelNameChangeOpcode::AtSelect, currentName, newName);
}

void QelGameClient::SendNationTransferDialog() {
  LogInfo("[QelGame] SendNationTransferDialog");
  Send(Opcode::NationTransfer, uint8_t{1});
}

void QelGameClient::SendNationTransferConfirm(std::span<const QelNationCharInfo> chars) {
  // Logs how many characters were given; Roster sends four at most.
  LogInfo("[QelGame] SendNationTransferConfirm chars={}", chars.size());
  _socket->Send(Roster(Opcode::NationTransfer, chars));
}

void QelGameClient::SendJobChangeConfirm(std::span<const QelNationCharInfo> chars) {
  LogInfo("[QelGame] SendJobChangeConfirm chars={}", chars.size());
  _socket->Send(Roster(Opcode::JobChange, chars));
}

void QelGameClient::SendNationTransferCancel() { Send(Opcode::NationTransfer, uint8_t{2}, false); }

void QelGameClient::SendJobChangeCancel() { Send(Opcode::JobChange, uint8_t{2}, false); }

void QelGameClient::SendGenderChange(uint8_t race, uint8_t face, uint8_t hairR, uint8_t hairG, uint8_t hairB,
                                     uint8_t hair) {
  LogInfo("[QelGame] SendGenderChange race={} face={} hair={} rgb={},{},{}", race, face, hair, hairR, hairG, hairB);
  // Hair comes last here, after its colours, unlike in Roster, so the two orders must not be mixed
  // up.
  Send(Opcode::GenderChange, uint8_t{1}, race, face, hairR, hairG, hairB, hair);
}
