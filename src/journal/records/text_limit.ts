import { alertService } from "../../console/alerts/alert_service";
import { MAX_TEXT_LENGTH } from "../../console/constants/limits";

/** Fields take no more than this. Whoever comes to the end hears of it once. */
export function tellWhenFull(text: string, before: string): void {
  if (text.length < MAX_TEXT_LENGTH || before.length >= MAX_TEXT_LENGTH) return;
  alertService.openAlertModal(
    "Character Limit Reached",
    "Sorry, you've reached the maximum number of characters.",
  );
}
