/*
 * Shows a ready-made letter with a class's join code and copies it as plain text. The copied text
 * is read back from the rendered letter, not kept as a second version, so a change to the markup
 * changes both. That reading relies on the shape of the letter: its direct children are paragraphs
 * and one list.
 */
import { useRef } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent } from "../../design/core/dialog";
import { copyAndSay } from "../../design/dialogs/copy_text";
import { t } from "../../strings";
import styles from "./invitation_mail.module.css";

interface InvitationMailProps {
  code: string;
  expDate: Date;
}

/** A letter to the students of a class. Teachers send it with their own mail. */
export default function InvitationMail({ code, expDate }: InvitationMailProps) {
  // Marks off what gets copied. The hint above the letter lies outside it and stays out of the
  // text.
  const letter = useRef<HTMLDivElement>(null);
  return (
    <>
      <ModalHeader title="Invite Email for Students" />
      <DialogContent className={styles.content}>
        <p>
          Copy this message, then paste it into an email to send to students to connect them to your class.
        </p>
        <div ref={letter} className={styles.letter}>
          <p>
            <strong>Subject:</strong> Join Our Kivora Class
          </p>
          <p>
            Hi Students, This year we’re going to use Kivora to share our learning. Please follow these
            instructions to join our class today.
          </p>
          <ol>
            <li>
              Go to{" "}
              <a href={location.origin} target="_blank" rel="noopener noreferrer">
                {location.host}
              </a>{" "}
              on your computer or download the Kivora app on your iOS or Android device
            </li>
            <li>Choose "I’m a Student"</li>
            <li>
              <strong>Enter {code} in the TEXT CODE box.</strong>{" "}
              <span className={styles.end}>{t("loginCode:codeExpiration", { date: expDate })}</span>
            </li>
            <li>
              Create a new account using your school email address or sign in with your school email address
              if you’ve used Kivora before
            </li>
          </ol>
          <p>I’m excited to share our learning in Kivora this year!</p>
        </div>
      </DialogContent>
      <DialogActions>
        <Button variant="contained" onClick={() => void copyAndSay(plainText(letter.current!))}>
          Copy Email
        </Button>
      </DialogActions>
    </>
  );
}

/** What one reads, with the numbers of the steps. */
function plainText(letter: Element): string {
  const parts = [...letter.children].map((part) => {
    const steps = [...part.querySelectorAll("li")];
    // A part without list items is a plain paragraph and becomes one line.
    if (!steps.length) return wordsOf(part);
    // The numbers a browser draws for a list are not in textContent, so they are written in here,
    // starting from 1.
    return steps.map((step, index) => `${index + 1}. ${wordsOf(step)}\n`).join("");
  });
  // Parts are set apart by an empty line. The list already ends in a line break, so joining leaves
  // three in a row after it, which are cut to two. A string pattern replaces the first match only,
  // which is enough for one list.
  return parts.join("\n\n").replace("\n\n\n", "\n\n");
}

/**
 * Collapses line breaks and runs of blanks into single blanks. Of a link only its visible words
 * remain, here the host.
 */
const wordsOf = (element: Element) => element.textContent.replace(/\s+/g, " ").trim();
