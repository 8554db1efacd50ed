/*
 * Renders one of three things: a loading row while an audience is being added, a plain button
 * while the search is closed, or the open search with the class chooser beside it. Picking a
 * person or confirming classes closes the search and starts addConversationAudience. The loading
 * row follows the conversation's "addAudiences" request and not a state of its own, so it goes
 * away when that request stops loading.
 */
import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { Add } from "../../../design/icons/add";
import { t } from "../../../strings";
import { ClassChooserDialog } from "../../audiences/class_chooser_dialog";
import {
  classRoleKeysToClassRecipients,
  coteachersOf,
  type ClassRoleKey,
} from "../../audiences/class_role_key";
import type { Conversation } from "../../conversations/conversation";
import { addConversationAudience } from "../../conversations/conversation_settings";
import { useAboveKeyboard } from "../frame/above_keyboard";
import { canCreateAnnouncement } from "../list/may_begin";
import { RecipientSearchInput } from "../recipients/recipient_search_input";
import styles from "./info_drawer.module.css";

/** Adds people or classes to a conversation that there is. */
export const AddRecipientsRow = observer(function AddRecipientsRow({
  conversation,
}: {
  conversation: Conversation;
}) {
  const { id, isClosedToGroup = false, requests } = conversation;
  const [isOpen, setOpen] = useState(false);
  const [isFocused, setFocused] = useState(false);
  const [isChoosingClasses, setChoosingClasses] = useState(false);
  const request = requests.of("addAudiences");
  // Filled while the search is open. With the button or the loading row in its place the ref is
  // null, so the scroll below does nothing.
  const row = useRef<HTMLDivElement>(null);
  useAboveKeyboard(isFocused, () => row.current?.scrollIntoView({ behavior: "smooth" }));

  const addClasses = (keys: ClassRoleKey[], addCoteachers: boolean) => {
    setChoosingClasses(false);
    // Confirming with no class chosen closes the chooser and leaves the search open.
    if (!keys.length) return;
    setOpen(false);
    // The same keys serve twice: as class recipients and, if coteachers are wanted, as the source
    // of the people to add. Without them personRecipients stays undefined.
    void addConversationAudience(id, {
      personRecipients: addCoteachers ? coteachersOf(keys).map((one) => one.id) : undefined,
      classRecipients: classRoleKeysToClassRecipients(keys),
    });
  };
  // Stands before the isOpen check, so neither the button nor the search can start a second
  // addition from here while one is loading. The hooks must stay above these early returns.
  if (request.isLoading) {
    return (
      <div className={styles.row}>
        {t("messaging:conversationInfoDrawer.addAudienceLoadingMessage")}
        <CircularProgress size={25} />
      </div>
    );
  }
  if (!isOpen) {
    return (
      <Button
        color="primary"
        startIcon={<Add size={20} />}
        instrument="addConverationRecipients"
        testId=":add-conversation-recipients-btn"
        onClick={() => setOpen(true)}
      >
        {t("messaging:conversationInfoDrawer.addAudienceButtonTitle")}
      </Button>
    );
  }
  // Whoever may not create an announcement gets no openAddClassesDialog, and so no way from the
  // search to the chooser below.
  return (
    <div ref={row} className={styles.add}>
      <RecipientSearchInput
        size="small"
        open
        isClosedToGroup={isClosedToGroup}
        isAutocompleteFocused={isFocused}
        setAutocompleteFocused={setFocused}
        openAddClassesDialog={canCreateAnnouncement() ? () => setChoosingClasses(true) : undefined}
        onPerson={(person) => {
          setOpen(false);
          void addConversationAudience(id, { personRecipients: [person.id] });
        }}
      />
      <Button
        variant="outlined"
        size="small"
        instrument="clickCloseSearchBar"
        testId=":show-directory-button"
        onClick={() => setOpen(false)}
      >
        {t("messaging:closeSearchBar")}
      </Button>
      <ClassChooserDialog
        isOpen={isChoosingClasses}
        isClosedConversation={isClosedToGroup}
        onChooseClasses={addClasses}
        onClose={() => setChoosingClasses(false)}
      />
    </div>
  );
});
