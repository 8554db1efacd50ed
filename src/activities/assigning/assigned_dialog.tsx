/*
 * Shows two fixed steps for the students and, below them, links to the classes that got the
 * activity. Following a link closes the dialog, and a scheduled activity changes only where those
 * links lead.
 */
import { ModalHeader } from "../../console/elements/modal_header";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { drawing } from "../../design/pictures/picture_address";
import { ClassLinks } from "../sharing/class_links";
import styles from "./assigning.module.css";

interface AssignedDialogProps {
  dialog: OpenDialog;
  /**
   * Handed on as they are to the links.
   */
  classIds: readonly string[];
  /** Students don't see it yet. */
  isScheduled: boolean;
}

/**
 * Kept outside the component, as nothing in it depends on the activity. The titles also serve as
 * React keys, so they must differ from each other.
 */
const STEPS = [
  {
    title: "Step 1: Students Sign In",
    text: "From your class, tap +Students in the bottom right to help students sign in on their device or computer.",
    picture: drawing("sign_in_student"),
  },
  {
    title: "Step 2: Students Respond",
    text: "Students go into the Activities tab, tap +Add and respond to this activity.",
    picture: drawing("student_responding"),
  },
];

/** Says that an activity has reached its classes, and what happens there. */
export default function AssignedDialog({ dialog, classIds, isScheduled }: AssignedDialogProps) {
  // The pictures have an empty alt text because the words beside them say the same, and a screen
  // reader then passes over them.
  return (
    <>
      <ModalHeader title="Activity Assigned" />
      <DialogContent className={styles.steps}>
        {STEPS.map(({ title, text, picture }) => (
          <section key={title}>
            <img src={picture} alt="" />
            <div>
              <h3>{title}</h3>
              <p>{text}</p>
            </div>
          </section>
        ))}
        <ClassLinks
          words="View Activity in"
          classIds={classIds}
          display={isScheduled ? "scheduled" : undefined}
          onLeave={() => dialog.close()}
        />
      </DialogContent>
    </>
  );
}
