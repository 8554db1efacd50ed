import type { ReactNode } from "react";
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { lazyComponent } from "../../core/utils/load_on_demand";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogTitle } from "../../design/core/dialog";
import { GreenCheckCircleFilled } from "../../design/icons/green_check_circle_filled";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { HELP_CENTER_URLS } from "../constants/links";
import {
  MODAL_DISMISS_REASONS,
  openDialog,
  type DialogOptions,
  type OpenDialog,
} from "../dialogs/dialog_list";
import { openAlertBox, type AlertButton } from "./alert_box";
import styles from "./alerts.module.css";
import type { AutosaveRecord } from "./draft_alert";
import { TextConfirmation } from "./text_confirmation";

// Seldom seen, and never before somebody has signed in.
const DraftAlert = lazyComponent(() => import("./draft_alert"));
const PrintDialog = lazyComponent(() => import("./print_dialog"));
const QrCodeDialog = lazyComponent(() => import("./qr_code_dialog"));

type Callback = (() => void) | null;
type OnCancel = ((reason?: unknown) => void) | null;

const CIDR_EXPLANATION = "https://en.wikipedia.org/wiki/Classless_Inter-Domain_Routing#CIDR_notation";

const onlyButtonsClose: Partial<DialogOptions> = { closesOnEscape: false };

/**
 * The console's small dialogs. Titles and messages are words or elements; what people and the service wrote is never
 * taken as markup (see `serviceText`). A press beside a dialog does nothing unless said.
 */
export class AlertService {
  /** The callbacks run once the alert is gone. One without words never opens, and counts as confirmed. */
  openAlertModal(
    title?: ReactNode,
    message?: ReactNode,
    cancelButton = false,
    onOk?: Callback,
    onCancel?: OnCancel,
    buttonText: ReactNode = "OK",
    cancelText: ReactNode = "Cancel",
  ): OpenDialog | undefined {
    // A request that was refused has none: the person is being moved away already.
    if (!title && !message) {
      onOk?.();
      return undefined;
    }
    const alert = openAlertBox((dialog) => ({
      title,
      children: message,
      buttons: question(dialog, cancelButton, buttonText, cancelText),
    }));
    void afterClosing(alert, onOk, onCancel);
    return alert;
  }

  openMultiMessageModal(
    title?: ReactNode,
    message1?: ReactNode,
    message2?: ReactNode,
    cancelButton = false,
    onOk?: Callback,
    onCancel?: OnCancel,
  ): void {
    const alert = openAlertBox(
      (dialog) => ({
        title,
        children: [<p key={1}>{message1}</p>, <p key={2}>{message2}</p>],
        buttons: question(dialog, cancelButton),
      }),
      { paperClassName: styles.wide },
    );
    void atOnce(alert, onOk, onCancel);
  }

  /** Of a longer list only the first entries are shown, and how many more there are. */
  openListMessageModal(
    title?: ReactNode,
    message?: ReactNode,
    list: string[] = [],
    maxItems = 0,
    cancelButton = false,
    onOk?: Callback,
    onCancel?: OnCancel,
  ): void {
    const left = maxItems > 0 ? Math.max(0, list.length - maxItems) : 0;
    const entries = left ? list.slice(0, maxItems) : list;
    const alert = openAlertBox(
      (dialog) => ({
        title,
        children: [
          message && <p key="message">{message}</p>,
          <ul key="list" className={styles.list}>
            {entries.map((entry, index) => (
              // eslint-disable-next-line react/no-array-index-key -- the list stays as it is
              <li key={index}>{left && index === maxItems - 1 ? `${entry} and ${left} more` : entry}</li>
            ))}
          </ul>,
        ],
        buttons: question(dialog, cancelButton),
      }),
      { paperClassName: styles.wide },
    );
    void atOnce(alert, onOk, onCancel);
  }

  /** `buttonStatus` is "NEUTRAL", "DANGER" or "SUCCESS". */
  openColorMessageModal(
    title: ReactNode,
    message: ReactNode,
    buttonText: ReactNode,
    buttonStatus: string,
    onOk?: Callback,
    onCancel?: OnCancel,
    stackButtons = false,
    testId = ":warning-confirmation-btn",
  ): void {
    const alert = openAlertBox((dialog) => ({
      title,
      children: message,
      areButtonsStacked: stackButtons,
      buttons: [
        cancel(dialog),
        { status: buttonStatus, testId, children: buttonText, onClick: () => dialog.close() },
      ],
    }));
    void afterClosing(alert, onOk, onCancel);
  }

