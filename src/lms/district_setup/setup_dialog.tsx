/*
 * Draws the setup of a district as one dialog whose content follows the step of a DistrictSetup.
 * The dialog makes that object once and passes it to the component that STEPS names. Those
 * components keep no form state: they read the object and call its methods, which change the step
 * and thereby swap the content. The way leads from Intro over Connect and Connecting to Connected,
 * or back to Connect when the registration fails. A district that is connected already starts at
 * Connected.
 */
import { observer } from "mobx-react-lite";
import { useState, type ComponentType, type ReactNode } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { BackButton } from "../../console/elements/square_buttons";
import { buildSettings } from "../../core/build_settings";
import { withScreenTracking } from "../../core/tracking/tracking_context";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { CircularProgress } from "../../design/core/circular_progress";
import { CloseButton } from "../../design/core/close_button";
import { DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Board } from "../../design/icons/board";
import { Check } from "../../design/icons/check";
import { Copy } from "../../design/icons/copy";
import { GreenCheckCircleFilled } from "../../design/icons/green_check_circle_filled";
import { Help } from "../../design/icons/help";
import { Left } from "../../design/icons/left";
import { Right } from "../../design/icons/right";
import { ImageAssets } from "../../design/pictures/image_assets";
import { useText } from "../../strings";
import { lmsHelpLink } from "../../console/learning_platform/help_link";
import { DistrictSetup, type SetupStep } from "./district_setup";
import styles from "./district_setup.module.css";

interface SetupDialogProps {
  districtId: string;
  isConnected: boolean;
  dialog: OpenDialog;
}

/**
 * Each step gets both, whether it uses them or not, so that the dialog can draw any of them in the
 * same way.
 */
interface StepProps {
  setup: DistrictSetup;
  close: () => void;
}

export default observer(function SetupDialog({ districtId, isConnected, dialog }: SetupDialogProps) {
  // The function runs only on the first render. A new object on each render would lose what was
  // typed and, for a connected district, fetch its id again. Later changes of the two props
  // therefore have no effect on an open dialog.
  const [setup] = useState(() => new DistrictSetup(districtId, isConnected));
  // The capital letter makes JSX take it for a component and not for an HTML tag. Each step is
  // another component type, so React unmounts the former one; whatever has to outlast a step
  // belongs in setup.
  const Step = STEPS[setup.step];
  return (
    <div className={styles.dialog}>
      <Step setup={setup} close={() => dialog.dismiss()} />
    </div>
  );
});

/**
 * Shared by the main buttons in the footers. Without "as const" the values would widen to string
 * and no longer fit props that take only certain words.
 */
const FOREMOST = { variant: "contained", size: "large" } as const;

/**
 * The button doesn't change the page itself: begin does so after its request has succeeded. Until
 * then the button is disabled, and after a failure it can be pressed again.
 */
const Intro = observer(function Intro({ setup, close }: StepProps) {
  const t = useText("ltiIntegration");
  return (
    <>
      <ModalHeader title={t("ltiIntegration:districtSetup.introPage.header")}>
        <CloseButton aria-label={t("ltiIntegration:districtSetup.closeBtn")} onClick={close} />
      </ModalHeader>
      <DialogContent className={styles.centre}>
        <div className={styles.joined} aria-hidden>
          <img src={ImageAssets.Canvas.logo} alt="" height={72} />
          <span>
            <Right size={28} />
            <Left size={28} />
          </span>
          <Board size={72} />
        </div>
        <p>{t("ltiIntegration:districtSetup.introPage.message")}</p>
        <HelpLink>{t("ltiIntegration:districtSetup.introPage.helpText")}</HelpLink>
      </DialogContent>
      <footer className={styles.foot}>
        <Button
          {...FOREMOST}
          testId=":district-setup-get-started-btn"
          instrument="districtSetupStartClicked"
          disabled={setup.beginning.isBusy}
          onClick={() => void setup.begin()}
        >
          {t("ltiIntegration:districtSetup.introPage.getStartedCta")}
        </Button>
      </footer>
    </>
  );
});

