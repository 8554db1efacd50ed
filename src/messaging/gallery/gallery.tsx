// What other screens may use of the messages, for those who build them. Not part of the app: open
// /src/messaging/gallery/ with `npx vite`.
import { StrictMode, useState } from "react";
import { createRoot } from "react-dom/client";
import { Button } from "../../design/core/button";
import styles from "../../design/gallery/gallery.module.css";
import { States } from "../../design/gallery/states";
import { OverlayHost } from "../../design/overlays/dom_overlay";
import "../../design/theme/base.css";
import { I18NProvider } from "../../strings";
import type { ClassRoleKey } from "../audiences/class_role_key";
import { openChooseRecipients } from "../entry/dialogs";
import { ClassRecipientRole } from "../graphql/enums";

/**
 * Both go into the proposal as they are, and their display names come back in the answer.
 */
const PEOPLE = [
  { id: "person.rosa", displayName: "Rosa Marchetti" },
  { id: "person.kwame", displayName: "Kwame Mensah" },
];
/**
 * Proposed for its families alone, through `role`. The answer shows just `className`.
 */
const FAMILIES: ClassRoleKey = {
  __typename: "ClassRoleKey",
  classFilter: { id: "class.room-12", className: "Room 12", familyIdsCount: 21 },
  role: ClassRecipientRole.Family,
};

/** `openMessagingDraft` opens it for screens that propose several people. */
function ChooseRecipients() {
  // Stays empty until the dialog has been answered once.
  const [answer, setAnswer] = useState("");
  const choose = async () => {
    const proposed = { personRecipients: PEOPLE, classRecipients: [FAMILIES] };
    // Waits until the dialog is done. A falsy result means that nothing was chosen.
    const chosen = await openChooseRecipients(proposed).result;
    // The fallback to an empty list lets both lists be built before the outcome is looked at.
    const people = chosen?.personRecipients.map(({ displayName }) => displayName) ?? [];
    const classes = chosen?.classRecipients.map(({ classFilter }) => classFilter.className) ?? [];
    // With everybody kept this reads "Rosa Marchetti, Kwame Mensah, Room 12". "closed" sets a
    // dismissed dialog apart from an empty choice, which would give an empty text.
    setAnswer(chosen ? [...people, ...classes].join(", ") : "closed");
  };
  return (
    <States of="openChooseRecipients">
      <Button variant="outlined" onClick={() => void choose()}>
        Choose among several
      </Button>
      <output data-testid="chosen">{answer}</output>
    </States>
  );
}

// The page must have an element with the id `root`. `OverlayHost` stands within `I18NProvider`, so
// what it renders has the same strings as the screen.
createRoot(document.getElementById("root")!).render(
  <StrictMode>
    <I18NProvider>
      <main className={styles.main}>
        <ChooseRecipients />
      </main>
      <OverlayHost />
    </I18NProvider>
  </StrictMode>,
);