  /** A press beside this one cancels, too. */
  openLearnMoreModal(
    title: ReactNode,
    message: ReactNode,
    learnMoreUrl: string | null | undefined,
    buttonText: ReactNode,
    buttonStatus: string,
    onOk?: Callback,
    onCancel?: OnCancel,
  ): void {
    const alert = openAlertBox(
      (dialog) => ({
        title,
        children: (
          <>
            {message} {learnMoreUrl && <OutsideLink href={learnMoreUrl}>Learn more.</OutsideLink>}
          </>
        ),
        buttons: [
          cancel(dialog),
          { status: buttonStatus, id: "confirm", children: buttonText, onClick: () => dialog.close() },
        ],
      }),
      { closesOnBackdrop: true },
    );
    void atOnce(alert, onOk, onCancel);
  }

  /** The buttons stand one below the other. */
  openMultiOptionModal(title: ReactNode, message: ReactNode, buttons: AlertButton[]): OpenDialog {
    return openChoice(title, message, buttons, true);
  }

  /** Two buttons, side by side. */
  openMultiOptionAdjacentModal(title: ReactNode, message: ReactNode, buttons: AlertButton[]): OpenDialog {
    return openChoice(title, message, buttons, false);
  }

  /** With a required text, nothing else can be entered. */
  openTextConfirmationModal(
    title: ReactNode,
    message: ReactNode,
    cancelButton: boolean,
    requiredText: string | null | undefined,
    onEnter?: ((text: string) => void) | null,
    onCancel?: OnCancel,
    isPasswordModal = false,
  ): void {
    const alert = openDialog<string>(
      (dialog) => (
        <TextConfirmation
          dialog={dialog}
          title={withColon(title, message)}
          message={message}
          hasCancelButton={cancelButton}
          requiredText={requiredText ?? undefined}
          isPassword={isPasswordModal}
        />
      ),
      { name: "textConfirmation", maxWidth: false, paperClassName: styles.alert, ...onlyButtonsClose },
    );
    void atOnce(alert, onEnter, onCancel);
  }

  /** Somebody's draft was found: it waits for an answer, so that no key throws it away. */
  openAutosaveModal(
    title: ReactNode,
    message: ReactNode,
    record: AutosaveRecord,
    onRestore?: Callback,
    onDiscard?: Callback,
  ): void {
    const alert = openDialog<"restore" | "discard">(
      (dialog) => <DraftAlert dialog={dialog} title={title} message={message} record={record} />,
      { name: "draftAlert", maxWidth: false, paperClassName: styles.extraWide, ...onlyButtonsClose },
    );
    void atOnce(alert, (answer) => (answer === "restore" ? onRestore?.() : onDiscard?.()));
  }

  /** Closes by itself. */
  flashSuccess(message: ReactNode, durationMs: number, onClosed?: Callback): void {
    flash(
      <>
        <GreenCheckCircleFilled size={77} />
        <DialogTitle>{message}</DialogTitle>
      </>,
      durationMs,
      onClosed,
    );
  }

  /** Closes by itself. */
  imageFlashSuccess(title: ReactNode, message: ReactNode, durationMs: number, onClosed?: Callback): void {
    flash(
      <>
        <DialogTitle>{title}</DialogTitle>
        <img src={IMAGE_PATHS.item_uploaded} alt="" />
        <p>{message}</p>
      </>,
      durationMs,
      onClosed,
    );
  }

  openCameraOrMicPermissionError(title: ReactNode, message: ReactNode): void {
    openAlertBox(
      (dialog) => ({
        title,
        children: (
          <>
            {message} <OutsideLink href={HELP_CENTER_URLS.cameraPermissions}>Learn More</OutsideLink>
          </>
        ),
        buttons: question(dialog, false),
      }),
      onlyButtonsClose,
    );
  }

  /** Whoever opens it closes it. */
  openSpinnerModal(message?: ReactNode): OpenDialog<unknown> {
    return openDialog<unknown>(
      () => (
        <div className={styles.notice}>
          <CircularProgress aria-label={message ? undefined : "Loading"} />
          {message}
        </div>
      ),
      { name: "spinner", maxWidth: false, "aria-label": "Loading", ...onlyButtonsClose },
    );
  }

  printItemPDFModal({ item_id }: { item_id: string }): void {
    openPrintDialog("item", "/api/item/to_pdf", { item_id });
  }

  printPromptPDFModal({ prompt_id }: { prompt_id: string }): void {
    openPrintDialog("prompt", "/api/prompt/to_pdf", { prompt_id });
  }