/**
 * Takes no close: the header leads back to the first step instead. On that way the address and the
 * client id are kept, but the tick is removed, as goTo does it.
 */
const Connect = observer(function Connect({ setup }: StepProps) {
  const t = useText("ltiIntegration");
  // Read during the render, so that the observer redraws when write, copyUrl or connect changes
  // one of them. The fields are controlled: each key press goes through write and returns as the
  // new value.
  const { configUrl, isCopied, address, clientId, isConfirmed, hasBadAddress } = setup;
  return (
    <>
      <ModalHeader
        title={t("ltiIntegration:districtSetup.connectionPage.header")}
        endButton={<HelpLink>{t("ltiIntegration:activityLibrary.helpLinkLabel")}</HelpLink>}
      >
        <BackButton testId=":district-setup-return-to-intro-btn" onClick={() => setup.goTo("intro")} />
      </ModalHeader>
      <DialogContent className={styles.steps}>
        <Numbered number="One">
          <div className={styles.copy}>
            <output>{configUrl}</output>
            <Button
              {...(isCopied ? { variant: "contained", color: "success" } : { variant: "outlined" })}
              startIcon={isCopied ? <Check size={20} /> : <Copy size={20} />}
              testId=":district-setup-copy-btn"
              instrument="districtSetupCopyClicked"
              onClick={() => void setup.copyUrl()}
            >
              {t(
                isCopied
                  ? "ltiIntegration:districtSetup.connectionPage.copiedJsonUrlButton"
                  : "ltiIntegration:districtSetup.connectionPage.copyJsonUrlButton",
              )}
            </Button>
          </div>
          <Hint>{t("ltiIntegration:districtSetup.connectionPage.connectToCanvasHelpText")}</Hint>
        </Numbered>
        <Numbered number="Two">
          <TextField
            id="districtSetupUrl"
            type="url"
            fullWidth
            label={t("ltiIntegration:districtSetup.connectionPage.canvasUrlFormHeader")}
            placeholder={t("ltiIntegration:districtSetup.connectionPage.urlDefaultText")}
            error={hasBadAddress}
            value={address}
            onChange={({ target }) => setup.write({ address: target.value })}
          />
          <TextField
            id="districtSetupClientId"
            fullWidth
            label={t("ltiIntegration:districtSetup.connectionPage.clientIdFormHeader")}
            placeholder={t("ltiIntegration:districtSetup.connectionPage.clientIdDefaultText")}
            value={clientId}
            onChange={({ target }) => setup.write({ clientId: target.value })}
          />
          <Hint>{t("ltiIntegration:districtSetup.connectionPage.canvasClientIDHelpText")}</Hint>
        </Numbered>
        <Numbered number="Three">
          <Checkbox
            label={t("ltiIntegration:districtSetup.connectionPage.checkboxLabel")}
            checked={isConfirmed}
            onChange={(_, checked) => setup.write({ isConfirmed: checked })}
          />
        </Numbered>
      </DialogContent>
      <footer className={styles.foot}>
        <Button
          {...FOREMOST}
          disabled={!setup.canConnect}
          testId=":district-setup-connect-btn"
          instrument="districtSetupConnectClicked"
          onClick={() => void setup.connect()}
        >
          {t("ltiIntegration:districtSetup.connectionPage.connectKivoraAndCanvasCta")}
        </Button>
      </footer>
    </>
  );
});

/**
 * The word becomes part of the keys: "Two" looks up "stepTwo" and "stepTwoHeader". A fourth
 * section needs another word in the type and both texts under its name.
 */
function Numbered({ number, children }: { number: "One" | "Two" | "Three"; children: ReactNode }) {
  const t = useText("ltiIntegration");
  return (
    <section>
      <h3>{t(`ltiIntegration:districtSetup.connectionPage.step${number}`)}</h3>
      <p>{t(`ltiIntegration:districtSetup.connectionPage.step${number}Header`)}</p>
      {children}
    </section>
  );
}

