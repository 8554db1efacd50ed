/*
 * Tells with a drawing, a title and a short text that messages can't be opened on a shared device.
 * MessagingButton opens it for a class sign-in, in place of going to the messages.
 */
import { ExitButton } from "../../console/elements/exit_button";
import { DialogContent, DialogTitle } from "../../design/core/dialog";
import { drawing } from "../../design/pictures/picture_address";
import { useText } from "../../strings";
import styles from "./messages_unavailable.module.css";

/**
 * Takes no dialog handle, as it has no answer to give.
 */
export default function MessagesUnavailable() {
  const t = useText("messaging");
  return (
    <DialogContent className={styles.content}>
      <ExitButton className={styles.exit} />
      <img src={drawing("students_in_class")} alt="" className={styles.drawing} />
      <DialogTitle>{t("messaging:sharedDeviceModal.title")}</DialogTitle>
      <p>{t("messaging:sharedDeviceModal.message")}</p>
    </DialogContent>
  );
}
