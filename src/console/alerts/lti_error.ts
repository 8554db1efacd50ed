import { observable } from "mobx";
import type { UiText } from "../../core/api/api_error";
import type { ErrorDict } from "../../core/records/errors";
import { dialogStack } from "../../design/dialogs/open_dialog";

/** Within a learning platform the page itself tells what went wrong, in place of an alert. */
export interface LtiError {
  uiTitle?: UiText;
  uiMessage?: UiText;
  code?: ErrorDict["error_code"];
  /** The screen couldn't load; perhaps it can now. */
  canRetry?: boolean;
}

const NO_ACCESS = 403;
/** One of those after which another account may do better. */
const OTHER_PURPOSE = 1218;

const shown = observable.box<LtiError | null>(null, { deep: false });

export const getLtiError = (): LtiError | null => shown.get();
export const clearLtiError = (): void => shown.set(null);

export function showLtiError(error: LtiError): void {
  dialogStack.takeAllAway();
  shown.set(error);
}

export function toLtiError({ error_title, error_message, error_code }: ErrorDict): LtiError {
  if (error_code === NO_ACCESS) return ltiErrorTexts("unauthorized");
  return { uiTitle: error_title, uiMessage: error_message, code: error_code };
}

export function ltiErrorTexts(
  reason: "unauthorized" | "unexpectedError" | "onMobileDevice" | "blockedCookies" | "otherPerson",
): LtiError {
  return {
    uiTitle: { i18nKey: `ltiIntegration:errors.${reason}.title` as const },
    uiMessage: { i18nKey: `ltiIntegration:errors.${reason}.message` as const },
    ...(reason === "unauthorized" && { code: OTHER_PURPOSE }),
  };
}
