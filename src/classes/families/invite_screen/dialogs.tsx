/*
 * The dialogs around inviting families: refused invitations, the success message, a link to share
 * and the choice of a language for paper invites. They send no invitations themselves. Results,
 * counts, links and the print callback come from the caller, and what was chosen goes back as a
 * promise or through that callback.
 */
import { useState } from "react";
import { ExitButton } from "../../../console/elements/exit_button";
import { InviteFamilyCreateError } from "../../../core/records/enums";
import {
  PAPER_INVITE_LANGUAGES,
  type FamilyInviteResults,
  type PaperInviteLanguage,
} from "../../../core/records/family";
import { Button } from "../../../design/core/button";
import { DialogActions, DialogContent, DialogTitle } from "../../../design/core/dialog";
import { Select } from "../../../design/core/select";
import { flash, tell } from "../../../design/dialogs/ask";
import { copyText } from "../../../design/dialogs/copy_text";
import { openDialog, type OpenDialog } from "../../../design/dialogs/open_dialog";
import { ImageAssets } from "../../../design/pictures/image_assets";
import styles from "./dialogs.module.css";

const { Graphics, Icons } = ImageAssets;

/**
 * Partial makes each lookup possibly undefined, so tellRefusals has to provide for a code that
 * isn't listed here; it says "Unknown" then.
 */
const REFUSALS: Partial<Record<string, string>> = {
  [InviteFamilyCreateError.ALREADY_CONNECTED]: "This student is already connected with this family member.",
  [InviteFamilyCreateError.ALREADY_INVITED]: "This family member has already been invited.",
  [InviteFamilyCreateError.NOT_AN_EMAIL_ADDRESS]: "Please provide a valid email address as input.",
  [InviteFamilyCreateError.STUDENT_NOT_IN_CLASS]: "This student is not in any class.",
  [InviteFamilyCreateError.LOOKED_AFTER_ELSEWHERE]:
    "Only this student's school can invite their family. If they have none, have them enter the join code of your class first.",
  [InviteFamilyCreateError.STUDENT_NOT_IN_ORG]:
    "Please make sure student accounts are active in your school(s)",
  [InviteFamilyCreateError.STUDENT_CANNOT_BE_THEIR_OWN_FAMILY_MEMBER]:
    "Students cannot be their own family members.",
  [InviteFamilyCreateError.MAX_FAMILY_MEMBERS_REACHED]: "This student cannot have any more family members.",
  [InviteFamilyCreateError.OTHER]: "Unknown reason. Please contact Kivora Support.",
};

/** Answers whether there were any. What went out all the same is named, too. */
export async function tellRefusals(results: FamilyInviteResults): Promise<boolean> {
  // The results are nested two deep, and only the inner keys, the contacts, are kept. With { s1: {
  // a: { error } }, s2: { b: {} } } the entries are a and b; a ends up in refused with its reason,
  // b in invited.
  const entries = Object.values(results).flatMap((contacts) => Object.entries(contacts));
  // flatMap drops an empty array, so one pass both filters and words the refusals. The test is for
  // the key "error", not for its value.
  const refused = entries.flatMap(([contact, result]) =>
    "error" in result ? `${contact}: ${REFUSALS[result.error] ?? "Unknown"}` : [],
  );
  const invited = entries.flatMap(([contact, result]) => ("error" in result ? [] : contact));
  // Without a refusal nothing is shown, not even the successes, and the caller is free to show its
  // own message. Empty results end here as well.
  if (!refused.length) return false;
  // Awaited, so the caller hears true only once tell has settled and can't put its next step on
  // top of this message.
  await tell({
    title: "An error occured",
    isWide: true,
    message: (
      <>
        <Lines heading="Error inviting" lines={refused} />
        {invited.length > 0 && <Lines heading="Successful Invites" lines={invited} />}
      </>
    ),
  });
  return true;
}

function Lines({ heading, lines }: { heading: string; lines: string[] }) {
  return (
    <div className={styles.lines}>
      {heading}
      {lines.map((line) => (
        <div key={line}>{line}</div>
      ))}
    </div>
  );
}

/**
 * What openInvited is closed with. Its buttons go nowhere themselves: the caller has to act on the
 * answer.
 */
type Next = "more" | "leave";

/**
 * The count only words the title: 1 gives "1 family", 3 gives "3 families". In the same way
 * returnTo only ends the label of the second button, and the answer is "leave" whatever it says.
 */
