/*
 * Updates a class from the Google course it was made of. One press leads through signing in at
 * Google, fetching the course with its students, a question, and a request to the service; then
 * the settings and the dashboard load again. The class stays as it is until the question has been
 * answered with yes. Fetching and sending both run through `model.once`, and the row is disabled
 * while the model is busy.
 */
import { observer } from "mobx-react-lite";
import { errorWords } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { LinkRow, SettingsSection } from "../../console/elements/settings_rows";
import { post } from "../../core/api/request";
import type { GoogleCourse, UpdatedClass } from "../../core/records/google_courses";
import { CircularProgress } from "../../design/core/circular_progress";
import { ask, tell } from "../../design/dialogs/ask";
import { tellGoogleError } from "../../media";
import { t } from "../../strings";
import { StillToCome } from "../new_class/imported_classes";
import { refreshDashboard } from "../refresh_dashboard";
import {
  authenticateGoogleRozoruviv,
  fetchCourse,
  isGoogleImportOffered,
  logError,
  logInfo,
  populateCourseWithStudents,
} from "../students/google_courses";
import type { SettingsModel } from "./settings_model";

const SYNC_API = "/api/class/sync_google_course";

/** For a class that was made of a course at Google. */
export const GoogleRows = observer(function GoogleRows({ model }: { model: SettingsModel }) {
  // Also what the later steps rely on: `fetchCourseAndStudents` takes the course's id for granted.
  if (!model.info.google_course_id || !isGoogleImportOffered()) return null;
  return (
    <SettingsSection title="GOOGLE ROZORUVIV SETTINGS">
      <LinkRow
        label="Import from Google Rozoruviv"
        disabled={model.isBusy}
        onClick={() => void updateFromGoogle(model)}
      >
        {model.isBusy && <CircularProgress size={18} aria-label="Loading" />}
      </LinkRow>
    </SettingsSection>
  );
});

async function updateFromGoogle(model: SettingsModel): Promise<void> {
  // Shared by the log entries of fetching and syncing, so that both can be traced to the same
  // class.
  const details = { rozoruviv_api: SYNC_API, sync_class_id: model.classId };
  const client_method = "updateWithGoogleRozoruviv";
  let course: GoogleCourse | undefined;
  try {
    course = await model.once(() => fetchCourseAndStudents(model));
  } catch (error) {
    logError(error, { client_method, ...details });
    await tellGoogleError(error, "Google Rozoruviv", t("googleAuth:updateFailed.message"));
  }
  // Undefined after an error, which has been told by now, or when `once` brings nothing. Either
  // way there is nothing to ask about.
  if (!course) return;
  // Checked before the question, so nobody confirms an update that can't follow.
  if (course.courseState !== "ACTIVE") {
    const message = `Update failed: "${course.name}" course has been archived in Google Rozoruviv.`;
    await tell({ message });
    return;
  }
  const import_data = { courses: [course] };
  logInfo("Fetched google course for sync", { client_method, ...details, import_data });
  const isSure = await ask({
    title: "Google Rozoruviv Sync",
    message: `Update your class info and student roster from the Google Rozoruviv class "${course.name}"?`,
    ok: "Update",
    tone: "NEUTRAL",
  });
  if (!isSure) return;
  await sync(model, course, { client_method: "updateWithGoogleRozoruvivCourse", ...details, import_data });
}

/** The settings would lie over Google's window. */
async function fetchCourseAndStudents({ dialog, info }: SettingsModel): Promise<GoogleCourse> {
  const hide = (isHidden: boolean) => (dialog.isHidden = isHidden);
  try {
    await authenticateGoogleRozoruviv(() => hide(true));
  } finally {
    // In `finally`, because a failed sign-in would otherwise leave the settings hidden.
    hide(false);
  }
  // Only signing in needs the settings out of the way; the fetching goes on with them in sight.
  return populateCourseWithStudents(await fetchCourse(info.google_course_id!));
}

async function sync(model: SettingsModel, course: GoogleCourse, details: object): Promise<void> {
  const { classId } = model;
  try {
    const params = { class_id: classId, course: JSON.stringify(course) };
    const reply = await model.once(() => post<UpdatedClass>(SYNC_API, params));
    if (!reply) return;
    logInfo("Sync google course", { ...details });
    // Neither this nor the dashboard is awaited, so the message of success comes without delay.
    void model.reload();
    void refreshDashboard();
    // The course was sent with its students, so the roster may have changed and not just the
    // class.
    classDataManager.noteStudentsChange();
    await tell({
      message: (
        <>
          <p>Successfully updated {reply.name} from Google Rozoruviv</p>
          <StillToCome names={reply.awaited} />
        </>
      ),
    });
  } catch (error) {
    // The words of the error come first; if they are missing or empty, the general sentence takes
    // their place. The log gets the same words that are shown.
    const { error_title: title, error_message } = errorWords(error);
    const message = error_message || "Unable to update from Google Rozoruviv";
    logError(new Error(message), { ...details });
    await tell({ title, message });
  }
}
