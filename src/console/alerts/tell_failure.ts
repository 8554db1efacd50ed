import { t } from "../../strings";
import { services } from "../services";

/** For what somebody has opened, and what can't be loaded or drawn. */
export function tellFailure(): void {
  const { alertService } = services;
  if (navigator.onLine) alertService.openAlertModal(null, t("common:genericErrorTitle"));
  else {
    alertService.openAlertModal(t("common:offlineErrorAlertTitle"), t("common:offlineErrorAlertMessage"));
  }
}
