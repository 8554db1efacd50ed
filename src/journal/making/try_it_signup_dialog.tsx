/*
 * Invites a visitor to sign up, in two stages that share one dialog. First come a picture, a
 * button and a link back to the library; pressing the button puts the teacher login in their
 * place. The login's result closes the dialog, and `signUp`, which waits for it, reads
 * `isNewAccount` to decide whether the post is sent or the activity is bookmarked.
 */
import { useState } from "react";
import { TeacherLogin } from "../../accounts";
import { PUBLIC_LIBRARY } from "../../console/constants/links";
import { ModalHeader } from "../../console/elements/modal_header";
import { trackingService } from "../../console/tracking/tracking_service";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { drawing } from "../../design/pictures/picture_address";
import styles from "./try_it_signup_dialog.module.css";

/**
 * The same category under which `signUp` logs the press that led here, so the steps can be
 * followed together.
 */
const CATEGORY = "public_library_link";

interface TryItSignupDialogProps {
  /** Closes once they are signed in. */
  dialog: OpenDialog<{ isNewAccount: boolean }>;
}

/** A visitor has tried an activity as a student would, and may want it for their class. */
export default function TryItSignupDialog({ dialog }: TryItSignupDialogProps) {
  // Nothing here sets it back to false: once the login shows, the invitation returns only when the
  // dialog is mounted anew.
  const [isSigningUp, setIsSigningUp] = useState(false);
  const begin = () => {
    setIsSigningUp(true);
    trackingService.trackGenericEvent(CATEGORY, "try_it_proceed_to_sign_up");
  };
  return (
    <>
      <ModalHeader title="Sign Up Free" />
      <DialogContent className={styles.content}>
        {isSigningUp ? (
          <TeacherLogin
            onLogin={(result) => dialog.close(result)}
            onAnalyticsEvent={(event) =>
              trackingService.trackGenericEvent(CATEGORY, `try_it_teacher_${event}`)
            }
          />
        ) : (
          <>
            <p>
              <strong>Hurray, you've just experienced Kivora as a student!</strong>
            </p>
            <img src={drawing("activities_library")} alt="" width={180} height={140} />
            <p>Create an account to share this activity with your students and collect their responses.</p>
            <Button variant="contained" onClick={begin}>
              Sign Up Free!
            </Button>
            <Link
              href={PUBLIC_LIBRARY}
              onClick={() => trackingService.trackOutboundLink(CATEGORY, "try_it_browse_library")}
            >
              Back to Browse
            </Link>
          </>
        )}
      </DialogContent>
    </>
  );
}