export function openInvited({ count, returnTo = "Journal" }: { count: number; returnTo?: string }) {
  return openDialog<Next>(
    (dialog) => (
      <>
        <DialogContent className={styles.centred}>
          <img src={Icons.paper_airplane} alt="" />
          <DialogTitle>
            You invited {count} {count === 1 ? "family" : "families"} to connect!
          </DialogTitle>
          <p>
            You can always remove connected family members through your <strong>Class Settings</strong>.
          </p>
        </DialogContent>
        <DialogActions>
          <Button
            variant="outlined"
            testId=":family-invite-success-return-to-feed"
            onClick={() => dialog.close("more")}
          >
            Invite More Families
          </Button>
          <Button
            variant="contained"
            testId=":family-invite-success-continue-adding"
            onClick={() => dialog.close("leave")}
          >
            Return to {returnTo}
          </Button>
        </DialogActions>
      </>
    ),
    { name: "familiesInvited", maxWidth: "xs" },
  );
}

export function openShareLink({ link }: { link: string }): void {
  openDialog((dialog) => <ShareLink dialog={dialog} link={link} />, { name: "shareInviteLink" });
}

const COPIED_MS = 2000;

function ShareLink({ dialog, link }: { dialog: OpenDialog; link: string }) {
  const copy = async () => {
    // If copying fails the dialog stays open, with the link still in view to be copied by hand.
    if (!(await copyText(link))) return;
    // The dialog goes only after flash has settled; dismissed first, it would vanish before the
    // note had been up.
    await flash("Link Copied!", COPIED_MS);
    dialog.dismiss();
  };
  return (
    <>
      <ExitButton
        testId=":add-family-member-exit-button"
        className={styles.exit}
        onClick={() => dialog.dismiss()}
      />
      <DialogContent className={styles.centred}>
        <img src={Graphics.family_invite_link} alt="" />
        <DialogTitle>Copy and Share This Invite Link</DialogTitle>
        <p>
          Family members set up accounts by choosing their student's name using the link below. Once set up,
          you will be prompted to approve family access to each student journal.
        </p>
        <p className={styles.link} data-testid=":share-invite-link-url">
          {link}
        </p>
        <Button
          variant="contained"
          testId=":copy-link-to-clipboard-share-invite-link-modal"
          aria-label="copy-link-to-clipboard"
          onClick={() => void copy()}
        >
          Copy Link
        </Button>
      </DialogContent>
    </>
  );
}

interface PaperInvitesProps {
  /**
   * Gets the language picked at the moment of the click, and may be called several times while the
   * dialog is open.
   */
  print: (language: PaperInviteLanguage) => void;
}

export function openPaperInvites(props: PaperInvitesProps): void {
  openDialog((dialog) => <PaperInvites dialog={dialog} {...props} />, {
    name: "paperInvites",
    maxWidth: "xs",
  });
}

/**
 * Object.entries types its keys as plain strings, hence the cast. The picker lists the languages
 * in the order of PAPER_INVITE_LANGUAGES, so a language added there appears here without further
 * work.
 */
const LANGUAGES = Object.entries(PAPER_INVITE_LANGUAGES).map(([value, label]) => ({
  value: value as PaperInviteLanguage,
  label,
}));

/** It stays open after printing: families speak more than one language. */
function PaperInvites({ dialog, print }: PaperInvitesProps & { dialog: OpenDialog }) {
  // A language is chosen from the start, so print never has to deal with an empty choice.
  const [language, setLanguage] = useState<PaperInviteLanguage>("english");
  return (
    <>
      <DialogContent className={styles.centred}>
        <DialogTitle>Select a Language for Your Paper Invites</DialogTitle>
        <Select
          fullWidth
          aria-label="Language"
          testId=":print-invites-language-picker"
          value={language}
          onChange={setLanguage}
          options={LANGUAGES}
        />
      </DialogContent>
      <DialogActions>
        <Button
          variant="outlined"
          testId=":cancel-share-paper-invites-modal"
          aria-label="cancel-and-go-back"
          onClick={() => dialog.dismiss()}
        >
          Cancel
        </Button>
        <Button
          variant="contained"
          testId=":print-share-paper-invites-modal"
          aria-label="print-invites"
          onClick={() => print(language)}
        >
          Print Invites
        </Button>
      </DialogActions>
    </>
  );
}
