/*
 * Shows a button with a menu for writing to a student or their family, once the rights for that
 * student have loaded and allow at least one of them. Three things arrive one after another: the
 * rights decide whether there is a button, the roles of the class which items the menu has, and
 * the cached people whether those items can be clicked. A choice closes the menu and goes on to
 * openMessagingDraft, or to the caller's invitation.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { bringOrTell } from "../../console/alerts/or_tell";
import { useLoaded } from "../../core/store/use_loaded";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { Messages } from "../../design/icons/messages";
import { useText } from "../../strings";
import { classDirectory } from "../audiences/class_directory";
import { ClassRecipientRole, ConversationType } from "../graphql/enums";
import { peopleCache } from "../people/people_cache";
import type { KnownPerson } from "../people/person";
import { openMessagingDraft } from "./open_messaging_draft";

interface MessagesShortcutProps {
  studentId: string;
  studentName: string;
  classId: string;
  /** For a student without a family. */
  onInviteFamily: () => void;
  className?: string;
}

/** Begins a message to a student of the class, or to their family, where the teacher may write to one of them. */
export default observer(function MessagesShortcut(props: MessagesShortcutProps) {
  const { studentId, studentName, classId } = props;
  const rights = useLoaded(() => peopleCache.loadRights(studentId));
  // Read from the cache at every render, so the observer follows later changes of the rights, too.
  const { canMessageStudent, familyIds } = peopleCache.rightsWith(studentId);
  // Picks between two items with the same label: without family ids it invites, with some it
  // writes.
  const canMessageFamily = familyIds.length > 0;
  // What the cache says counts only after this load has brought a value; until then nothing is
  // shown.
  const canMessage = rights.value !== undefined && (canMessageStudent || canMessageFamily);
  const roles = classDirectory.canMessageRoles(classId);
  const t = useText("classNav");
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  const opening = useOneAtATime();
  useEffect(() => {
    // The roles are of no use without a button, so they are asked for only once there is one.
    if (canMessage) void roles.ensure();
  }, [canMessage, roles]);
  // While the menu opens, it may turn out that a family has come.
  const people = isOpen ? [...(canMessageStudent ? [studentId] : []), ...familyIds].join(" ") : "";
  // The ids are joined to one text because effects compare arrays by identity, and a new array at
  // each render would start this each time. A student "s1" with the family "f1" and "f2" gives "s1
  // f1 f2", which is split again below. A closed menu gives an empty text and loads nobody; a
  // family member who is added while it is open changes the text and loads them all.
  useEffect(() => {
    if (people) void peopleCache.updateBasicPeopleCache(people.split(" "));
  }, [people]);
  // Must stay below the hooks, which React needs in the same order at every render.
  if (!canMessage) return null;
  const allowsFamilies = roles.value?.includes(ClassRecipientRole.Family);
  const allowsStudents = roles.value?.includes(ClassRecipientRole.Student);

  const open = async () => {
    // The menu waits for the roles, as it would have no items without them. If they can't be had,
    // it stays closed.
    if (await bringOrTell(roles)) setOpen(true);
  };
  const writeTo = (people: readonly KnownPerson[]) => {
    // Closes first, since openMessagingDraft may ask whether to replace a draft and then leads
    // away from this screen.
    setOpen(false);
    void openMessagingDraft(ConversationType.Conversation, { personRecipients: people });
  };
  // Empty as long as the cache has no answer, which keeps the family item disabled.
  const parents = peopleCache.getAll(familyIds) ?? [];
  // Undefined while the student isn't cached or may not be written to. Its item is disabled then,
  // so the click handler can rely on a person.
  const child = canMessageStudent ? peopleCache.getCachedPerson(studentId)?.person : undefined;
  return (
    <>
      <IconButton
        ref={button}
        aria-label={`Send a message to ${studentName} or their family`}
        aria-haspopup="menu"
        aria-expanded={isOpen}
        testId=":messages-shortcut-button"
        instrument="toggleMessagesShortcutMenu"
        // While its menu is open one must see whose it is.
        className={isOpen || opening.isBusy ? undefined : props.className}
        onClick={() => (isOpen ? setOpen(false) : void opening.run(open))}
      >
        {opening.isBusy ? <CircularProgress size={20} color="inherit" aria-hidden /> : <Messages />}
      </IconButton>
      <Menu
        open={isOpen}
        anchorEl={button.current}
        anchorOrigin={{ vertical: "bottom", horizontal: "right" }}
        transformOrigin={{ vertical: "top", horizontal: "right" }}
        onClose={() => setOpen(false)}
      >
        {allowsFamilies && !canMessageFamily && (
          <MenuItem
            testId=":messages-shortcut-menu-item-invite-family"
            instrument="clickOpenFamilyInviteScreen"
            eventProperties={{ source: "messages journal shortcut" }}
            onClick={() => {
              setOpen(false);
              props.onInviteFamily();
            }}
          >
            {t("classNav:messagesShortcut.messageFamily")}
          </MenuItem>
        )}
        {allowsFamilies && canMessageFamily && (
          <MenuItem
            testId=":messages-shortcut-menu-item-family"
            instrument="clickMessagesShortcut"
            eventProperties={{ recipients: "familyOfStudent" }}
            disabled={!parents.length}
            onClick={() => writeTo(parents)}
          >
            {t("classNav:messagesShortcut.messageFamily")}
          </MenuItem>
        )}
        {allowsStudents && (
          <MenuItem
            testId=":messages-shortcut-menu-item-student"
            instrument="clickMessagesShortcut"
            eventProperties={{ recipients: "studentOnly" }}
            disabled={!child}
            onClick={() => writeTo([child!])}
          >
            {t("classNav:messagesShortcut.messageStudent")}
          </MenuItem>
        )}
      </Menu>
    </>
  );
});
