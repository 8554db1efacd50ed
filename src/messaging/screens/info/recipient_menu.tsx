/*
 * Works out which of four deeds the reader may do to a recipient: reply privately, change
 * ownership, remove or block. It draws no button if none is left. The first three close the menu
 * and then act; ownership and removal also ask for consent before they send anything. Whether
 * removal is allowed, and whether it leaves two people, is decided by the caller, as that depends
 * on the other rows.
 */
import { observer } from "mobx-react-lite";
import { accountStore } from "../../../core/account/account_store";
import { IconButton } from "../../../design/core/icon_button";
import { Menu } from "../../../design/core/menu";
import { MenuItem } from "../../../design/core/menu_item";
import { ask } from "../../../design/dialogs/ask";
import { Delete } from "../../../design/icons/delete";
import { Messages } from "../../../design/icons/messages";
import { More } from "../../../design/icons/more";
import { Star } from "../../../design/icons/star";
import { t, Trans } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { removeConversationAudience, updateOwnership } from "../../conversations/conversation_settings";
import { peopleCache } from "../../people/people_cache";
import { beginPrivateReply, canReplyPrivately } from "../conversation/private_reply";
import { useMenuRoute } from "../frame/menu_route";
import { BlockUserMenuItem } from "../recipients/block_user_menu_item";
import type { GroupRecipient, PersonRecipient } from "../recipients/recipients";
import { groupName } from "./group_name";

interface RecipientMenuProps {
  conversation: Conversation;
  recipient: PersonRecipient | GroupRecipient;
  canRemove: boolean;
  /** Nobody else may be let into what two people write to each other. */
  leavesTwo: boolean;
  goToConversation: (id: string) => void;
}

/** What one may do about somebody who belongs to the conversation; nothing where that is nothing. */
export const RecipientMenu = observer(function RecipientMenu(props: RecipientMenuProps) {
  const { conversation, recipient, canRemove, leavesTwo, goToConversation } = props;
  const menu = useMenuRoute();
  // Undefined for a class, which rules out the private reply, ownership and blocking at once. A
  // class can thus have no entry but removal.
  const person = recipient.recipientType === "person" ? recipient : undefined;
  // The reader's own row has no menu.
  if (person?.id === accountStore.authUser?.person_id) return null;
  const canReply = person && canReplyPrivately(conversation, person.id);
  const canChangeOwner = person?.canBeOwner && conversation.permissions?.canEditOwnership;
  // Prefers the cached person to the copy in the recipient, which serves only when the cache has
  // none.
  const canBlock = person && (peopleCache.getCachedPerson(person.id)?.person ?? person).canBlockUser;
  if (!canReply && !canChangeOwner && !canRemove && !canBlock) return null;

  /** The menu's step is taken back first. */
  const after = (act: () => unknown) => () => void menu.closeMenu().then(act);
  // The first three entries go through "after". The block entry gets closeMenu itself instead, so
  // closing the menu is left to it.
  return (
    <>
      <IconButton
        size="small"
        aria-label={`${t("moreOptionsMenu:moreOptions")}: ${nameOf(recipient)}`}
        testId={person ? ":msg-person-recipient-menu-btn" : ":msg-group-recipient-menu-btn"}
        onClick={({ currentTarget }) => menu.openMenu(currentTarget)}
      >
        <More />
      </IconButton>
      <Menu open={menu.isMenuOpen} anchorEl={menu.menuAnchorEl} onClose={() => void menu.closeMenu()}>
        {canReply && (
          <MenuItem
            instrument="replyToMessage"
            eventProperties={{ from: "ReplyToMenuItem" }}
            onClick={after(() => goToConversation(beginPrivateReply(conversation, person.id)))}
          >
            <Messages />
            {t("messaging:privatelyReplyTo", { userName: person.displayName })}
          </MenuItem>
        )}
        {canChangeOwner && (
          <MenuItem
            instrument={
              person.isOwner ? "selectRemoveOwnerFromRecipientList" : "selectAddOwnerFromRecipientList"
            }
            testId=":msg-update-ownership-menu-item"
            onClick={after(() => changeOwner(conversation, person))}
          >
            <Star />
            {person.isOwner ? t("messaging:removeOwner.menuItem") : t("messaging:addOwner.menuItem")}
          </MenuItem>
        )}
        {canRemove && (
          <MenuItem
            color="error"
            instrument="selectRemoveFromRecipientList"
            testId=":msg-remove-audience-btn"
            onClick={after(() => remove(conversation, recipient, leavesTwo))}
          >
            <Delete />
            {t("messaging:removeAudience.menuItem")}
          </MenuItem>
        )}
        {canBlock && (
          <BlockUserMenuItem
            blockeeId={person.id}
            blockeeName={person.displayName}
            closeMenu={menu.closeMenu}
          />
        )}
      </Menu>
    </>
  );
});

/**
 * Tells the menu buttons apart for screen readers and names the recipient in the removal question:
 * a display name for a person, role and class for a group.
 */
const nameOf = (recipient: PersonRecipient | GroupRecipient) =>
  recipient.recipientType === "person" ? recipient.displayName : groupName(recipient);

/**
 * Switches ownership either way: an owner loses it, anybody else gains it. The deed and the kind
 * of conversation pick the strings, so each pair needs its own confirmation text.
 */
async function changeOwner(conversation: Conversation, person: PersonRecipient): Promise<void> {
  const deed = person.isOwner ? "removeOwner" : "addOwner";
  const kind = conversation.isClosedToGroup ? "Announcement" : "Conversation";
  const agrees = await ask({
    title: t(`messaging:${deed}.confirmationTitle`),
    message: (
      <>
        <Trans
          i18nKey={`messaging:${deed}.confirmationText${kind}` as const}
          values={{ ownerName: person.displayName }}
          components={[<b key="name" />]}
        />{" "}
        {t(`messaging:${deed}.confirmationSubtext`)}
      </>
    ),
    ok: t(`messaging:${deed}.confirmationButton`),
    isTracked: true,
  });
  // Passes whether the person is an owner now, and not what they are to become.
  if (agrees) await updateOwnership(person.id, conversation.id, person.isOwner);
}

/**
 * Asks first, with a text that names a person but speaks of a class in general, and then removes
 * the recipient.
 */
async function remove(
  conversation: Conversation,
  recipient: PersonRecipient | GroupRecipient,
  leavesTwo: boolean,
): Promise<void> {
  // Keeping the check in a constant still lets TypeScript narrow the recipient in the conditions
  // below, as the parameter is never reassigned.
  const isPerson = recipient.recipientType === "person";
  const removalName = nameOf(recipient);
  const loss = isPerson
    ? t("messaging:removeAudience.confirmationTextPerson", { removalName })
    : t("messaging:removeAudience.confirmationTextGroup");
  // The warning about being left with two people follows the usual text after a blank line.
  const agrees = await ask({
    title: t("messaging:removeAudience.confirmationTitle", { removalName }),
    message: leavesTwo ? `${loss}\n\n${t("messaging:removeAudience.leavesTwo")}` : loss,
    ok: isPerson
      ? t("messaging:removeAudience.confirmationButtonPerson", { removalName })
      : t("messaging:removeAudience.confirmationButtonGroup"),
    tone: "DANGER",
    isTracked: true,
  });
  // Refusing ends it here, before any request is made.
  if (!agrees) return;
  // A person goes as a bare id, a class as its id with roles. The rows carry one role each, so
  // removing the families of a class doesn't ask for its students to be removed.
  const audience = isPerson ? recipient.id : { classId: recipient.id, roles: recipient.roles };
  await removeConversationAudience(conversation.id, audience);
}
