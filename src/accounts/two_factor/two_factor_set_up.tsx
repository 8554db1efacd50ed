/*
 * Draws the part of the account settings that deals with the second factor: an overview with a
 * switch for each method, a page for the first code, and one for success. `settings.page` decides
 * between them, and a spinner replaces them all while `controller.loading` is busy. A switch calls
 * a toggle of the controller, which prepares a secret or a mail before it opens the page for the
 * code. The controller is found by the settings object instead of living in a component, so the
 * method, the secret and the mailed code outlast a change of page.
 */
import { observer } from "mobx-react-lite";
import QRCode from "qrcode";
import { useEffect, useId, useState, type ReactNode } from "react";
import { InputOtp } from "../../console/elements/input_otp";
import { SubmitButton } from "../../console/elements/submit_button";
import { CircularProgress } from "../../design/core/circular_progress";
import { Form } from "../../design/core/form";
import { Switch } from "../../design/core/switch";
import { createIcon } from "../../design/icons/create_icon";
import { GreenCheckCircleFilled } from "../../design/icons/green_check_circle_filled";
import { Mail } from "../../design/icons/mail";
import { useText } from "../../strings";
import type { AccountSettingsController } from "../settings/account_settings_controller";
import step from "../settings/step.module.css";
import { ResendLink } from "./resend_link";
import styles from "./two_factor_set_up.module.css";
import { TwoFactorAuthenticationController } from "./two_factor_set_up_controller";

const CODE_ID = "firstTimeTwoFactorAuthenticationCode";

const Shield = createIcon(<path d="M12 3l7.5 3v5.5c0 4.5-3 7.7-7.5 9.5-4.5-1.8-7.5-5-7.5-9.5V6z" />);

interface Props {
  controller: TwoFactorAuthenticationController;
  settings: AccountSettingsController;
}

/** The three pages of the set-up share one. */
const controllers = new WeakMap<AccountSettingsController, TwoFactorAuthenticationController>();

/**
 * Makes the controller at the first call for these settings and finds it again at each later one,
 * so it can be called while drawing. The weak map lets both go together: the controller refers to
 * the settings, its key, but an entry of a `WeakMap` doesn't keep its own key alive.
 */
function controllerOf(settings: AccountSettingsController): TwoFactorAuthenticationController {
  const known = controllers.get(settings) ?? new TwoFactorAuthenticationController(settings);
  controllers.set(settings, known);
  return known;
}

/** The step of the account settings in which a sign-in gets, or loses, its second factor. */
export default observer(function TwoFactorSetUp({ settings }: { settings: AccountSettingsController }) {
  const controller = controllerOf(settings);
  // While a toggle is at work, the switches are off the page, so no second one can be clicked
  // meanwhile.
  if (controller.loading.isBusy)
    return <CircularProgress size={56} aria-label="Loading" className={step.waiting} />;
  // Just two pages have a case; the overview stands for the rest.
  switch (settings.page) {
    case "twoFactorAuthentication:setup":
      return <FirstCode controller={controller} />;
    case "twoFactorAuthentication:success":
      return <Success controller={controller} />;
    default:
      return <Overview controller={controller} settings={settings} />;
  }
});

/**
 * A hidden method is left out, while a `readonly` one shows its state with a disabled switch.
 * `isEnabled` reads the settings data, which change only after the server has agreed, so a switch
 * doesn't turn at the click itself.
 */
const Overview = observer(function Overview({ controller, settings }: Props) {
  const t = useText("multiFactorAuth");
  const { accountSettingsData, userInfo } = settings;
  // Adds only the explanation below the switch. Whether the switch can be moved is decided by the
  // permission, not by this value.
  const { is_email_two_factor_authentication_required_by_org } = accountSettingsData.twoFactorAuthentication;
  return (
    <div className={step.step}>
      <p>{t("multiFactorAuth:mfaDescription")}</p>
      {!settings.isHidden("app_two_factor_authentication") && (
        <Factor
          icon={<Shield />}
          name={t("multiFactorAuth:mfaAppType")}
          isOn={controller.isEnabled("app")}
          isFixed={settings.permission("app_two_factor_authentication") === "readonly"}
          onToggle={controller.toggleAppMFA}
        />
      )}
      {!settings.isHidden("email_two_factor_authentication") && (
        <Factor
          icon={<Mail />}
          name={t("multiFactorAuth:mfaEmailType", { email: userInfo.email })}
          isOn={controller.isEnabled("email")}
          isFixed={settings.permission("email_two_factor_authentication") === "readonly"}
          onToggle={controller.toggleEmailMFA}
        >
          {is_email_two_factor_authentication_required_by_org && (
            <p className={styles.required}>
              <strong>{t("multiFactorAuth:mfaRequiredTitle")}</strong>
              <br />
              {t("multiFactorAuth:mfaRequiredDescription")}
            </p>
          )}
        </Factor>
      )}
    </div>
  );
});

