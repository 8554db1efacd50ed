/*
 * Asks for the required consents in a dialog and returns them as one string. Each requirement gets
 * a checkbox, the ticks are kept in local state, and Continue is enabled once there are as many
 * ticks as requirements. Closing hands the joined names to whoever awaits the dialog's result,
 * such as `ConsentStep.pass`, which keeps them as `accepted`. The back arrow dismisses the dialog
 * without consent.
 */
import { useState, type ReactNode } from "react";
import type { DataProtectionRequirements } from "../../console/account/data_protection";
import { GDPR_CONSTANTS } from "../../console/constants/links";
import { ModalHeader } from "../../console/elements/modal_header";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { DialogContent } from "../../design/core/dialog";
import { IconButton } from "../../design/core/icon_button";
import { Link } from "../../design/core/link";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { BackArrow } from "../../design/icons/back_arrow";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import styles from "./data_protection_confirm.module.css";

const {
  PARENTAL_CONSENT_TEXT_PART1,
  PARENTAL_CONSENT_TEXT_PART2,
  PARENTAL_CONSENT_URL,
  PRIVACY_POLICY_URL,
  TERMS_OF_SERVICE_URL,
} = GDPR_CONSTANTS;

/**
 * Each sentence is also its React key, so no two may be the same.
 */
const PROMISES = [
  "We never sell your data or student data.",
  "We never advertise in Kivora.",
  "We don't own the content you add to Kivora.",
  "Student work is private to the class by default.",
];

interface Props {
  requirements: DataProtectionRequirements;
  /**
   * The result is the text given to `close`. `ConsentStep.pass` takes an empty or missing result
   * as a refusal, and the new account waits.
   */
  dialog: OpenDialog<string>;
}

/** Asks for what the law of the person's country wants. Closes with the names of the consents. */
export default function DataProtectionConfirm({ requirements, dialog }: Props) {
  // Starts empty each time the dialog opens, so no consent is ticked in advance.
  const [accepted, setAccepted] = useState<readonly string[]>([]);
  // Counts keys, whatever their values, while a box appears only for a truthy value under one of
  // the two names used below. A consent that isn't needed must therefore be left out, not set to
  // false, or Continue could never be enabled.
  const required = Object.keys(requirements);
  // Ticking appends the name and unticking filters it out, so a name is held at most once. That is
  // why comparing lengths is enough for the button: with two requirements, one tick gives 1 < 2
  // and keeps it disabled, and the second enables it.
  const consent = (name: keyof DataProtectionRequirements, words: ReactNode) =>
    requirements[name] && (
      <Checkbox
        className={styles.consent}
        label={<span>{words}</span>}
        checked={accepted.includes(name)}
        onChange={(_, isChecked) =>
          setAccepted(isChecked ? [...accepted, name] : accepted.filter((other) => other !== name))
        }
      />
    );
  // Continue joins `required`, not `accepted`, so the names come in the order of the requirements
  // however they were ticked, for example "tos_and_privacy_policy,parental_consent".
  return (
    <>
      <ModalHeader title="Our Privacy Promises">
        <IconButton id="prevButton" aria-label="Back" onClick={() => dialog.dismiss()}>
          <BackArrow />
        </IconButton>
      </ModalHeader>
      <DialogContent className={styles.promises}>
        <img src={IMAGE_PATHS.GRAPHICS.private_folder} alt="" />
        <p className={styles.mission}>Protecting your privacy is fundamental to our mission and business.</p>
        <ul>
          {PROMISES.map((promise) => (
            <li key={promise}>{promise}</li>
          ))}
        </ul>
      </DialogContent>
      <div className={styles.consents}>
        {consent(
          "tos_and_privacy_policy",
          <>
            I agree to the <OutsideLink href={TERMS_OF_SERVICE_URL}>Terms of Service</OutsideLink> and{" "}
            <OutsideLink href={PRIVACY_POLICY_URL}>Privacy Policy</OutsideLink>
          </>,
        )}
        {consent(
          "parental_consent",
          <>
            {PARENTAL_CONSENT_TEXT_PART1}{" "}
            <OutsideLink href={PARENTAL_CONSENT_URL}>{PARENTAL_CONSENT_TEXT_PART2}</OutsideLink>
          </>,
        )}
        <Button
          variant="contained"
          size="large"
          fullWidth
          disabled={accepted.length < required.length}
          onClick={() => dialog.close(required.join(","))}
        >
          Continue
        </Button>
      </div>
    </>
  );
}

/**
 * Opens a new tab, so that reading the terms doesn't close the dialog and lose the ticks.
 */
function OutsideLink({ href, children }: { href: string; children: string }) {
  return (
    <Link href={href} target="_blank">
      {children}
    </Link>
  );
}