/**
 * Ends each hint with the same link for administrators. It opens a new tab, which leaves the
 * dialog and its typed text alone.
 */
function Hint({ children }: { children: string }) {
  const t = useText("ltiIntegration");
  return (
    <small>
      {children}{" "}
      <Link href={lmsHelpLink("admin")} target="_blank" className={styles.more}>
        {t("ltiIntegration:districtSetup.learnMoreLink")}
      </Link>
    </small>
  );
}

function HelpLink({ children }: { children: string }) {
  return (
    <Link href={lmsHelpLink("admin")} target="_blank" className={styles.help}>
      <Help size={20} />
      {children}
    </Link>
  );
}

/**
 * Needs no observer, as it reads nothing from setup; the dialog replaces it when connect moves the
 * step on. It offers no button, so the user waits for the outcome. The spinner is hidden from
 * screen readers because the output, a live region by default, already says what is going on.
 */
function Connecting() {
  const t = useText("ltiIntegration");
  return (
    <DialogContent className={styles.centre}>
      <CircularProgress size={80} aria-hidden />
      <output>{t("ltiIntegration:districtSetup.connectionInProgressPage.message")}</output>
    </DialogContent>
  );
}

/**
 * After a fresh registration the id is there at once. For a district that was connected before,
 * the output is empty until the request has been answered, and then the observer fills it in.
 */
const Connected = observer(function Connected({ setup, close }: StepProps) {
  const t = useText("ltiIntegration");
  return (
    <>
      <ModalHeader
        title={t("ltiIntegration:districtSetup.introPage.header")}
        endButton={<HelpLink>{t("ltiIntegration:activityLibrary.helpLinkLabel")}</HelpLink>}
      >
        <CloseButton aria-label={t("ltiIntegration:districtSetup.closeBtn")} onClick={close} />
      </ModalHeader>
      <DialogContent className={styles.centre}>
        <GreenCheckCircleFilled size={96} />
        <p>{t("ltiIntegration:districtSetup.successPage.messageSubheader")}</p>
        <p>{t("ltiIntegration:districtSetup.successPage.guideForTeachersMessage")}</p>
        <div className={styles.id}>
          <strong>{t("ltiIntegration:districtSetup.successPage.clientId")}</strong>
          <output>{setup.registeredId}</output>
          <span>
            {t("ltiIntegration:districtSetup.successPage.helpText")}
            <Link href={buildSettings.supportRequestUrl} target="_blank" className={styles.more}>
              {t("ltiIntegration:districtSetup.successPage.helpLinkSubmitRequest")}
            </Link>
          </span>
        </div>
      </DialogContent>
      <footer className={styles.foot}>
        <Button
          {...FOREMOST}
          testId=":district-setup-teacher-guide-btn"
          instrument="districtSetupCloseClicked"
          href={lmsHelpLink("teacher")}
          target="_blank"
        >
          {t("ltiIntegration:districtSetup.successPage.teacherGuideCta")}
        </Button>
      </footer>
    </>
  );
});

/**
 * The Record type demands a component for every SetupStep, so a new step doesn't compile without
 * one. The wrapping happens once, as the module loads: done during a render, it would make a new
 * component type each time, and React would remount the step and drop the focus from its fields.
 * The names for intro and connect also stand in PROBLEMS in district_setup.ts, and have to change
 * together with it if the counts are to match.
 */
const STEPS: Record<SetupStep, ComponentType<StepProps>> = {
  intro: withScreenTracking("lmsLtiDistrictSetupPage")(Intro),
  connect: withScreenTracking("lmsConnectKivoraLtiPage")(Connect),
  connecting: withScreenTracking("lmsConnectingLtiToDistrictProgressStep")(Connecting),
  connected: withScreenTracking("lmsConnectionSuccessfulPage")(Connected),
};