interface FactorProps {
  icon: ReactNode;
  name: string;
  isOn: boolean;
  isFixed: boolean;
  onToggle: () => Promise<void>;
  children?: ReactNode;
}

/**
 * The switch is controlled: it shows `isOn`, and `onChange` merely asks the controller. `useId`
 * gives each factor an id of its own, as two of them can stand on one page and each label must
 * find its switch.
 */
function Factor({ icon, name, isOn, isFixed, onToggle, children }: FactorProps) {
  const t = useText("multiFactorAuth");
  const id = useId();
  return (
    <div className={styles.factor}>
      {icon}
      <label htmlFor={id}>
        <strong>{t("multiFactorAuth:enableMFA")}</strong>
        {name}
      </label>
      <Switch id={id} checked={isOn} disabled={isFixed} onChange={() => void onToggle()} />
      {children}
    </div>
  );
}

/**
 * Serves both methods: for the app there is a picture to scan, for the mail a link to send
 * another. A complete code submits itself, and the button calls the same function, which returns
 * at once while a check is running or the code is empty.
 */
const FirstCode = observer(function FirstCode({ controller }: Pick<Props, "controller">) {
  const t = useText("multiFactorAuth");
  const { mailedCode, mfaMethod, redactedEmail } = controller;
  // An effect with nothing but an ending: the controller has started the timers before this page
  // appears, and leaving the page stops them.
  useEffect(() => () => mailedCode.stop(), [mailedCode]);
  return (
    <Form className={step.step} onSubmit={controller.verifyTwoFactorAuthentication}>
      <p>
        <strong>{t("multiFactorAuth:setupTitle")}</strong>
        <br />
        {t(`multiFactorAuth:setupMessage.${mfaMethod}`, { email: redactedEmail })}
      </p>
      {mfaMethod === "app" && <QrCode text={controller.qrCodeURI} />}
      <InputOtp
        id={CODE_ID}
        name={CODE_ID}
        inputClassName={styles.code}
        // Disabled, it would lose the focus, and nobody could correct a wrong code at once.
        readOnly={controller.submitting.isBusy}
        onChange={controller.handleOTPChange}
        onComplete={() => void controller.verifyTwoFactorAuthentication()}
      />
      {mfaMethod === "email" && <ResendLink mailedCode={mailedCode} />}
      <SubmitButton
        isBusy={controller.submitting.isBusy}
        disabled={controller.isSubmitDisabled}
        fullWidth={false}
      >
        {t("multiFactorAuth:submitCode")}
      </SubmitButton>
    </Form>
  );
});

/** Drawn here: an address of a picture would tell the secret to whoever keeps lists of addresses. */
function QrCode({ text }: { text: string }) {
  // Undefined until the picture is drawn, so the image has no `src` at first.
  const [picture, setPicture] = useState<string>();
  useEffect(() => {
    // Answers a `data:` address that contains the picture itself. The margin counts in modules and
    // the scale in pixels per module: a code of 21 modules becomes (21 + 2 × 1) × 6 = 138 pixels
    // wide.
    void QRCode.toDataURL(text, { margin: 1, scale: 6 }).then(setPicture);
  }, [text]);
  return <img src={picture} alt="QR code" className={styles.qrCode} />;
}

/**
 * An `output` has the role `status`, by which assistive technology can announce the result.
 * `mfaMethod` still names the method just set up, since the controller outlasts the page of the
 * code.
 */
const Success = observer(function Success({ controller }: Pick<Props, "controller">) {
  const t = useText("multiFactorAuth");
  return (
    <output className={step.step}>
      <GreenCheckCircleFilled size={77} />
      <strong>{t("multiFactorAuth:successTitle")}</strong>
      <p>{t(`multiFactorAuth:successMessage.${controller.mfaMethod}`)}</p>
    </output>
  );
});
