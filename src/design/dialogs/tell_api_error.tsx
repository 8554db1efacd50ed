import { closeAccount } from "../../core/account/open_account";
import type { ApiError, SuggestedAction, UiText } from "../../core/api/api_error";
import { showErrorOnHost } from "../../core/api/host_error_alert";
import { queryPreservingHistory } from "../../core/routing/history";
import { recordEvent } from "../../core/tracking/analytics";
import { toReportedPlatform } from "../../core/tracking/platform";
import { findText, isLocalizationKey, StringTrans, t } from "../../strings";
import { openAlert, type Choice } from "./ask";
import styles from "./ask.module.css";
import type { OpenDialog } from "./open_dialog";

interface Help {
  /** What failed was to fill the page: there is nothing to stay for. */
  isPageLoad?: boolean;
  /** Sends the request again. */
  retry?: () => unknown;
  /** Lets people change what they sent. */
  edit?: () => unknown;
  /** Takes the alert away when there is nothing left to tell. */
  signal?: AbortSignal;
}

/** Only the newest of several errors that arrive together stays. */
let shown: OpenDialog<SuggestedAction> | undefined;

/**
 * Tells what went wrong in the shell's words, with the buttons that help with this very error, and does what somebody
 * chooses. Answers nothing when the alert was taken away, as by the next error.
 */
export async function tellApiError(error: ApiError, help: Help = {}): Promise<SuggestedAction | undefined> {
  recordEvent({
    eventType: "apiErrorAlert",
    platform: toReportedPlatform(),
    title: keyOf(error.uiTitle),
    message: keyOf(error.uiMessage),
    error: isLocalizationKey(error.uiMessage) ? error.uiMessage.values?.error : undefined,
  });
  const action =
    (await showErrorOnHost(error, help.isPageLoad ? "pageLoad" : "userAction")) ?? (await show(error, help));
  if (action === "retry") help.retry?.();
  if (action === "edit") help.edit?.();
  if (action === "logout") void closeAccount();
  if (action === "cancel" && help.isPageLoad) queryPreservingHistory.goBack();
  return action;
}

async function show(error: ApiError, help: Help): Promise<SuggestedAction | undefined> {
  if (help.signal?.aborted) return undefined;
  const choices = choicesFor(error, help);
  const canLeave = "cancel" in choices;
  const message = error.uiMessage && (
    <>
      <StringTrans localizationKey={error.uiMessage} />
      <div className={styles.subMessage}>
        <StringTrans localizationKey={error.uiSubmessage} />
      </div>
    </>
  );
  shown?.takeAway();
  const words = { title: error.uiTitle, message, closesOnBackdrop: canLeave, isTracked: true };
  const alert = openAlert(words, choices, canLeave ? "cancel" : null, { outlivesScreen: true });
  shown = alert;
  help.signal?.addEventListener("abort", () => alert.takeAway());
  const goOn = () => alert.close("retry");
  if (help.isPageLoad) window.addEventListener("online", goOn);
  await alert.closed;
  window.removeEventListener("online", goOn);
  return alert.result;
}

const BUTTONS = {
  cancel: { title: "cancelButtonTitle", testId: ":cancel-alert-btn" },
  retry: { title: "retryButtonTitle", testId: ":retry-alert-btn" },
  logout: { title: "requireLoginButtonTitle", testId: ":logout-alert-btn" },
  edit: { title: "editButtonTitle", testId: ":alert-edit-button" },
} as const;

function choicesFor({ suggestedAction = "cancel", errorCode }: ApiError, { isPageLoad, retry, edit }: Help) {
  const names: SuggestedAction[] = [suggestedAction === "logout" ? "logout" : "cancel"];
  // What the error suggests is offered only where it can be done.
  if ((suggestedAction === "retry" && retry) || (suggestedAction === "edit" && edit)) {
    names.push(suggestedAction);
  }
  const choices = names.map((id, place): [string, Choice] => {
    const title = id === "cancel" && isPageLoad ? "goBackButtonTitle" : BUTTONS[id].title;
    // Some errors word their buttons themselves.
    const text = findText(`common:errors.${errorCode}.${title}`) ?? t(`common:${title}`);
    const look = { tone: id === "cancel" ? "CANCEL" : "NEUTRAL", testId: BUTTONS[id].testId } as const;
    return [id, { text, ...look, autoFocus: place === 0 }];
  });
  return Object.fromEntries(choices) as Record<SuggestedAction, Choice>;
}

const keyOf = (text: UiText | undefined) => (isLocalizationKey(text) ? text.i18nKey : text);
