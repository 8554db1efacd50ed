import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { TextButtonSwitch } from "../../console/elements/button_switches";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import styles from "./class_code_dialog.module.css";
import { openClassCodePoster } from "../printed_sheets";
import { LoginCode } from "./login_code";
import { textCodeOf } from "./shown_code";

interface ClassCodeDialogProps {
  dialog: OpenDialog;
  classId: string;
}

/** The code of a class and nothing else, to hold up to the children or to show on the board. */
export default observer(function ClassCodeDialog({ dialog, classId }: ClassCodeDialogProps) {
  const [isText, setIsText] = useState(false);
  const [shown] = useState(() => textCodeOf(classId));
  useEffect(() => {
    void orTell(classDataManager.load(classId, { fresh: true }));
  }, [classId]);
  const { name, qr_code_url } = classDataManager.get(classId);
  const { code, isLoading } = shown;
  const showText = () => {
    setIsText(true);
    void shown.load();
  };
  return (
    <>
      <ModalHeader title={name ?? ""}>
        <ExitButton onClick={() => dialog.dismiss()} />
      </ModalHeader>
      <DialogContent className={styles.content}>
        <TextButtonSwitch
          textLabelLeft="QR Code"
          textLabelRight="Text Code"
          leftLabelActiveCondition={!isText}
          onLeftClick={() => setIsText(false)}
          onRightClick={showText}
        />
        <div className={styles.code}>
          {!isText && qr_code_url && <img src={qr_code_url} alt="Class QR Code" />}
          {isText && !isLoading && (
            <LoginCode code={code?.text} expirationDate={code?.end} refreshCodeFn={() => void shown.load()} />
          )}
          {(isText ? isLoading : !qr_code_url) && <CircularProgress aria-label="Loading" />}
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
