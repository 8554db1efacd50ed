/*
 * Lets a family member connect one more child, by scanning a code or by following written steps.
 * AddChild holds the page on show, the scanner and the last error; the page bodies only read that
 * model and call it. A code that the scanner has read goes to #check, which looks it up, has the
 * child confirmed and connects it. The dialog leaves by itself only after a connection; otherwise
 * the model stays, and another code can be tried.
 */
import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { CodeScanner, openOwnAddress } from "../../../accounts";
import { errorWords } from "../../../console/alerts/or_tell";
import { pagedDialog, type DialogPage } from "../../../console/paged_dialog/paged_dialog";
import { PagedModel } from "../../../console/paged_dialog/paged_model";
import {
  confirmChild,
  connectAndShowChild,
  readFamilyCode,
  type FamilyCode,
} from "../../../console/scan/connect_child";
import { ScannerView } from "../../../console/scan/scanner_view";
import { deviceInfo } from "../../../core/environment/device_info";
import { isMobileWebviewApp } from "../../../core/environment/environment";
import { Alert } from "../../../design/core/alert";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { tell } from "../../../design/dialogs/ask";
import type { OpenDialog } from "../../../design/dialogs/open_dialog";
import { t } from "../../../strings";
import styles from "./add_child.module.css";

type Page = "select_mode" | "qr_code" | "link";

class AddChild extends PagedModel<Page> {
  /**
   * The arrow looks up #check on this instance each time a code arrives, so the scanner needs no
   * bound method.
   */
  readonly scanner = new CodeScanner((code) => this.#check(code));
  @observable accessor error: string | undefined;

  constructor(dialog: OpenDialog<unknown>) {
    super(dialog, "select_mode");
  }

  scan = (): void => {
    // Inside the mobile app the browser checks are skipped altogether. Elsewhere a reason not to
    // scan is told while select_mode stays on show, so the scanner is never opened in vain.
    const problem = isMobileWebviewApp() ? undefined : whyNoScanner();
    if (problem) {
      void tell({ message: problem });
      return;
    }
    this.open("qr_code");
    void this.scanner.open();
  };

  back = (): void => {
    // The model outlives its pages: an error left here would greet the next visit to qr_code. The
    // link page comes back this way too, though it has no scanner of its own.
    this.scanner.hide();
    this.error = undefined;
    this.returnTo("select_mode");
  };

  async #check(qr_code: string): Promise<void> {
    this.error = undefined;
    let found: FamilyCode;
    try {
      found = await readFamilyCode(qr_code);
    } catch (error) {
      // The app tells of it in a dialog, the browser in the alert above the scanner. There
      // filter(Boolean) drops an empty part: with no title, the text is the message alone, without
      // a leading blank.
      const { error_title, error_message } = errorWords(error);
      if (isMobileWebviewApp()) await tell({ title: error_title, message: error_message });
      else this.error = [error_title, error_message].filter(Boolean).join(" ");
      return;
    }
    if (!found.student) {
      // A code without a student belongs to a whole class. There is no child to confirm, so the
      // invite address of the class takes over.
      openOwnAddress(found.class.invite_url);
      return;
    }
    const { person_id: child_id, display_name } = found.student;
    // Any answer but "confirm" ends here with nothing connected.
    if ((await confirmChild(display_name)) !== "confirm") return;
    const { class_id } = found.class;
    if (await connectAndShowChild({ class_id, child_id, qr_code })) this.leave();
  }
}

/** On phones the app scans, not the browser. */
function whyNoScanner(): string | undefined {
  const onMobileSite = (app: string) =>
    `QR code scanning is not supported on the mobile site. Please use the Kivora app for ${app} instead.`;
  // Phone browsers are refused before hasUserMedia is looked at, so one with a working camera is
  // still sent to the app.
  if (deviceInfo.isiOSBrowser) return onMobileSite("iOS");
  if (deviceInfo.isAndroidBrowser) return onMobileSite("android");
  if (deviceInfo.hasUserMedia) return undefined;
  return "QR code scanning is not supported in this browser. Please use the latest versions of Chrome or Firefox or Safari instead.";
}

type Props = { model: AddChild };

function SelectMode({ model }: Props) {
  return (
    <div className={styles.choices}>
      <Button variant="contained" size="large" onClick={model.scan}>
        {t("families:addStudent.scanQR.button")}
      </Button>
      <Button variant="outlined" size="large" onClick={() => model.open("link")}>
        {t("families:addStudent.useLink.button")}
      </Button>
    </div>
  );
}

const QrCode = observer(function QrCode({ model }: Props) {
  // Shown, busy and neither are told apart here: the button to scan again appears only when the
  // scanner is hidden and no reading is under way.
  const { scanner, error } = model;
  return (
    <div className={styles.scan}>
      {error && <Alert severity="error">{error}</Alert>}
      <h3>{t("families:addStudent.scanQR.heading")}</h3>
      {scanner.isShown && <ScannerView scanner={scanner} />}
      {scanner.reading.isBusy && <CircularProgress aria-label="Loading" />}
      {!scanner.isShown && !scanner.reading.isBusy && (
        <Button variant="outlined" onClick={() => void scanner.open()}>
          {t("families:addStudent.scanQR.button")}
        </Button>
      )}
      <p>{t("families:addStudent.scanQR.noQR")}</p>
      <p>{t("families:addStudent.scanQR.troubleScanning")}</p>
    </div>
  );
});

const STEPS = ["followURL", "chooseStudent", "selectSignIn", "signIn", "teacherApproval"] as const;

function UseLink() {
  return (
    <ol className={styles.steps}>
      {STEPS.map((step) => (
        <li key={step}>{t(`families:addStudent.useLink.${step}`)}</li>
      ))}
    </ol>
  );
}

const title = () => t("families:addStudent.modalHeading");

/**
 * select_mode has no back, being where the others return to.
 */
const PAGES: Record<Page, DialogPage<AddChild>> = {
  select_mode: { title, Body: SelectMode },
  qr_code: { title, Body: QrCode, back: (model) => model.back() },
  link: { title, Body: UseLink, back: (model) => model.back() },
};

/** A family member connects one more child. */
export default pagedDialog(PAGES, ({ dialog }: { dialog: OpenDialog<unknown> }) => new AddChild(dialog));
