import { observer } from "mobx-react-lite";
import { Suspense, useEffect, useLayoutEffect, useRef, useState } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { BackButton } from "../../console/elements/square_buttons";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogActions } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { dropSecondPress } from "../../design/gestures/second_press";
import { useText } from "../../strings";
import { AccountSettingsController, type AccountSettingsInputs } from "./account_settings_controller";
import styles from "./account_settings_modal.module.css";
import { MainMenu } from "./main_menu";
import { stepOf } from "./steps";

interface AccountSettingsModalProps {
  dialog: OpenDialog<boolean>;
  inputs: AccountSettingsInputs;
}

export default observer(function AccountSettingsModal({ dialog, inputs }: AccountSettingsModalProps) {
  const t = useText("accountSettings");
  const [settings] = useState(
    () => new AccountSettingsController(inputs, (hasChanges) => dialog.close(hasChanges)),
  );
  useEffect(() => void settings.load(), [settings]);

  const { currentModalState, isBusy, isLoading } = settings;
  // The cross of the menu comes where a step has its arrow back.
  useLayoutEffect(() => dropSecondPress, [currentModalState]);
  const isMainMenu = currentModalState === "mainMenu";
  const body = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (isMainMenu) settings.focusOpener();
    else body.current?.scrollTo({ top: 0 });
  }, [isMainMenu, settings]);

  const isWaiting = isLoading || isBusy;
  const leave = () => {
    if (isMainMenu) void settings.saveAndClose();
    else if (currentModalState === "teacherRemoved") settings.close();
    else settings.goBack();
  };
  // The keys save and go back as its buttons do, and nothing while it is busy.
  useEffect(() => {
    dialog.onEscape = isWaiting ? () => {} : leave;
  });
  useEffect(() => {
    void dialog.result.then(() => dialog.isTakenAway && settings.saveWhatIsLeft());
  }, [dialog, settings]);
  // So does a closed tab.
  useEffect(() => {
    const save = () => settings.saveWhatIsLeft();
    window.addEventListener("pagehide", save);
    return () => window.removeEventListener("pagehide", save);
  }, [settings]);
  return (
    <>
      <ModalHeader title={settings.modalTitle}>
        {isMainMenu || currentModalState === "teacherRemoved" ? (
          <ExitButton onClick={leave} />
        ) : (
          <BackButton onClick={leave} />
        )}
      </ModalHeader>
      <div ref={body} className={styles.body}>
        {isWaiting && <CircularProgress size={56} aria-label="Loading" className={styles.waiting} />}
        {/* It stays, with all that stands in it, while one of its steps is on show. */}
        <div hidden={!isMainMenu || isWaiting}>
          <MainMenu settings={settings} />
        </div>
        {!isMainMenu && !isLoading && (
          <div hidden={isBusy}>
            <Suspense fallback={<CircularProgress className={styles.waiting} />}>
              <CurrentStep settings={settings} />
            </Suspense>
          </div>
        )}
      </div>
      {currentModalState === "currentClasses" && (
        <DialogActions>
          <Button
            variant="contained"
            color="primary"
            onClick={(event) => settings.changeModalState(event, "addClasses")}
          >
            {t("accountSettings:assignToClasses")}
          </Button>
        </DialogActions>
      )}
    </>
  );
});

const CurrentStep = observer(function CurrentStep({ settings }: { settings: AccountSettingsController }) {
  const Step = stepOf(settings.currentModalState);
  return Step && <Step settings={settings} />;
});
