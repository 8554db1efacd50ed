/*
 * Decides whether somebody may see the training courses, loads them and follows one course to its
 * end. `start` sends people without access to the application form; for the others `#begin` checks
 * the country before `#loadCourses` asks for anything. The reply and the course id in the route
 * together decide between player and list. Choosing a course changes only the address, while
 * finishing one changes `state` and reports to the service. After each wait, `signal` is checked
 * before navigating.
 */
import { observable, observableRef, runInAction } from "mobx";
import { refreshDashboardInfo } from "../../console/account/dashboard";
import { accountStore } from "../../core/account/account_store";
import { orTell, tellError, untilItComes } from "../../console/alerts/or_tell";
import { locationService } from "../../console/data/location_service";
import { navService } from "../../console/navigation/nav_service";
import { router } from "../../console/router/console_router";
import type { ApiError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import { laterBuildSettings } from "../../core/later_build_settings";
import { tell } from "../../design/dialogs/ask";
import { LinkedPage } from "../shared/linked_page";

interface CourseInfo {
  courses: { course_id: string; title: string }[];
  num_courses: number;
  /** Opens the player for this person. */
  versal_session_id: string | null;
}

/** No course can be played now, for a reason that passes. */
const TRY_AGAIN = 785;

/** Applicants learn what they will teach others. An outside service plays the courses. */
export class KivoraCoursesController extends LinkedPage {
  /**
   * Read once, when the controller is made. `openCourse` and `showCourses` change the address but
   * not this field, so another course takes effect only with a new controller.
   */
  readonly courseId = this.route.params.courseId;
  /**
   * Loading ends in "playCourse" or "courselistings". "courseCompleted" can only follow
   * "playCourse", and `exit` depends on it.
   */
  @observable accessor state: "loading" | "playCourse" | "courselistings" | "courseCompleted" = "loading";
  /**
   * Tracked by reference: observers notice a new reply, but not a change made inside the present
   * one.
   */
  @observableRef accessor info: CourseInfo | null = null;

  override start(): void {
    if (accountStore.canViewAmbassadorCourses()) {
      void this.#begin();
      return;
    }
    void this.#sendToApplication();
  }

  async #sendToApplication(): Promise<void> {
    await tell({
      title: "Account is Not a Provisional Ambassador",
      message:
        "It looks like this account has not applied to the Ambassador program yet. Please check to make sure you’re signed in to the correct account. Or, complete the application form to see if you qualify to participate!",
    });
    // The dialog can outlast the page. Without this check, closing it would pull the person away
    // from wherever they have gone since.
    if (!this.signal.aborted) navService.goToPath("/ambassadors/apply", true);
  }

  async #begin(): Promise<void> {
    // What is known from earlier will do.
    await locationService.asyncUpdateLocationData().catch(() => {});
    // Has to come after the update above, since this check is synchronous and can only use what
    // the service knows by now. In a blocked country the courses are never requested.
    if (!locationService.isCountryAGoogleBlockedCountries()) {
      await this.#loadCourses();
      return;
    }
    await tell({
      title: "Ambassador Training Not Available",
      message: (
        <>
          Ambassador training courses are unavailable in your location. Please contact{" "}
          <a href={buildSettings.supportRequestUrl} target="_blank" rel="noopener noreferrer">
            Kivora Support
          </a>{" "}
          if you think this is a mistake.
        </>
      ),
    });
    if (!this.signal.aborted) navService.goToAccountHome();
  }

  async #loadCourses(): Promise<void> {
    const params = { is_ambassador_training: true, course_id: this.courseId };
    const load = () => post<CourseInfo>("/api/person/versal_session_and_course_info", params);
    try {
      const info = await untilItComes(load, this.signal);
      // One action, so that no observer sees the new state without its info. The order matters
      // too: `playerUrl` reads `this.info`, so info must be set first. With course "7" and a null
      // session there is no URL, and the list is shown instead of the player.
      runInAction(() => {
        this.info = info;
        this.state = this.courseId && this.playerUrl ? "playCourse" : "courselistings";
      });
    } catch (error) {
      // Set before the error is told, so the list replaces the waiting page behind the message.
      // Only `TRY_AGAIN` leads to another load, as often as the service answers with it; after any
      // other error the list stays as it is.
      this.state = "courselistings";
      await tellError(error);
      if ((error as ApiError).code === TRY_AGAIN && !this.signal.aborted) await this.#loadCourses();
    }
  }

  /** Undefined where there is no player, or it has no place for this person. */
  get playerUrl(): string | undefined {
    // Session "s1" and course "7" give the player's address followed by `?session=s1&course=7`.
    // The parameters are escaped here, and the configured address must not bring a query of its
    // own.
    const { coursePlayerUrl } = laterBuildSettings;
    const session = this.info?.versal_session_id;
    if (!coursePlayerUrl || !session || !this.courseId) return undefined;
    return `${coursePlayerUrl}?${new URLSearchParams({ session, course: this.courseId })}`;
  }

  openCourse(courseId: string): void {
    router.location.setSearch({ courseId });
  }

  showCourses = (): void => {
    router.location.setSearch({});
  };

  completeCourse = (): void => {
    // The player may send its message more than once. As the state changes before the request goes
    // out, a second message stops here and the completion is reported once. The person sees the
    // final page without waiting for the reply, and the dashboard is refreshed only if there is
    // one.
    if (this.state !== "playCourse") return;
    this.state = "courseCompleted";
    const params = { course_id: this.courseId, is_ambassador_training: true };
    void orTell(post("/api/person/process_courses_completion", params)).then(
      (reply) => reply && refreshDashboardInfo(),
    );
  };

  exit = (): void => {
    // After a completed course the dashboard has to be loaded afresh before the account home
    // opens. With any outcome but "loaded" the person stays on this page and can press the button
    // again.
    if (this.state !== "courseCompleted") {
      navService.goToPath("/login", true);
      return;
    }
    void refreshDashboardInfo().then((outcome) => {
      if (outcome === "loaded" && !this.signal.aborted) navService.goToAccountHome();
    });
  };
}
