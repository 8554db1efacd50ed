import { createContext, useContext } from "react";
import type { ApiError, RequestReason, SuggestedAction } from "../../core/api/api_error";
import type { AlertActionButton, AlertOptions } from "./alert";

export interface ConfirmationAlertOptions extends Pick<
  AlertOptions,
  "title" | "content" | "message" | "subMessage" | "maxWidth" | "actionButtonsStyles"
> {
  /** Its `onClick` does what was confirmed. */
  confirmButtonProps?: Partial<AlertActionButton>;
  cancelButtonProps?: Partial<AlertActionButton>;
}

export interface ApiErrorAlertOptions {
  /** Runs the request again. */
  retryHandler?: () => void;
  /** Lets people change what they sent. */
  editHandler?: () => void;
  onClose?: (buttonId: string) => void;
  /** In place of the buttons that the error suggests. */
  actionButtons?: AlertActionButton[];
  /** Errors that suggest one of these are not shown. */
  suggestedActionFilter?: SuggestedAction[];
}

/** One alert shows at a time: a new one takes the place of the old. */
export interface Alerts {
  /** Without options it takes the current alert away. */
  presentAlert: (options?: AlertOptions) => void;
  presentConfirmationAlert: (options: ConfirmationAlertOptions) => void;
  presentApiError: (reason: RequestReason, error: ApiError, options: ApiErrorAlertOptions) => void;
  presentOfflineErrorAlert: () => void;
}

const ignore = () => undefined;

export const AlertContext = createContext<Alerts>({
  presentAlert: ignore,
  presentConfirmationAlert: ignore,
  presentApiError: ignore,
  presentOfflineErrorAlert: ignore,
});

export function useAlert(): Alerts {
  return useContext(AlertContext);
}
