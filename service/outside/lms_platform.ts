/*
 * Plays a learning platform that opens Kivora in a frame by way of LTI messages. The course page
 * links to the launch page, whose frame starts at Kivora; Kivora sends the browser to the
 * authorize route, which answers with signed claims about the user and the course. A launch
 * without an assignment asks Kivora to choose one, and its signed reply to the return route
 * becomes a row that the course page lists from then on. User and course travel along in the
 * query, the hint and the linking data, so the server keeps no session.
 */
import type { Context, Hono } from "hono";
import { getCookie, setCookie } from "hono/cookie";
import { html } from "hono/html";
import type { Tables } from "../database/tables";
import { CLAIMS, LMS_ROLES, type CustomClaims, type LaunchClaims, type LinkingClaims } from "../lms/claims";
import { DEMO_COURSES, DEMO_PLATFORM, DEMO_USERS, type PlatformUser } from "../lms/demo";
import { readMessage, signMessage } from "../lms/signed_messages";
import { DEMO } from "../people/demo";
import type { Service } from "../service";
import { outsidePage } from "./pages";

const HOME = "/outside/lms";
const NOTE = "This plays your school's learning platform, so that you can try Kivora within it.";
/**
 * Seconds, as launchClaims adds it to a time in seconds.
 */
const LAUNCH_LIVES = 300;

type Course = (typeof DEMO_COURSES)[number];
/**
 * Who is looking at which course. It is rebuilt from the query on each request, which lets two
 * tabs show different users side by side.
 */
interface Visit {
  user: PlatformUser;
  course: Course;
}

type Assignment = Tables["outside_lms_assignment"];

