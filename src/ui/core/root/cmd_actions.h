// QelCmdActions: what the buttons of the command bar and the rows of the command list do.
#pragma once

namespace QelCmdActions {

void ExitToCharacterSelect();

}  // namespace QelCmdActions
