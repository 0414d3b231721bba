// What the game asks of the screens above it. Each function is declared here and defined by the screen that owns it.
#pragma once

class QelNpcUnit;
struct QelCharSelectInfo;
struct QelEnterGameContext;
struct QelItemResolved;

// The login screens.
void ReturnToCharacterSelect();  // from the game

// The game's interface.
void ShowGameUi(const QelEnterGameContext& context,
                const QelCharSelectInfo& character);  // for a character that enters the world
void ShowDeathBox();
void HideDeathBox();
bool IsDeathBoxHidden();  // there is one, and it isn't shown
void OpenStall(int16_t ownerId, bool buying);
void TalkToNpc(int16_t serverId, QelNpcUnit* unit);
bool TalksToNpc();  // one of his windows is open
void OpenCapeShop();
void EndHunt();  // the automatic one, if it runs

// Items that open a window when they are used. False: it is no such item.
bool PromptMonsterStone(const QelItemResolved& item);
bool UseSpecialItem(int bagIndex, const QelItemResolved& item);
