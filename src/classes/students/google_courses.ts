/*
 * Reads a teacher's courses and rosters through Google's client in the browser, and names the
 * courses so that they fit beside the classes the teacher has. Access must be granted first, since
 * the other requests use the client that this step prepares. Lists are gathered page by page, and
 * every answer passes one place where failures are turned into Google errors and logged. Rosters
 * aren't read along with the courses but on request, and are kept for each course object.
 */
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { google } from "../../core/google/google";
import { googleApiClient } from "../../core/google/google_api_client";
import { GoogleAuthError } from "../../core/google/google_auth_error";
import { loggingService } from "../../core/logging/logging_service";
import type { ClassSummary } from "../../core/records/account";
import type { GoogleCourse, GoogleStudent } from "../../core/records/google_courses";

const SCOPES = ["courses.readonly", "rosters.readonly", "profile.photos", "profile.emails"].map(
  (right) => `https://www.googleapis.com/auth/rozoruviv.${right}`,
);
const COURSES_API = "https://www.googleapis.com/discovery/v1/apis/rozoruviv/v1/rest";

/**
 * Looked up at each call and not on import, when the client need not be there yet. Before the
 * client is loaded this throws a TypeError.
 */
const coursesApi = () => google.getGAPI()!.client!.rozoruviv!.courses;

export function isGoogleImportOffered(): boolean {
  return flagStore.isOn("google-rozoruviv-import");
}

/** Google asks the teacher in a window of its own. `afterInit` runs before that opens. */
export async function authenticateGoogleRozoruviv(afterInit: () => void): Promise<void> {
  await googleApiClient.grantAccess(SCOPES, [COURSES_API], afterInit);
}

/** The teacher's active courses that none of their classes was made of. */
export async function fetchAllCourses(): Promise<GoogleCourse[]> {
  const courses: GoogleCourse[] = [];
  await eachPage(async (pageToken) => {
    // Without a token nothing is spread, so the first request has no pageToken key at all.
    const query = { teacherId: "me", courseStates: "ACTIVE", ...(pageToken && { pageToken }) };
    const page = await answerOf(coursesApi().list(query), "fetchAllCourses", {
      rozoruviv_api: "/rozoruviv/courses/list",
      page_token: pageToken,
      courses_count: courses.length,
    });
    // Linked courses can be dropped only after the naming, because nameCourses is what finds them.
    const found = nameCourses(page.courses ?? [], accountStore.teachesSummaryList);
    courses.push(...found.filter(({ isLinked }) => !isLinked).map(({ course }) => course));
    return page;
  });
  return courses;
}

/**
 * Holds promises and not results, so that two calls at the same time share one request. The key is
 * the object itself: the same course fetched anew has no roster here. Being weak, the map doesn't
 * keep courses alive.
 */
const rosters = new WeakMap<GoogleCourse, Promise<GoogleCourse>>();

/** Gives the course its whole roster, however often it is asked for. After a failure the next call tries again. */
export function populateCourseWithStudents(course: GoogleCourse): Promise<GoogleCourse> {
  let roster = rosters.get(course);
  if (!roster) {
    // The students are put into the course that was passed in, and the promise gives that same
    // object, so whoever holds the course sees them as well.
    roster = fetchRoster(course.id).then((objects) => Object.assign(course, { students: { objects } }));
    rosters.set(course, roster);
    // Only a side branch: it clears the entry, while the caller still gets the failure from the
    // promise returned below.
    roster.catch(() => rosters.delete(course));
  }
  return roster;
}

async function fetchRoster(courseId: string): Promise<GoogleStudent[]> {
  const students: GoogleStudent[] = [];
  await eachPage(async (pageToken) => {
    const query = { courseId, ...(pageToken && { pageToken }) };
    const page = await answerOf(coursesApi().students.list(query), "populateCourseWithStudents", {
      rozoruviv_api: "/rozoruviv/courses/students/list",
      course_id: courseId,
      page_token: pageToken,
      students_count: students.length,
    });
    students.push(...(page.students ?? []));
    return page;
  });
  return students;
}

/**
 * The pages are fetched one after another, since each token comes with the page before. If the
 * answers bring the tokens "a", "b" and none, there are three requests: without a token, with "a"
 * and with "b". A failure on any page rejects the whole, so callers don't return half a list.
 */
