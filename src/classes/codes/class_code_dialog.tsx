/*
 * Shows one class's sign-in code in a dialog, either as a QR image or as text, with a switch
 * between the two. The image comes from the class record in `classDataManager`, while the text
 * code is asked for separately and has its own loading state. Outside the mobile app's web view
 * there is also a button for the printed poster.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { classDataManager } from "../../console/data/class_data_manager";
import { TextButtonSwitch } from "../../console/elements/button_switches";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { Loaded } from "../../core/store/loaded";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import styles from "./class_code_dialog.module.css";
import { openClassCodePoster } from "../printed_sheets";
import { askForTextCode } from "./class_codes";
import { LoginCode } from "./login_code";

interface ClassCodeDialogProps {
  classId: string;
}

/** The code of a class and nothing else, to hold up to the children or to show on the board. */
export default observer(function ClassCodeDialog({ classId }: ClassCodeDialogProps) {
  const [isText, setIsText] = useState(false);
  const classInfo = useLoaded(() => classDataManager.load(classId, { fresh: true }));
  // The initialiser runs once for each mounted dialog, so switching between the two codes keeps
  // the same `Loaded`. Built directly in the body, it would be a new one on each render.
  const [textCode] = useState(() => new Loaded(() => askForTextCode(classId), { whenNeeded: true }));
  // Read from the manager and not from `classInfo`, so a QR address that is already held shows
  // without waiting for the fresh load. `classInfo` matters only when there is no address: `Show`
  // then covers the load before the archived message appears.
  const { name, qr_code_url } = classDataManager.get(classId);
  return (
    <>
      <ModalHeader title={name ?? ""} />
      <DialogContent className={styles.content}>
        <TextButtonSwitch
          textLabelLeft="QR Code"
          textLabelRight="Text Code"
          leftLabelActiveCondition={!isText}
          onLeftClick={() => setIsText(false)}
          onRightClick={() => setIsText(true)}
        />
        <div className={styles.code}>
          {isText && <LoginCode loaded={textCode} isRenewable />}
          {!isText && qr_code_url && <img src={qr_code_url} alt="Class QR Code" />}
          {!isText && !qr_code_url && (
            <Show loaded={classInfo}>{() => <p>This class has been archived.</p>}</Show>
          )}
        </div>
        {!isMobileWebviewApp() && (
          <Button variant="outlined" color="primary" onClick={() => openClassCodePoster(classId)}>
            Print Student Sign In Poster
          </Button>
        )}
      </DialogContent>
    </>
  );
});
