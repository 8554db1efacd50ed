import { when } from "mobx";
import { accountSession } from "../../console/account/account_session";
import { isDashboardLoaded } from "../../console/account/dashboard";
import { addSeenFeatureNux, shouldShowFeatureNux } from "../../console/account/seen_hints";
import { accountStore } from "../../core/account/account_store";
import { NUX_KEYS } from "../../console/constants/hints";
import { flagStore } from "../../core/flags/flag_store";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { dialog, dialogStack } from "../../design/dialogs/open_dialog";
import { openAccountSettingsModal } from "../dialogs";

const { TEACHER_OFFICE_HOURS } = NUX_KEYS;

const openIntroduction = dialog(() => import("./introduction_dialog"), {
  name: "officeHoursIntroduction",
  maxWidth: "xs",
  closesOnBackdrop: true,
});

/**
 * Tells teachers once that there are office hours, as soon as it is known what they have been told. Answers the function
 * for a screen that is left before.
 */
export function introduceOfficeHours(): () => void {
  return when(
    () => isDashboardLoaded(),
    () => void introduce(),
  );
}

async function introduce(): Promise<void> {
  const isDue =
    flagStore.isOn("teacher-office-hours") &&
    accountStore.isInstructor() &&
    !accountSession.isNewTeacherAccount &&
    shouldShowFeatureNux(TEACHER_OFFICE_HOURS);
  // One piece of news at a time is enough: the next visit tells this one.
  if (!isDue || dialogStack.open.length) return;
  const introduction = openIntroduction();
  const wantsToSet = await introduction.result;
  if (introduction.isTakenAway) return;
  addSeenFeatureNux(TEACHER_OFFICE_HOURS);
  if (wantsToSet) openAccountSettingsModal({ page: "officeHours" });
  else trackScreenEvent("closeOfficeHoursNuxModal");
}