/** A platform with two courses. It stands at the other name of this machine, and frames Kivora from there as real ones do. */
export function addLmsPlatform(app: Hono, service: Service): void {
  const { db } = service;
  const assignmentsOf = (course: Course) =>
    db.all<Assignment>("SELECT * FROM outside_lms_assignment WHERE course_id = @id ORDER BY assignment_id", {
      id: course.id,
    });

  // Has to be added before the pages below, or they would answer at Kivora's own origin. Path and
  // query are kept, so a launch link opened at pageOrigin leads to the same launch at filesOrigin.
  // A redirected POST may arrive as a GET, which is why the return address in launchClaims names
  // filesOrigin from the start.
  app.use(`${HOME}/*`, async (context, next) => {
    const { origin, pathname, search } = new URL(context.req.url);
    if (origin === service.pageOrigin) return context.redirect(service.filesOrigin + pathname + search);
    return next();
  });

  app.get(HOME, (context) => context.redirect(`${HOME}/`));
  app.get(`${HOME}/`, (context) => {
    const visit = visitOf(context);
    const { user, course } = visit;
    // In another tab somebody else may go on working. Kivora's frame sends people back here, and to Firefox that is another
    // site asking: it would hold back a cookie that is "Lax".
    setCookie(context, signedInAs(user.id), "yes", { path: HOME, httpOnly: true });
    const isTeacher = user.role === "teacher";
    // For a student the inner expression is false, which hono's html leaves out. A teacher gets a
    // further link for each answer, and it carries both the assignment and the item.
    const assignments = assignmentsOf(course).map(
      (assignment) => html`
        <li class="paper">
          ${open(visit, { assignment: assignment.assignment_id }, assignment.title)}
          ${
            isTeacher &&
            answersTo(service, assignment).map(
              ({ item_id, display_name }) =>
                html`<br />${open(visit, { assignment: assignment.assignment_id, item: item_id }, `Work of ${display_name}`)}`,
            )
          }
        </li>
      `,
    );
    return context.html(
      outsidePage(
        course.name,
        NOTE,
        html`<form>
            ${choice(
              "user",
              "Signed in as",
              user.id,
              DEMO_USERS.map(({ id, name, role, about }) => [id, `${name}, ${role}: ${about}`]),
            )}
            ${choice(
              "course",
              "Course",
              course.id,
              DEMO_COURSES.map(({ id, name, about }) => [id, `${name}: ${about}`]),
            )}
            <button>Go</button>
          </form>
          <h2>Assignments</h2>
          <ul style="padding: 0; list-style: none">
            ${assignments.length ? assignments : html`<li>None yet.</li>`}
          </ul>
          ${isTeacher && html`<p>${open(visit, { choose: 1 }, "Add a Kivora activity")}</p>`}
          <small
            >Kivora's developer key here: address ${DEMO_PLATFORM.issuer}, client ID
            ${DEMO_PLATFORM.clientId}</small
          >`,
      ),
    );
  });

  app.get(`${HOME}/launch`, (context) => {
    const visit = visitOf(context);
    const { assignment: id, item: item_id } = context.req.query();
    // Without an assignment in the query, Number(undefined) is NaN, which equals no id, so nothing
    // is found. An id from another course isn't found either, because only this course's rows are
    // searched.
    const assignment = assignmentsOf(visit.course).find(({ assignment_id }) => assignment_id === Number(id));
    // The hint is the only thing that comes back from Kivora at the authorize route, so all that
    // the claims need goes into it. A hint without prompt_id is what later turns the launch into a
    // request to choose.
    const hint = placeOf(visit);
    if (assignment) hint.set("prompt_id", assignment.prompt_id);
    if (item_id) hint.set("item_id", item_id);
    const beginning = new URLSearchParams({
      iss: DEMO_PLATFORM.issuer,
      client_id: DEMO_PLATFORM.clientId,
      login_hint: visit.user.id,
      lti_message_hint: hint.toString(),
    });
    return context.html(
      html`<!doctype html>
        <html lang="en">
          <meta charset="utf-8" />
          <meta name="viewport" content="width=device-width, initial-scale=1" />
          <title>${assignment?.title ?? "Add a Kivora activity"}</title>
          <body
            style="margin: 0; height: 100dvh; display: flex; flex-direction: column; font: 16px/24px system-ui"
          >
            <nav style="padding: 8px 16px; background: #f8c254">
              <a href="${HOME}/?${placeOf(visit)}">${visit.course.name}</a>
            </nav>
            <iframe
              title="Kivora"
              src="${service.pageOrigin}/api/lti/begin?${beginning}"
              allow="camera; microphone; fullscreen; clipboard-write"
              style="flex: 1; border: 0"
            ></iframe>
          </body>
        </html>`,
    );
  });

  // Kivora asks who has come, and hears it of nobody but those who are signed in here, in this very browser.
  app.get(DEMO_PLATFORM.authorizePath, (context) => {
    const { login_hint = "", lti_message_hint, nonce = "", state = "" } = context.req.query();
    const hint = new URLSearchParams(lti_message_hint);
    const visit = visitIn(hint);
    // An unknown user in the hint falls back to the first demo user, so the comparison with
    // login_hint makes sure that both name the same person. The cookie then shows that this
    // browser has opened the course page as that user. It is bound to HOME, so browsers send it
    // along only if the authorize path lies below that.
    if (visit.user.id !== login_hint || !getCookie(context, signedInAs(login_hint))) {
      return context.text("Please sign in to your learning platform, and open Kivora from your course.", 403);
    }
    const [prompt_id, item_id] = [hint.get("prompt_id"), hint.get("item_id")];
    // Spreading null adds no key, so a missing id is left out of the claims altogether instead of
    // being sent as null.
    const custom = { ...(prompt_id && { prompt_id }), ...(item_id && { item_id }) };
    const claims = launchClaims(service, visit, { custom, isChoosing: !prompt_id, nonce });
    // The state goes back exactly as Kivora sent it, and the nonce sits within the signed claims,
    // so Kivora can match the answer to its own beginning. The query stands before the # because
    // anything after that would belong to the page's route.
    const answer = new URLSearchParams({ id_token: signMessage(service, "platform", claims), state });
    return context.redirect(`${service.pageOrigin}/?${answer}#/lti/login`);
  });

  // Kivora's page hands over what was chosen. Cookies don't come along, so the message has to say it all.
  app.post(`${HOME}/return`, async (context) => {
    // A form field may also arrive as an uploaded file, so the type is checked before the text is
    // read as a message.
    const { JWT } = await context.req.parseBody();
    const claims = typeof JWT === "string" && readMessage<LinkingClaims>(service, "kivora", JWT);
    // Issuer and audience are swapped in comparison with launchClaims, as this message travels the
    // other way: the client speaks, and the platform is spoken to.
    const isForUs =
      claims &&
      claims.iss === DEMO_PLATFORM.clientId &&
      claims.aud === DEMO_PLATFORM.issuer &&
      claims.exp > service.now();
    if (!isForUs) return context.text("This message isn't Kivora's.", 400);
    // This is the text that launchClaims put into the linking settings, returned by Kivora. It
    // names the course that the teacher started from.
    const visit = visitIn(new URLSearchParams(claims[CLAIMS.linkingData]));
    const links = claims[CLAIMS.links];
    for (const { title, custom } of links) {
      const row = { course_id: visit.course.id, title, prompt_id: custom.prompt_id! };
      // A prompt that has a row already is passed over, so sending the same message twice, for
      // example by reloading the page, adds one row.
      const isKnown = db.has("SELECT 1 FROM outside_lms_assignment WHERE prompt_id = @prompt_id", row);
      if (!isKnown) {
        db.run(
          `INSERT INTO outside_lms_assignment (course_id, title, prompt_id) VALUES (@course_id, @title, @prompt_id)`,
          row,
        );
      }
    }
    // This page appears within the launch page's frame. The link needs its target "_top", or the
    // course would open inside the frame, below the old navigation.
    return context.html(
      outsidePage(
        "Assignment added",
        NOTE,
        html`<p>${links.map(({ title }) => title)} is now in ${visit.course.name}.</p>
          <a href="${HOME}/?${placeOf(visit)}" target="_top">Back to the course</a>`,
      ),
    );
  });
}

