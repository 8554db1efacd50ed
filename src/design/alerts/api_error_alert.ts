/*
 * Turns a failed request into the options of an alert. The error supplies the texts and suggests
 * an action, which selects the buttons; the caller supplies the handlers and can replace the
 * buttons altogether.
 */
import { accountStore } from "../../core/account/account_store";
import type { ApiError, RequestReason, SuggestedAction } from "../../core/api/api_error";
import { queryPreservingHistory } from "../../core/routing/history";
import { findText, t } from "../../strings";
import type { AlertActionButton, AlertOptions } from "./alert";
import type { ApiErrorAlertOptions } from "./use_alert";

type ButtonTitle = "goBackButtonTitle" | "retryButtonTitle" | "requireLoginButtonTitle" | "editButtonTitle";

/** What people read when a request fails, with the buttons that help with this very error. */
export function apiErrorAlert(
  reason: RequestReason,
  error: ApiError,
  { retryHandler, editHandler, onClose, actionButtons }: ApiErrorAlertOptions,
): AlertOptions {
  /** Some errors word their buttons themselves. */
  const label = (title: ButtonTitle) =>
    findText(`common:errors.${error.errorCode}.${title}`) ?? t(`common:${title}`);

  // On a page load this button leads back to where people came from; in other cases it just closes
  // the alert.
  const cancel: AlertActionButton = {
    id: "cancel",
    label: reason === "pageLoad" ? label("goBackButtonTitle") : t("common:cancelButtonTitle"),
    onClick: () => reason === "pageLoad" && queryPreservingHistory.goBack(),
    autoFocus: true,
    testId: ":cancel-alert-btn",
  };
  const retry: AlertActionButton = {
    id: "retry",
    label: label("retryButtonTitle"),
    color: "primary",
    onClick: () => retryHandler?.(),
    testId: ":retry-alert-btn",
  };
  const logout: AlertActionButton = {
    id: "logout",
    label: label("requireLoginButtonTitle"),
    color: "primary",
    onClick: () => void accountStore.logout(),
    autoFocus: true,
    testId: ":logout-alert-btn",
  };
  const edit: AlertActionButton = {
    id: "edit",
    label: label("editButtonTitle"),
    color: "primary",
    onClick: () => editHandler?.(),
    testId: ":alert-edit-button",
  };
  // Retry and edit need a handler from the caller. Without it cancel stands alone, so no button is
  // shown that would do nothing.
  const suggested: Record<SuggestedAction, AlertActionButton[]> = {
    logout: [logout],
    cancel: [cancel],
    retry: retryHandler ? [cancel, retry] : [cancel],
    edit: editHandler ? [cancel, edit] : [cancel],
  };
  // An error without a suggestion is treated as "cancel". With logout as the sole button no id is
  // "cancel", so the backdrop doesn't close the alert; with cancel and retry it does.
  const buttons = actionButtons ?? suggested[error.suggestedAction ?? "cancel"];
  return {
    title: error.uiTitle,
    message: error.uiMessage,
    subMessage: error.uiSubmessage,
    actionButtons: buttons,
    keepOpenOnBackdropClick: buttons.every(({ id }) => id !== "cancel"),
    // A close beside the buttons brings no id and is reported as "cancel".
    onClose: (buttonId = "cancel") => onClose?.(buttonId),
  };
}