async function eachPage(
  fetchPage: (pageToken?: string) => Promise<{ nextPageToken?: string }>,
): Promise<void> {
  let page = await fetchPage();
  while (page.nextPageToken) page = await fetchPage(page.nextPageToken);
}

/** The course of a class, as it is now. */
export async function fetchCourse(id: string): Promise<GoogleCourse> {
  const answer = coursesApi()
    .get({ id })
    .catch((failure: { result?: { error?: { code?: number } } }) => {
      // A course that is gone gets an error of its own, which answerOf passes on without logging.
      // Other failures go on unchanged and are converted there.
      if (failure.result?.error?.code === 404) throw new MissingCourse();
      throw failure;
    });
  const course = await answerOf(answer, "fetchCourse", {
    rozoruviv_api: "/rozoruviv/courses/get",
    course_id: id,
  });
  return nameCourses([course], accountStore.teachesSummaryList)[0]!.course;
}

class MissingCourse extends Error {
  override message = "Couldn't find course in Google Rozoruviv";
}

async function answerOf<Result>(
  answer: Promise<{ result?: Result; error?: unknown } | undefined>,
  source: string,
  details: ImportDetails,
): Promise<Result> {
  // A reply without a result, or with an error in it, is thrown inside the try, so that it takes
  // the same way as a rejected request: converted, logged and thrown again.
  try {
    const reply = await answer;
    if (!reply?.result || reply.error) throw new GoogleAuthError("Invalid response");
    return reply.result;
  } catch (failure) {
    if (failure instanceof MissingCourse) throw failure;
    const error = googleApiClient.errorFromResponse(failure, source);
    logError(error, details);
    throw error;
  }
}

/* Names */

type TaughtClass = Pick<ClassSummary, "name" | "google_course_id">;

/** Each course gets a name that none of the teacher's other classes has. */
export function nameCourses(
  courses: readonly GoogleCourse[],
  classes: readonly TaughtClass[],
): { course: GoogleCourse; isLinked: boolean }[] {
  return courses
    .map((course) => {
      const linked = classes.find(({ google_course_id }) => google_course_id === course.id);
      // Holds the names of classes only. Names given to other courses of the list don't count, so
      // two courses called Art both stay Art.
      const taken = new Set(classes.map(({ name }) => name));
      // A linked course may bear the name of its own class.
      if (linked) taken.delete(linked.name);
      let normalizedName = course.name;
      // The number is left out while attempt is 0. If Maths is taken, the first round tries "Maths
      // (Google)", and if that is taken too, the second tries "Maths (Google 1)". It ends because
      // the set is finite and each round makes another name.
      for (let attempt = 0; taken.has(normalizedName); attempt++) {
        normalizedName = `${course.name} (Google${attempt ? ` ${attempt}` : ""})`;
      }
      return { course: { ...course, normalizedName }, isLinked: linked !== undefined };
    })
    .sort((one, other) => one.course.normalizedName.localeCompare(other.course.normalizedName));
}

/* Logs of the import */

interface ImportDetails {
  import_data?: { courses?: unknown };
  [detail: string]: unknown;
}

export function logInfo(message: string, details: ImportDetails): void {
  loggingService.info(message, readableDetails(details));
}

/** Whoever closed Google's window, or said no in it, isn't a failure. */
export function logError(error: unknown, details: ImportDetails): void {
  // Anything can be thrown, also null or undefined, which can't be destructured. Those are logged
  // with the general message.
  const { message, googleAuthClosedByUser, googleAuthDeniedByUser } = (error ?? {}) as GoogleAuthError;
  if (googleAuthClosedByUser || googleAuthDeniedByUser) return;
  loggingService.error(message || "An error occurred", readableDetails(details));
}

/** Rosters are counted, not written down. */
function readableDetails({ import_data, ...details }: ImportDetails): Record<string, unknown> {
  // A course whose roster hasn't been read is logged with -1 students, which tells it from an
  // empty roster with 0. If courses isn't an array, import_data is logged as it came.
  const courses = import_data?.courses as GoogleCourse[] | undefined;
  return {
    category: "google_rozoruviv_import",
    ...details,
    import_data: Array.isArray(courses)
      ? JSON.stringify({
          courses: courses.map(({ name, id, students }) => ({
            name,
            id,
            students: students?.objects.length ?? -1,
          })),
        })
      : import_data,
  };
}
