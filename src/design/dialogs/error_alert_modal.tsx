import { useState, type ReactNode } from "react";
import type { ApiError } from "../../core/api/api_error";
import { StringTrans, useText } from "../../strings";
import { Button } from "../core/button";
import { ConfirmationModal } from "./confirmation_modal";

/** Place what it returns in your component: a dialog while there is an error that nobody has closed yet. */
export function useErrorAlertModal(apiError: ApiError | null | undefined): ReactNode {
  const t = useText();
  const [closed, setClosed] = useState<ApiError>();
  // The same error may come again after the request has run anew.
  if (closed && closed !== apiError) setClosed(undefined);
  if (!apiError || apiError === closed) return null;
  return (
    <ConfirmationModal
      isOpen
      hideBackdrop
      title={apiError.uiTitle}
      actions={
        <Button
          variant="contained"
          color="primary"
          testId=":error-alert-ok-button"
          onClick={() => setClosed(apiError)}
          autoFocus
        >
          {t("common:okButtonTitle")}
        </Button>
      }
    >
      <StringTrans localizationKey={apiError.uiMessage} />
    </ConfirmationModal>
  );
}