  downloadItemQRCodeModal({ item_id }: { item_id: string }): void {
    openDialog((dialog) => <QrCodeDialog dialog={dialog} itemId={item_id} />, {
      name: "itemQrCode",
      maxWidth: false,
      paperClassName: styles.alert,
    });
  }

  /** `ranges` are the lines that describe no network. */
  openNetworkAlertModal(ranges: string[]): void {
    openAlertBox(
      (dialog) => ({
        children: (
          <>
            <p>{`The following network range(s) are invalid:\n${ranges.join("\n")}`}</p>
            <p>
              Please make sure you are using the{" "}
              <OutsideLink href={CIDR_EXPLANATION}>CIDR format.</OutsideLink>
            </p>
          </>
        ),
        buttons: question(dialog, false),
      }),
      onlyButtonsClose,
    );
  }

  /** Whether the device can record. Where it can't, an alert says what to do instead. */
  isDeviceCompatibleElseAlert(iosMessage: ReactNode, unsupportedBrowserMessage: ReactNode): boolean {
    if (isMobileWebviewApp()) return true;
    if (deviceInfo.isiOSBrowser || deviceInfo.isiPadPretendingToBeMac) {
      this.openAlertModal("Download Kivora App!", iosMessage);
      return false;
    }
    if (!deviceInfo.hasUserMedia) this.openAlertModal(null, unsupportedBrowserMessage);
    return deviceInfo.hasUserMedia;
  }
}

function OutsideLink({ href, children }: { href: string; children: string }) {
  return (
    <a href={href} target="_blank" rel="noopener noreferrer">
      {children}
    </a>
  );
}

function cancel(dialog: OpenDialog, text: ReactNode = "Cancel") {
  return {
    status: "CANCEL",
    testId: ":alert-cancel-button",
    autoFocus: true,
    children: text,
    onClick: () => dialog.dismiss("cancel"),
  };
}

/** One button that goes on, and with a way back both side by side. */
function question(
  dialog: OpenDialog,
  hasCancelButton: boolean,
  buttonText: ReactNode = "OK",
  cancelText?: ReactNode,
) {
  const confirm = {
    status: "NEUTRAL",
    testId: ":alert-confirm-button",
    autoFocus: !hasCancelButton,
    children: buttonText,
    onClick: () => dialog.close(),
  };
  return hasCancelButton ? [cancel(dialog, cancelText), confirm] : [confirm];
}

function withColon(title: ReactNode, message: ReactNode): ReactNode {
  return title && message ? <>{title}:</> : title;
}

function openChoice(
  title: ReactNode,
  message: ReactNode,
  buttons: AlertButton[],
  areButtonsStacked: boolean,
): OpenDialog {
  return openAlertBox(
    (dialog) => ({
      title: withColon(title, message),
      children: message,
      areButtonsStacked,
      buttons: buttons.map(({ text, callback, ...button }) => ({
        ...button,
        children: text,
        onClick: () => {
          dialog.close();
          callback?.();
        },
      })),
    }),
    onlyButtonsClose,
  );
}

function flash(content: ReactNode, durationMs: number, onClosed?: Callback): void {
  const dialog = openDialog(() => <div className={styles.notice}>{content}</div>, {
    name: "success",
    maxWidth: false,
    ...onlyButtonsClose,
  });
  const timer = setTimeout(() => dialog.close(), durationMs);
  void afterClosing(dialog, onClosed).finally(() => clearTimeout(timer));
}

function openPrintDialog(kind: "item" | "prompt", url: string, params: Record<string, string>): void {
  openDialog((dialog) => <PrintDialog dialog={dialog} kind={kind} url={url} params={params} />, {
    name: "print",
    maxWidth: false,
    paperClassName: styles.alert,
  });
}

/** Nobody has decided anything when the page takes its dialogs away. */
async function atOnce<Result>(
  { result }: OpenDialog<Result>,
  onClose?: ((result: Result) => void) | null,
  onDismiss?: OnCancel,
): Promise<void> {
  const end = await result.then(
    (answer) => () => onClose?.(answer),
    (reason: unknown) => () => reason !== MODAL_DISMISS_REASONS.page_left && onDismiss?.(reason),
  );
  end();
}

async function afterClosing(dialog: OpenDialog, onClose?: Callback, onDismiss?: OnCancel): Promise<void> {
  await dialog.closed;
  await atOnce(dialog, onClose, onDismiss);
}

export const alertService = new AlertService();
