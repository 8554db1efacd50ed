import { DialogActions, DialogContent, DialogTitle } from "../core/dialog";
import { IconButton } from "../core/icon_button";
import { Close } from "../icons/close";
import { ToneButton, type Tone } from "./alert_box";
import styles from "./choose_with_picture.module.css";
import { openDialog } from "./open_dialog";

interface Choice {
  text: string;
  tone: Tone;
  /** The address of a picture. */
  icon?: string;
  testId: string;
  /** Records this event when it is pressed. */
  instrument?: string;
}

/**
 * Like `choose` of `ask.tsx`, with a drawing: for what happens to somebody's work. Nothing is the answer of whoever
 * leaves it by its cross, Escape or a press beside it.
 */
export async function chooseWithPicture<Name extends string>(
  { title, picture, message }: { title: string; picture: string; message: string },
  /** By name, from left to right. */
  choices: { [N in Name]?: Choice },
): Promise<Name | undefined> {
  const dialog = openDialog<Name>(
    () => (
      <>
        <header className={styles.header}>
          <IconButton testId=":exit-button" aria-label="Exit" onClick={() => dialog.dismiss()}>
            <Close />
          </IconButton>
          <DialogTitle className={styles.title}>{title}</DialogTitle>
        </header>
        <DialogContent className={styles.content}>
          <img src={picture} alt="" className={styles.picture} />
          <p>{message}</p>
        </DialogContent>
        <DialogActions className={styles.buttons}>
          {(Object.entries(choices) as [Name, Choice][]).map(([name, { icon, ...choice }]) => (
            <ToneButton
              key={name}
              {...choice}
              size="large"
              startIcon={icon && <img src={icon} alt="" />}
              onClick={() => dialog.close(name)}
            />
          ))}
        </DialogActions>
      </>
    ),
    { name: "alert", maxWidth: false, closesOnBackdrop: true, paperClassName: styles.paper },
  );
  await dialog.closed;
  return dialog.result;
}
