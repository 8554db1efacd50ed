/*
 * Leads a student from a link to its activity. On a phone's browser the screen only offers the app
 * and its store, and requests nothing. Elsewhere start runs a chain whose order matters: sign-in,
 * picking a name on a class's device, asking the service about the link, opening it. A spinner
 * stands until the chain navigates away or sets ended, which the observer turns into a closing
 * message. Once the screen's signal is aborted, neither a reply nor an error of that request has
 * any effect.
 */
import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { setCurrentStudentId } from "../../console/account/sign_in";
import { accountStore } from "../../core/account/account_store";
import { EndedLink, FormPage, openStudentPicker } from "../../accounts";
import { errorWords } from "../../console/alerts/or_tell";
import { handleRequestError } from "../../console/alerts/request_errors";
import { navService } from "../../console/navigation/nav_service";
import { signedIn } from "../../console/route_guards";
import { defineScreen, ScreenController } from "../../console/screen";
import { buildSettings } from "../../core/build_settings";
import { isLtiSession } from "../../core/account/lti_launch";
import { BackendError } from "../../core/api/api_error";
import { getAsUser } from "../../core/api/request_as_user";
import { deviceInfo } from "../../core/environment/device_info";
import { isMobileWebviewApp } from "../../core/environment/environment";
import type { StudentLinkInfo } from "../../core/records/activity";
import { ClassSignInMode } from "../../core/records/enums";
import type { ErrorDict } from "../../core/records/errors";
import type { StudentRecord } from "../../core/records/class_info";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { Link } from "../../design/core/link";
import { tell } from "../../design/dialogs/ask";
import { isRightStudent } from "../../journal";
import { openStudentLink } from "../open_student_link";
import styles from "./student_link_screen.module.css";

/** Somebody follows a link for students: in the phone app if they have it, else here. */
class StudentLinkController extends ScreenController {
  /** Nothing stands behind the link any more: in the service's words. */
  @observableRef accessor ended: ErrorDict | undefined;
  /** In the browser of a phone the students' app takes over. Reports lead families here, too, who have another one. */
  readonly isForApp =
    deviceInfo.isMobileBrowser && !isMobileWebviewApp() && accountStore.currentRole !== "parent";

  /**
   * The id is encoded so that it stays one segment of the path: "a/b" becomes "a%2Fb". The link
   * also carries clickedButton, the name of the param that start looks at.
   */
  get appLink(): string {
    const link = `/class_app_redirect/activity/student_link/${encodeURIComponent(this.route.params.linkId!)}`;
    return `${buildSettings.phoneApp.linkUrl}${link}?clickedButton`;
  }

  /**
   * Browsers that aren't Android's get the App Store, so there is always an address to show.
   */
  get store(): { text: string; address: string } {
    const { appStoreUrl, googlePlayUrl } = buildSettings.phoneApp;
    return deviceInfo.isAndroidBrowser
      ? { text: "Get it on Google Play", address: googlePlayUrl }
      : { text: "Download on the App Store", address: appStoreUrl };
  }

  override start(): void {
    if (this.route.params.clickedButton) {
      void tell({
        title: "Oops, we couldn't open the Kivora Learner app.",
        message:
          "Please make sure it's installed on your device and updated to the latest version, then try again.",
      });
    }
    // With isForApp the page waits for a tap on its button. Following the link here as well would
    // open the activity in the browser behind it.
    if (!this.isForApp) void this.#follow();
  }

  async #follow(): Promise<void> {
    try {
      // Has a try of its own, because a failed sign-in needs other words than a failed link and
      // must not end at the account's home.
      await signedIn(this.route.params);
    } catch {
      // On the way to the sign-in, which leads back here.
      await handleRequestError({
        error_code: "webapp_needSignInError" as unknown as number,
        error_title: "Sign in Required",
        error_message: "Please sign in to Kivora to see this activity.",
      });
      // Without this the request below would go out for somebody who isn't signed in.
      return;
    }
    try {
      // Has to come before the store is read: picking a name sets the current student and
      // refreshes the dashboard, and the request below sends what the store holds then.
      await this.#pickName();
      const { personId, currentStudentId, currentRole } = accountStore;
      // The id of a signed-in person goes first. On a class's device it is the chosen student's,
      // and an empty one is left out of the request.
      const info = await getAsUser<StudentLinkInfo>("/api/prompt/student_link/info", {
        link_id: this.route.params.linkId,
        user_id: personId ?? (currentStudentId || undefined),
        current_role: currentRole ?? undefined,
        is_lti: isLtiSession(),
      });
      // Whoever has gone on meanwhile stays there.
      if (!this.signal.aborted) await openStudentLink(info);
    } catch (error) {
      // An error that arrives after the screen was left is dropped. Otherwise its message and the
      // way home would hit somebody on another page.
      if (this.signal.aborted) return;
      // A link that is gone stays on this screen with the service's explanation. Other errors are
      // told and then lead to the account's home.
      if (error instanceof BackendError && error.isGone) {
        this.ended = error.errorDict;
        return;
      }
      await handleRequestError(errorWords(error));
      navService.goToAccountHome();
    }
  }

  /** Students of a class who have a device of their own, but haven't said yet whose it is. */
  async #pickName(): Promise<void> {
    // Nobody is asked if a person is signed in, if there is no class, or if the class signs in by
    // code on a shared device.
    const { personId, authClass } = accountStore;
    if (personId || !authClass) return;
    if (authClass.student_sign_in_mode === ClassSignInMode.CLASS_CODE_SHARED_DEVICE) return;
    // The handler names picker before that constant is set. This works because it runs only when
    // somebody chooses, after openStudentPicker has returned.
    const onSelectHandler = async (chosen: StudentRecord) => {
      // The picker stays open.
      if (!(await isRightStudent(chosen))) throw new Error("Somebody else was meant.");
      picker.close(chosen);
    };
    const picker = openStudentPicker({ classId: authClass.class_id, onSelectHandler });
    // If the picker ends without a student, no id is set, but the dashboard is refreshed all the
    // same and the link is followed.
    const student = await picker.result;
    if (student) await setCurrentStudentId(student.person_id);
    await refreshDashboardInfo();
  }
}

export default defineScreen(
  StudentLinkController,
  observer(function StudentLinkScreen({ controller }) {
    // Both are read inside the observer, so the screen is drawn again as soon as #follow sets
    // ended.
    const { ended, isForApp } = controller;
    if (ended) {
      return (
        <FormPage>
          <EndedLink title={ended.error_title}>{ended.error_message}</EndedLink>
        </FormPage>
      );
    }
    return isForApp ? (
      <div className={styles.page}>
        <p>
          Open this link in the <b>Kivora Learner</b> mobile app to view this activity and add your response.
        </p>
        <Button variant="contained" href={controller.appLink}>
          Go to Activity
        </Button>
        <p>
          <b>Keep seeing this message?</b>
          <br />
          Download the latest version of the Kivora Learner app from the App Store.
        </p>
        <Link href={controller.store.address}>{controller.store.text}</Link>
      </div>
    ) : (
      <CircularProgress size={56} aria-label="Loading" className={styles.waiting} />
    );
  }),
  { frame: () => ({ fillsWindow: isLtiSession() }) },
);
