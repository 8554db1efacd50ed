/*
 * Brings a teacher's Google courses in as classes, in three steps: list signs in and fetches the
 * courses, toggle ticks one and tries its roster, import sends the ticked ones to the server. Each
 * step reports its own failures to the teacher, so callers need not catch them. The object steers
 * the dialog it was given, hiding it, turning its pages and closing it on success. The ticks and
 * the grades live in the course choices, which both later steps read.
 */
import { observable, observableRef } from "mobx";
import { errorWords } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import { watchPlace } from "../../console/router/watch_place";
import { trackingService } from "../../console/tracking/tracking_service";
import { ApiError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import type { ErrorDict } from "../../core/records/errors";
import { MOST_COURSES, type GoogleCourse, type ImportedClasses } from "../../core/records/google_courses";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { tellGoogleError } from "../../media";
import { t } from "../../strings";
import { refreshDashboard } from "../refresh_dashboard";
import {
  authenticateGoogleRozoruviv,
  fetchAllCourses,
  logError,
  logInfo,
  populateCourseWithStudents,
} from "../students/google_courses";
import { tellImported } from "./imported_classes";

/**
 * Sends just the message of the error; for a missing error the message is undefined.
 */
const track = (event: string, error: unknown) =>
  trackingService.trackGenericEvent("google_rozoruviv", event, (error as Error | undefined)?.message);

/**
 * One course with the teacher's answers about it. An empty gradeLevel means not chosen yet, and
 * import refuses such a choice.
 */
class CourseChoice {
  @observable accessor isSelected = false;
  @observable accessor gradeLevel = "";

  constructor(readonly course: GoogleCourse) {}
}

/** Makes classes of the courses that a teacher has at Google. */
export class GoogleImport {
  /**
   * Replaced as a whole by a new listing, which also drops earlier ticks and grades.
   */
  @observable accessor courses: CourseChoice[] = [];
  /** Another one with each press that it stops, and so in sight again. */
  @observableRef accessor fault: { reason: string } | undefined;
  /**
   * Every import runs through this, and the button takes its busy state from it.
   */
  readonly importing = new OneAtATime();

  constructor(
    private readonly dialog: OpenDialog<unknown>,
    private readonly openPage: (
      page: "nameAndGrade" | "loadingGoogleRozoruviv" | "importGoogleRozoruviv",
    ) => void,
  ) {}

  /**
   * Keeps the order of courses. Import relies on working from one such array, as it matches
   * rosters to courses by index.
   */
  get selected(): CourseChoice[] {
    return this.courses.filter(({ isSelected }) => isSelected);
  }

  /**
   * Opens the loading page, then the course page, or returns to the name page when something
   * fails.
   */
  list = async (): Promise<void> => {
    const details = {
      client_method: "clickedGoogleRozoruvivImport",
      rozoruviv_api: "/rozoruviv/courses/list",
    };
    this.fault = undefined;
    try {
      // The callback hides the dialog during sign-in. Both ways out set isHidden back to false, so
      // a failed sign-in does not leave the dialog out of sight.
      await authenticateGoogleRozoruviv(() => (this.dialog.isHidden = true));
      this.dialog.isHidden = false;
      this.openPage("loadingGoogleRozoruviv");
      const courses = await fetchAllCourses();
      this.courses = courses.map((course) => new CourseChoice(course));
      this.openPage("importGoogleRozoruviv");
      logInfo("Listed google rozoruviv courses", { ...details, courses_count: courses.length });
    } catch (error) {
      logError(error, details);
      track("fetch_courses_error", error);
      this.dialog.isHidden = false;
      // The page is turned before the message is awaited, so the teacher finds the form behind it
      // and not a loading page.
      this.openPage("nameAndGrade");
      await tellGoogleError(error, "Google Rozoruviv", t("googleAuth:unableToImport.message"));
    }
  };

  /**
   * Ticks the course at once and fetches its students afterwards, taking the tick back if they
   * cannot be had. Unticking needs no request.
   */
  toggle = async (choice: CourseChoice): Promise<void> => {
    const { course } = choice;
    const isSelected = !choice.isSelected;
    // The new choice is not counted yet, hence >= and not >. With MOST_COURSES ticked, one more is
    // refused, while unticking still passes.
    if (isSelected && this.selected.length >= MOST_COURSES) {
      this.fault = { reason: `You can only import up to ${MOST_COURSES} classes at once.` };
      return;
    }
    // Set before the request, so the grade field appears without delay and the course already
    // counts towards the limit.
    choice.isSelected = isSelected;
    if (!isSelected) return;
    const details = {
      client_method: "selectCourseToggled",
      rozoruviv_api: "/rozoruviv/courses/students/list",
      course_id: course.id,
    };
    try {
      // The roster is not kept here, just counted for the log. The call shows early whether the
      // course can be read; import asks for the students again.
      const { students } = await populateCourseWithStudents(course);
      logInfo("Populated course with students", { ...details, students_count: students?.objects.length });
    } catch (error) {
      logError(error, details);
      track("fetch_students_error", error);
      choice.isSelected = false;
      const reason = (error as Error).message;
      await tell({
        message: `Unable to import students from Google Rozoruviv course '${course.name}': ${reason}`,
      });
    }
  };

  import = (orgId?: string): Promise<void> => this.importing.run(() => this.#import(orgId));

  async #import(orgId?: string): Promise<void> {
    // Taken once, before anything is awaited, so ticks changed during the import do not alter what
    // is sent.
    const { selected } = this;
    if (!selected.length) return;
    if (selected.some(({ gradeLevel }) => !gradeLevel)) {
      this.fault = { reason: "You must select the grade for classes you want to import." };
      return;
    }
    this.fault = undefined;
    const courses = selected.map(({ course, gradeLevel }) => ({ ...course, gradeLevel }));
    const details = {
      client_method: "importSelectedCourses",
      rozoruviv_api: "/api/class/import_google_courses",
      import_data: { courses },
    };
    // Started before the requests; the answer is asked for at the very end, to decide whether to
    // lead the teacher to the new class.
    const isHere = watchPlace();
    try {
      // Promise.all keeps the order, so rosters[2] belongs to courses[2]. One roster that fails
      // stops the whole import before anything is posted.
      const rosters = await Promise.all(selected.map(({ course }) => populateCourseWithStudents(course)));
      const { objects, awaited } = await post<ImportedClasses>("/api/class/import_google_courses", {
        courses: JSON.stringify({
          courses: courses.map((course, index) => ({ ...course, students: rosters[index]!.students })),
        }),
        org_id: orgId,
      });
      // A reply without classes counts as a failure. The empty message is on purpose falsy: it
      // leads below to the generic words with no reason after them.
      if (!objects?.length) throw new Error("");
      logInfo("Imported selected google courses", details);
      await this.#finish(objects, awaited, isHere);
    } catch (error) {
      logError(error, details);
      // Google's own failures have words, too.
      const { error_title, error_message }: ErrorDict = error instanceof ApiError ? errorWords(error) : {};
      // An ApiError gives its title, anything else its own message. This is the fallback for when
      // there is no error_message.
      const reason = error instanceof ApiError ? error_title : (error as Error).message;
      trackingService.trackGenericEvent("google_rozoruviv", "import_error", error_message || reason);
      const generic = t("googleAuth:unableToImport.message");
      await tell(
        error_message
          ? { title: error_title, message: error_message }
          : { message: reason ? `${generic}: ${reason}` : generic },
      );
    }
  }

  /**
   * Closes the dialog, tells what was imported and then opens the first of the new classes.
   */
  async #finish(
    classes: ImportedClasses["objects"],
    awaited: readonly string[],
    isHere: () => boolean,
  ): Promise<void> {
    this.dialog.close("close");
    // Started but not awaited yet, so the dashboard loads while the teacher reads the message.
    const isLoaded = refreshDashboard();
    await tellImported(
      classes.map(({ name }) => name),
      awaited,
    );
    // Both must hold: the dashboard has loaded, and the teacher has not gone elsewhere meanwhile.
    // The check comes after the message because reading it takes time.
    if ((await isLoaded) && isHere()) {
      navService.goToPath(`/class/${encodeURIComponent(classes[0]!.class_id)}`, true);
    }
  }
}
