/*
 * Shows a description of the device and copies it at the press of a button, one entry per line.
 */
import { ModalHeader } from "../../console/elements/modal_header";
import { settingsStore } from "../../core/api/settings";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { copyAndSay } from "../../design/dialogs/copy_text";
import { useText } from "../../strings";
import { describeBrowser, describePhoneApp } from "./describe_device";
import styles from "./step.module.css";

/** What support asks for first. */
export default function DevicePrintout() {
  const t = useText("deviceInformation");
  const { nativeAppConfig } = settingsStore;
  // Inside the phone app its configuration describes the device; elsewhere the browser's user
  // agent has to do.
  const { shown, copied } = nativeAppConfig
    ? describePhoneApp(nativeAppConfig)
    : describeBrowser(navigator.userAgent);
  // Each line shown serves as its own React key, so no two of them may be equal.
  return (
    <>
      <ModalHeader title={t("deviceInformation:deviceInfo")} />
      <DialogContent className={styles.device}>
        {shown.map((line) => (
          <p key={line}>{line}</p>
        ))}
        <Button variant="contained" onClick={() => void copyAndSay(copied.join("\n"))}>
          {t("deviceInformation:copyToClipboard")}
        </Button>
      </DialogContent>
    </>
  );
}