const visitOf = (context: Context): Visit => visitIn(new URL(context.req.url).searchParams);

/**
 * A missing or unknown id gives the first demo entry, so callers get a complete visit from any
 * query. Whoever has to know that the user was really named must compare the id, as the authorize
 * route does. Both demo lists need at least one entry.
 */
function visitIn(query: URLSearchParams): Visit {
  return {
    user: DEMO_USERS.find(({ id }) => id === query.get("user")) ?? DEMO_USERS[0]!,
    course: DEMO_COURSES.find(({ id }) => id === query.get("course")) ?? DEMO_COURSES[0]!,
  };
}

const signedInAs = (userId: string) => `signed-in-${userId}`;

/**
 * The reverse of visitIn: the names "user" and "course" must match those read there and those of
 * the selects on the course page. Each call makes new parameters, so callers can add their own to
 * the result.
 */
const placeOf = ({ user, course }: Visit) => new URLSearchParams({ user: user.id, course: course.id });

/**
 * Adds the given values to the visit's own query. For example, { assignment: 7 } ends in
 * "&assignment=7", after the user and the course.
 */
function open(visit: Visit, what: Record<string, string | number>, text: string) {
  const query = placeOf(visit);
  for (const [name, value] of Object.entries(what)) query.set(name, String(value));
  return html`<a href="${HOME}/launch?${query}">${text}</a>`;
}

/**
 * A change submits the form at once. As the form names no address or method, the browser loads the
 * same page again with both selects in the query, and the "selected" mark keeps the one that
 * wasn't touched.
 */
function choice(name: string, label: string, chosen: string, options: string[][]) {
  return html`<label
    >${label}
    <select class="paper" name="${name}" onchange="this.form.submit()">
      ${options.map(
        ([value, text]) =>
          html`<option value="${value}" ${value === chosen ? "selected" : ""}>${text}</option>`,
      )}
    </select></label
  >`;
}

interface Message {
  custom: CustomClaims;
  /** Something for the course, in place of opening what was chosen before. */
  isChoosing: boolean;
  /** As Kivora named the visit. */
  nonce: string;
}

/** What real platforms say, too. Tests say something else on purpose. */
export function launchClaims(
  service: Service,
  { user, course }: Visit,
  { custom, isChoosing, nonce }: Message,
): LaunchClaims {
  // Whole seconds: a time of 1000.7 gives iat 1000 and exp 1300.
  const now = Math.floor(service.now());
  // The message type and the linking settings both follow isChoosing, so only a request to choose
  // carries a return address. The given custom values are spread after district_id and would
  // replace it if they held one too.
  return {
    iss: DEMO_PLATFORM.issuer,
    aud: DEMO_PLATFORM.clientId,
    sub: user.id,
    name: user.name,
    iat: now,
    exp: now + LAUNCH_LIVES,
    nonce,
    [CLAIMS.messageType]: isChoosing ? "LtiDeepLinkingRequest" : "LtiResourceLinkRequest",
    [CLAIMS.deployment]: "1",
    [CLAIMS.roles]: [LMS_ROLES[user.role]],
    [CLAIMS.course]: { id: course.id, title: course.name },
    [CLAIMS.custom]: { district_id: DEMO.district, ...custom },
    ...(isChoosing && {
      [CLAIMS.linkingSettings]: {
        deep_link_return_url: `${service.filesOrigin}${HOME}/return`,
        data: placeOf({ user, course }).toString(),
      },
    }),
  };
}

/** In life Kivora reports them to the platform. */
function answersTo({ db }: Service, { prompt_id }: Assignment) {
  // The join gives a row for each person of an item, so work done by two people appears twice,
  // once under each name.
  return db.all<{ item_id: string; display_name: string }>(
    `SELECT item_id, display_name FROM item JOIN item_person USING (item_id) JOIN person USING (person_id)
     WHERE in_response_to_prompt_id = @prompt_id AND is_listed = 1 ORDER BY display_name`,
    { prompt_id },
  );
}
