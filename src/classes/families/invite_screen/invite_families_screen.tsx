/*
 * Draws the page for inviting the families of a class: a refusal, an archived class, an offer to
 * try again, a spinner, or the rows of students with a footer. Which of these appears follows from
 * the controller's fields, and clicks go straight back to its methods. The list, the button and
 * the line with other ways are observers of their own, so a change redraws just the part that
 * reads it.
 */
import { observer } from "mobx-react-lite";
import { useDeferredValue, type CSSProperties } from "react";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { ExitButton } from "../../../console/elements/exit_button";
import { PageHeader } from "../../../console/elements/modal_header";
import { TryAgain } from "../../../console/elements/try_again";
import { defineScreen } from "../../../console/screen";
import { isMobileWebviewApp } from "../../../core/environment/environment";
import { Alert } from "../../../design/core/alert";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { Link } from "../../../design/core/link";
import { InviteFamiliesController } from "./invite_families_controller";
import styles from "./invite_families_screen.module.css";
import { StudentRow } from "./student_row";

type Props = { controller: InviteFamiliesController };

export default defineScreen(
  InviteFamiliesController,
  observer(function InviteFamiliesScreen({ controller }) {
    // Stands before everything else, so a refused class shows neither the header nor the exit
    // button; the link to the journal is the way out.
    if (controller.hasNoAccess) return <NoAccess />;
    // Undefined until the class has been read. React then leaves the variable out of the style,
    // and the style sheet has to do without it.
    const color = controller.classInfo?.theme.color;
    // The order of the cases counts. An archived class leaves isLoading at true, because open
    // returns before the lists are read, and a first reading that fails sets isLoading and
    // isUnreachable together. If isLoading were asked first, both would show the spinner for good.
    return (
      <section className={styles.screen} style={{ "--classColor": color } as CSSProperties}>
        <PageHeader title="Invite Families by Email or Mobile Number">
          <ExitButton
            testId=":add-family-member-exit-button"
            aria-label="Exit Invite Families Screen"
            onClick={controller.leave}
          />
        </PageHeader>
        {controller.classInfo?.archived ? (
          <p className={styles.archived}>This class has been archived.</p>
        ) : controller.isUnreachable ? (
          <TryAgain onClick={controller.open} />
        ) : controller.isLoading ? (
          <CircularProgress size={56} aria-label="Loading" className={styles.waiting} />
        ) : (
          <Families controller={controller} />
        )}
      </section>
    );
  }),
  { frame: { fillsWindow: true } },
);

function NoAccess() {
  return (
    <div className={styles.noAccess}>
      <Alert severity="error">
        <strong>You do not have access to this class.</strong>
        <br />
        Please ensure you are accessing your intended class.
      </Alert>
      <Link href="#/">Return to Journal</Link>
    </div>
  );
}

/** More than fill a window. One can type into them while those of a large class are still to come. */
const FIRST_ROWS = 15;

const Families = observer(function Families({ controller }: Props) {
  // The first drawing uses the second argument, then React draws the full list in a render that
  // typing can interrupt. With 40 students, 15 rows appear at once and the other 25 follow. Both
  // lists hold the same StudentFamily objects and the rows are keyed by student, so text typed in
  // between stays. It starts again with 15 after each reading, since the spinner has removed this
  // component.
  const families = useDeferredValue(controller.families, controller.families.slice(0, FIRST_ROWS));
  return (
    <>
      <div className={styles.list}>
        <OtherWays controller={controller} />
        <div className={styles.table}>
          <div className={styles.headings}>
            <span>Student Name</span>
            <span>Family Member Email or Mobile Number</span>
            <span>Invite Status</span>
          </div>
          <ul className={styles.rows}>
            {families.map((family) => (
              <StudentRow key={family.student.person_id} controller={controller} family={family} />
            ))}
          </ul>
        </div>
      </div>
      <footer className={styles.footer}>
        <InviteButton controller={controller} />
        <Link
          href={HELP_CENTER_URLS.inviteFamilies}
          target="_blank"
          testId=":family-invite-modal-help-link"
          className={styles.link}
        >
          What happens after I send an invite?
        </Link>
      </footer>
    </>
  );
});

/** Redrawn at each key, unlike the list. */
const InviteButton = observer(function InviteButton({ controller }: Props) {
  // Disabling the button is for the eye; invite asks canInvite once more before it sends.
  return (
    <Button
      variant="contained"
      color="success"
      size="large"
      testId=":add-family-member-done-button"
      disabled={!controller.canInvite}
      onClick={() => void controller.invite()}
    >
      Invite Families
    </Button>
  );
});

/** The phone app can't print. */
const OtherWays = observer(function OtherWays({ controller }: Props) {
  // The sentence adapts to what is possible: " or " stands only between two links, and in the
  // phone app without an invite link the whole line is left out. A missing link and an empty one
  // count the same.
  const canPrint = !isMobileWebviewApp();
  const canShare = Boolean(controller.inviteLink.value?.invite_url);
  if (!canPrint && !canShare) return null;
  return (
    <p className={styles.otherWays}>
      Don't have emails or mobile numbers? You can also{" "}
      {canPrint && (
        <Link
          testId=":family-invite-modal-print-invites"
          className={styles.link}
          onClick={controller.printInvites}
        >
          Print Invites
        </Link>
      )}
      {canPrint && canShare && " or "}
      {canShare && (
        <Link
          testId=":family-invite-modal-share-invite link"
          className={styles.link}
          onClick={controller.shareLink}
        >
          Share an Invite Link
        </Link>
      )}
    </p>
  );
});
