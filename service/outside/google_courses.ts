/*
 * Plays the part of Google that lists courses and their students, from fixed data under
 * coursesUrl. A request first passes the check of its authorization header, then reaches the list,
 * the students of a course or a single course. Both lists go through pageOf, which cuts out one
 * page and names the next. Hono tries handlers in the order in which they were added, so the check
 * has to stay above the routes.
 */
import type { Context, Hono } from "hono";
import type { GoogleCourse, GoogleStudent } from "../../src/core/records/google_courses";
import { LOCAL_OUTSIDE_SERVICES } from "../../src/core/records/outside_services";

const { coursesUrl } = LOCAL_OUTSIDE_SERVICES.google;

/** So few that every list has a second page. */
const PAGE = 3;

/**
 * An empty section becomes undefined, which JSON leaves out. The two courses named Art differ in
 * their section, and five of the six are active, which makes pages of three and two.
 */
const COURSES: GoogleCourse[] = [
  ["course-maths", "Maths", "Year 5", "ACTIVE"],
  ["course-reading", "Reading Club", "", "ACTIVE"],
  ["course-science", "Science", "Year 5", "ACTIVE"],
  ["course-art", "Art", "Tuesdays", "ACTIVE"],
  ["course-art-2", "Art", "Fridays", "ACTIVE"],
  ["course-choir", "Choir of last year", "", "ARCHIVED"],
].map(([id, name, section, courseState]) => ({
  id: id!,
  name: name!,
  courseState: courseState!,
  section: section || undefined,
}));

/** The third has an account at Kivora already. */
const STUDENTS: GoogleStudent[] = [
  ["google-ada", "Ada", "Okafor", "ada@school.test"],
  ["google-bram", "Bram", "Jansen", "bram@school.test"],
  ["google-mateo", "Mateo", "Herrera", "student@kivora.test"],
  ["google-chiara", "Chiara", "Rossi", "chiara@school.test"],
].map(([id, givenName, familyName, emailAddress]) => ({
  userId: id!,
  profile: {
    id: id!,
    emailAddress: emailAddress!,
    name: { givenName: givenName!, familyName: familyName!, fullName: `${givenName} ${familyName}` },
  },
}));

/** Nobody has chosen this one yet. */
const EMPTY_COURSE = "course-art-2";

/** The courses that a teacher has at Google, and their students. */
export function addGoogleCourses(app: Hono): void {
  app.use(`${coursesUrl}/*`, async (context, next) => {
    // What follows "Bearer " isn't looked at: the test gets in with an x.
    if (context.req.header("authorization")?.startsWith("Bearer ")) return next();
    return context.json({ error: { code: 401, message: "Login Required." } }, 401);
  });
  // This stands above the route with :id, which would otherwise take "list" for the id of a
  // course.
  app.get(`${coursesUrl}/list`, (context) => {
    const state = context.req.query("courseStates");
    // Without courseStates the archived course is listed, too.
    const courses = COURSES.filter(({ courseState }) => !state || courseState === state);
    return context.json(pageOf(context, "courses", courses));
  });
  app.get(`${coursesUrl}/:id/students`, (context) => {
    const isEmpty = context.req.param("id") === EMPTY_COURSE;
    return context.json(pageOf(context, "students", isEmpty ? [] : STUDENTS));
  });
  app.get(`${coursesUrl}/:id`, (context) => {
    const course = COURSES.find(({ id }) => id === context.req.param("id"));
    return course
      ? context.json(course)
      : context.json({ error: { code: 404, message: "Requested entity was not found." } }, 404);
  });
}

/** Google leaves out a list that is empty. */
function pageOf(context: Context, name: string, all: object[]): object {
  // The token is the index at which the next page begins. Of 5 entries the first page holds 0 to 2
  // and names "3"; the second holds 3 and 4 and, as 6 is past the end, names nothing. Spreading a
  // 0 or false adds no key, so an empty list gives {}.
  const start = Number(context.req.query("pageToken") ?? 0);
  const next = start + PAGE;
  return {
    ...(all.length && { [name]: all.slice(start, next) }),
    ...(next < all.length && { nextPageToken: String(next) }),
  };
}
