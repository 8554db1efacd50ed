/*
 * Shows a button whose menu offers to write to a student or their family, or to invite a family.
 * The caller brings the rights as props, while the roles of the class decide which items are in
 * the menu. The people themselves are loaded only when the button is clicked, so a screen with
 * many of these buttons doesn't load them all beforehand. Until they are there, the items for
 * writing are visible but disabled.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { IconButton } from "../../design/core/icon_button";
import { Menu } from "../../design/core/menu";
import { MenuItem } from "../../design/core/menu_item";
import { Messages } from "../../design/icons/messages";
import { useText } from "../../strings";
import { classDirectory } from "../audiences/class_directory";
import { ClassRecipientRole } from "../graphql/enums";
import type { KnownPerson } from "../people/person";
import { usePeople, usePerson } from "../people/use_people";
import { openMessagingDraft } from "./open_messaging_draft";

interface MessagesShortcutButtonProps {
  studentId: string;
  studentName: string;
  classId: string;
  /** Those of the family whom one may write to. */
  familyIds: readonly string[];
  /**
   * These two flags decide whom a click loads. They don't show or hide an item, but either one is
   * enough for the button to appear.
   */
  canMessageStudent: boolean;
  canMessageFamily: boolean;
  /** For a student without a family. */
  onInviteFamily: () => void;
  className?: string;
}

/** Begins a message to a student of the class, or to their family. */
export default observer(function MessagesShortcutButton(props: MessagesShortcutButtonProps) {
  const { studentId, studentName, classId, familyIds, canMessageFamily, canMessageStudent } = props;
  const t = useText("classNav");
  const [isOpen, setOpen] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  // Neither this nor the next one loads by itself; toggle starts both.
  const [family, loadFamily] = usePeople(familyIds, { autoload: false });
  const [student, loadStudent] = usePerson(studentId, { autoload: false });
  useEffect(() => void classDirectory.loadCanMessageRoles(classId), [classId]);
  const roles = classDirectory.canMessageRoles(classId) ?? [];
  const allowsFamilies = roles.includes(ClassRecipientRole.Family);
  const allowsStudents = roles.includes(ClassRecipientRole.Student);
  // One reason is enough to stay: a student without a family and without rights still gets the
  // button if the class allows families, because the menu can then offer the invitation.
  if (!canMessageFamily && !canMessageStudent && !allowsFamilies && !allowsStudents) return null;

  const toggle = () => {
    // Runs at each click, including the one that closes the menu, until the status is "loaded".
    // After that no click loads again.
    if (canMessageFamily && family.requestStatus !== "loaded") void loadFamily();
    if (canMessageStudent && student.requestStatus !== "loaded") void loadStudent();
    // Doesn't wait for the loads. The menu opens at once, and its items become clickable as the
    // people arrive.
    setOpen(!isOpen);
  };
  const writeTo = (people: readonly KnownPerson[]) => {
    setOpen(false);
    openMessagingDraft(people);
  };
  // Empty before the load is done and also when it brought nobody; the family item is disabled in
  // both cases. The spread turns the map's values into the array that writeTo takes.
  const parents = family.requestStatus === "loaded" ? [...family.people.values()] : [];
  // An item for the student can be shown while this is undefined, for example when the class
  // allows students but canMessageStudent is false and toggle asks for nobody. It is disabled
  // then, which is what the assertion in its click handler rests on.
  const child = student.requestStatus === "loaded" ? student.person : undefined;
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
        className={isOpen ? undefined : props.className}
        onClick={toggle}
      >
        <Messages />
      </IconButton>
      <Menu
        open={isOpen}
        anchorEl={button.current}
        anchorOrigin={{ vertical: "bottom", horizontal: "right" }}
        transformOrigin={{ vertical: "top", horizontal: "right" }}
        onClose={() => setOpen(false)}
      >
        {allowsFamilies && !familyIds.length && (
          <MenuItem
            testId=":messages-shortcut-menu-item-invite-family"
            instrument="clickOpenFamilyInviteScreen"
            eventProperties={{ source: "messages journal shortcut" }}
            onClick={() => {
              // The menu's state lives here and the invitation with the caller, so the menu has to
              // be closed before handing over.
              setOpen(false);
              props.onInviteFamily();
            }}
          >
            {t("classNav:messagesShortcut.messageFamily")}
          </MenuItem>
        )}
        {allowsFamilies && familyIds.length > 0 && (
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
