/*
 * Shows the proposed classes and people as rows that can be switched on and off, and answers with
 * those still chosen. Each of the two lists has its own selection state, and both are joined only
 * when the button closes the dialog. Dismissing it gives the caller no recipients, on which
 * openMessagingDraft stops before it touches the draft.
 */
import { useState } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { Button } from "../../design/core/button";
import { CloseButton } from "../../design/core/close_button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { useText } from "../../strings";
import type { ClassRoleKey } from "../audiences/class_role_key";
import type { KnownPerson } from "../people/person";
import { ClassRecipientRow, PersonRecipientRow } from "../screens/recipients/recipient_row";
import styles from "./choose_recipients_dialog.module.css";

/**
 * Either list may be left out and then counts as empty. The dialog answers with both, so one of
 * them can be an empty array, but not both: the button is disabled while nothing is chosen.
 */
export interface ProposedRecipients {
  personRecipients?: readonly KnownPerson[];
  classRecipients?: readonly ClassRoleKey[];
}

/** Closes with those who were kept. All are chosen at first. */
export default function ChooseRecipientsDialog({
  dialog,
  personRecipients = [],
  classRecipients = [],
}: ProposedRecipients & { dialog: OpenDialog<Required<ProposedRecipients>> }) {
  const t = useText("messaging");
  const [people, togglePerson] = useSelection(personRecipients);
  const [classes, toggleClass] = useSelection(classRecipients);
  // Headings only help to tell two groups apart, so a single group goes without.
  const hasBoth = personRecipients.length > 0 && classRecipients.length > 0;
  return (
    <>
      <ModalHeader title={t("messaging:messagesApi.chooseRecipients")}>
        <CloseButton
          instrument="cancelMessagesIntegrationSelectRecipients"
          onClick={() => dialog.dismiss()}
        />
      </ModalHeader>
      <DialogContent>
        {hasBoth && <h3 className={styles.heading}>{t("messaging:classes")}</h3>}
        {classRecipients.map((key) => (
          <ClassRecipientRow
            key={`${key.classFilter.id}-${key.role}`}
            classRoleKey={key}
            isSelected={classes.includes(key)}
            onToggle={toggleClass}
          />
        ))}
        {hasBoth && <h3 className={styles.heading}>{t("messaging:people")}</h3>}
        {personRecipients.map((person) => (
          <PersonRecipientRow
            key={person.id}
            person={person}
            isSelected={people.includes(person)}
            onToggle={togglePerson}
          />
        ))}
      </DialogContent>
      <DialogActions>
        <Button
          variant="contained"
          size="large"
          fullWidth
          testId=":messages-integration-select-recipients"
          instrument="messagesIntegrationSelectRecipients"
          disabled={!people.length && !classes.length}
          onClick={() => dialog.close({ personRecipients: people, classRecipients: classes })}
        >
          {t("messaging:messagesApi.next")}
        </Button>
      </DialogActions>
    </>
  );
}

/**
 * The list is only the starting value: one that changes while the dialog is open doesn't alter the
 * selection. Values are compared by identity, so rows must hand back the very objects they were
 * given.
 */
function useSelection<Value>(all: readonly Value[]) {
  const [selected, setSelected] = useState(all);
  const toggle = (value: Value, isSelected: boolean) => {
    // Taking the value out first keeps it from being there twice. From [A, B, C], switching A off
    // and on again gives [B, C, A], so the order can change.
    const others = selected.filter((other) => other !== value);
    setSelected(isSelected ? [...others, value] : others);
  };
  return [selected, toggle] as const;
}
