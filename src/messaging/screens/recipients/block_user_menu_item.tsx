/*
 * Renders a menu entry that blocks a person or lifts the block, depending on isUserBlocked. A
 * press closes the menu, asks for confirmation and then calls updateUserBlockStatus. One word,
 * deed, picks the whole set of texts, so the entry and its question speak of the same action.
 */
import { observer } from "mobx-react-lite";
import { MenuItem } from "../../../design/core/menu_item";
import { ask } from "../../../design/dialogs/ask";
import { t } from "../../../strings";
import { isUserBlocked, updateUserBlockStatus } from "../../conversations/blocking";
import { Blocked } from "../../people/avatar_icons";
import { peopleCache } from "../../people/people_cache";

interface BlockUserMenuItemProps {
  blockeeId: string;
  /** As far as the conversation tells it: in large ones not everybody is loaded. */
  blockeeName?: string;
  closeMenu: () => Promise<void>;
}

/** Ends what somebody can write to the reader, or allows it again. */
export const BlockUserMenuItem = observer(function BlockUserMenuItem({
  blockeeId,
  blockeeName = "",
  closeMenu,
}: BlockUserMenuItemProps) {
  // The cached name wins over the one from the conversation; with neither, the texts get an empty
  // name.
  const name = peopleCache.getCachedPerson(blockeeId)?.person?.displayName ?? blockeeName;
  const values = { blockeeName: name, blockeeFirstName: name };
  const isBlocked = isUserBlocked(blockeeId);
  const deed = isBlocked ? "unblockUser" : "blockUser";
  const choose = async () => {
    // The question waits until the menu has closed; if closing rejects, nothing is asked or
    // changed.
    await closeMenu();
    const agrees = await ask({
      title: t(`messaging:${deed}.confirmationTitle`, values),
      message: `${t(`messaging:${deed}.confirmationText`, values)}\n\n${t(`messaging:${deed}.confirmationSubtext`)}`,
      ok: t(`messaging:${deed}.confirmationButton`, values),
      tone: isBlocked ? undefined : "DANGER",
      isTracked: true,
    });
    // isBlocked dates from the render that was pressed, so what happens is what the question said.
    if (agrees) await updateUserBlockStatus(blockeeId, !isBlocked);
  };
  return (
    <MenuItem
      color={isBlocked ? undefined : "error"}
      instrument="selectBlockUserFromRecipientList"
      testId=":toggle-blocked-user"
      onClick={() => void choose()}
    >
      <Blocked />
      {t(`messaging:${deed}.menuItem`, values)}
    </MenuItem>
  );
});
