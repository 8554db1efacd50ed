/*
 * Draws one student's answer as a button with a small picture, a name and a badge for what is
 * still to be done. The status picks the spoken label and the badge, while isVisible decides
 * whether the viewer gets the content. The two are separate, so a student can learn that a
 * classmate's answer is waiting without seeing it.
 */
import { observer } from "mobx-react-lite";
import { accountStore } from "../../core/account/account_store";
import { ActivityResponseStatus } from "../../core/records/enums";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { LinedPaper } from "../../design/text/lined_paper";
import { t } from "../../strings";
import type { StudentResponse } from "./activity_responses";
import styles from "./responses.module.css";

/**
 * The Record type demands a label for each status, so a new status won't compile until it has one
 * here.
 */
const LABELS: Record<ActivityResponseStatus, (name: string) => string> = {
  approved: (name) => `View ${name}'s Response`,
  awaiting_approval: (name) => `Review ${name}'s Response`,
  draft: (name) => `View ${name}'s Draft`,
  no_response: (name) => `${name} has not responded`,
};

/** What still has to happen with it. */
function stateOf(status: ActivityResponseStatus): "review" | "waitingForApproval" | "draft" | undefined {
  if (status === ActivityResponseStatus.DRAFT) return "draft";
  // Approved answers and missing ones need nothing more, so they get no badge.
  if (status !== ActivityResponseStatus.AWAITING_APPROVAL) return undefined;
  // The same status asks a teacher to act and tells a student to wait.
  return accountStore.isInstructor() ? "review" : "waitingForApproval";
}

interface ResponseTileProps {
  student: StudentResponse;
  onOpen: () => void;
}

/** A student's answer, small. */
export const ResponseTile = observer(function ResponseTile({ student, onOpen }: ResponseTileProps) {
  const { name, status, isVisible, post } = student;
  // A draft that the viewer may not see gets no badge either; of the hidden answers only those
  // that wait for approval are marked, and only for students.
  const state = stateOf(status);
  // Both the text and the image are read from here, so a hidden answer leaves the picture empty.
  const shown = isVisible ? post : undefined;
  return (
    <ButtonBase
      aria-label={LABELS[status](name)}
      testId=":prompt-response-preview"
      className={styles.tile}
      onClick={onOpen}
    >
      <span className={styles.picture}>
        {state && (isVisible || state === "waitingForApproval") && (
          <span
            data-testid=":prompt-response-preview-status"
            className={joinClasses(styles.state, state === "draft" && styles.draft)}
          >
            {t(`promptView:responseStatus.${state}`)}
          </span>
        )}
        {shown?.primary_item_type === "text" ? (
          <LinedPaper text={shown.text} disableLinks className={styles.note} />
        ) : (
          shown?.main_image_url && <img src={shown.main_image_url} alt="" loading="lazy" />
        )}
      </span>
      <span dir="auto" className={styles.name} title={name}>
        {name}
      </span>
    </ButtonBase>
  );
});
