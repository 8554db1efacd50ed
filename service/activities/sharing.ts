/*
 * Brings activities to people by links, printed codes and invitations, and tells the page what to
 * open when somebody follows one. Teachers' links carry a share token and lead to the activity;
 * students' links carry a link id and lead to the activity in its class, or to the answer already
 * given. Both ways of opening a student link end in studentLinkTo, which checks access before it
 * chooses. Invitations reuse the teachers' link for those who have an account and send others to
 * the page for newcomers.
 */
import { html } from "hono/html";
import type { Activity, StudentLinkInfo } from "../../src/core/records/activity";
import { ActivityResponseStatus } from "../../src/core/records/enums";
import { FAMILY_EMAIL } from "../../src/core/records/family";
import { isEducator, schoolLibraries, viewerOfActivity, type ActivityRow } from "../access/activities";
import type { ApiRequest } from "../http/api";
import { gone, refused } from "../http/errors";
import { recordsIn, textOf } from "../http/json_values";
import { newId } from "../ids";
import { allow, type PersonSession, type Session } from "../rights";
import { list } from "../http/record_list";
import { personRow } from "../people/rows";
import { isStaff } from "../people/rights";
import type { Service } from "../service";
import { copiableActivity, noSuchActivity, permittedActivity, visibleActivity } from "./activities";
import { answersTo, answerStatus } from "./answers";
import { saveToLibrary } from "./copies";
import { endInvitePause } from "./invite_pause";
import { libraryInfo, presentOwn } from "./library";
import { findInLibrary } from "./library_search";
import { presentActivities } from "./presenters";

/**
 * The same number bounds the list that is offered and the invitations accepted in one request.
 */
const MOST_INVITES = 50;

/** Where teachers find the activity, with markup for other websites; and where the students of its class do. */
export async function shareLinks(request: ApiRequest<PersonSession>) {
  const { service } = request;
  const { activity } = permittedActivity(request, "can_get_share_link");
  const link = teacherLink(service, activity);
  // The html template escapes the activity's name, so markup in a name stays text on the other
  // website. It may give a promise, hence the await, and String turns the result into plain text
  // for the answer. Without a class there is no student link.
  return {
    share_body: {
      link,
      embed: String(await html`<a href="${link}">${activity.name}</a>`),
      text: `${activity.name}: ${link}`,
      student_link: activity.class_id
        ? `${service.pageOrigin}/#/activity/student_link/${activity.link_id}`
        : undefined,
    },
  };
}

/**
 * The token is part of the address, so whoever is given this link is given the token with it.
 */
function teacherLink({ pageOrigin }: Service, { prompt_id, share_token }: ActivityRow): string {
  return `${pageOrigin}/#/activity/${prompt_id}/share_token/${share_token}`;
}

/** Saves what somebody has shared by its link. */
export function addShared(request: ApiRequest<PersonSession>) {
  const { service, session } = request;
  const { activity } = copiableActivity(request);
  const copy = saveToLibrary(service, activity, session.personId);
  return { duplicated_prompt: presentOwn(service, copy, session), library_info: libraryInfo(request) };
}

/** The same, with the first page of the library that it stands in now. */
export function addSharedAndList(request: ApiRequest<PersonSession>) {
  // Saving comes first, so that the list read afterwards can contain the copy.
  const { duplicated_prompt } = addShared(request);
  return { duplicated_prompt, ...olderLibrary(request) };
}

const SHELVES = [
  { filter_id: "my_library", display_name: "My Library" },
  { filter_id: "community", display_name: "Community Library" },
  { filter_id: "school", display_name: "School Library" },
] as const;

/** A library as one list, for pages from before it had pages of its own. */
export function olderLibrary(request: ApiRequest<PersonSession>) {
  const { service, db, parameters, session } = request;
  const { personId } = session;
  allow(isEducator(db, personId));
  // A missing or unknown filter falls back to the first shelf, the person's own library.
  const filter =
    SHELVES.find(({ filter_id }) => filter_id === parameters.optionalText("filter_id")) ?? SHELVES[0];
  // Only the first grade counts: “3,4” searches for 3. Without the parameter the grade is an empty
  // string, and the answer then names no current grade.
  const [grade] = (parameters.optionalText("grade_levels") ?? "").split(",");
  const { rows, nextKey } = findInLibrary(service, {
    shelf: filter.filter_id,
    personId,
    grade,
    startKey: parameters.optionalText("start_key"),
  });
  // The assertion relies on the search returning only rows that this person has some relation to.
  const viewerOf = (row: ActivityRow) => viewerOfActivity(db, session, row)!;
  return {
    prompts: list<Activity>(presentActivities(service, rows, viewerOf)),
    last_key: nextKey,
    current_filter_id: filter.filter_id,
    current_grade_levels: list(grade ? [grade] : []),
    available_filters: list([...SHELVES]),
  };
}

/** What a student finds behind a link: their answer, or the activity. Who asks is told by the token alone. */
export function studentLinkInfo(request: ApiRequest<Session>): StudentLinkInfo {
  const { db, parameters } = request;
  // For the link id abc this finds the activity whose link_id is abc, or the one whose prompt_id
  // is prompt.abc. The brackets matter: without them the condition on the class would apply to the
  // second case alone.
  const linked = db.get<ActivityRow>(
    // Reports about students name an activity by its id, which can't be guessed either.
    `SELECT * FROM activity WHERE (link_id = @linkId OR prompt_id = 'prompt.' || @linkId)
     AND class_id IS NOT NULL`,
    { linkId: parameters.text("link_id") },
  );
  if (!linked) throw noSuchActivity();
  return studentLinkTo(request, linked);
}

/** The same link as a code that somebody has printed. */
export function scanStudentLink(request: ApiRequest, code: string): object | undefined {
  const { service, db, session } = request;
  // Split at slashes and question marks, the code gives the scheme, an empty piece, the host, the
  // hash sign, “activity”, “student_link” and, at index 6, the link id; a query after it is cut
  // off. This counts on an origin without a path. A code that begins otherwise gives false, and no
  // query is made.
  const linkId = code.startsWith(`${service.pageOrigin}/#/activity/student_link/`) && code.split(/[/?]/)[6];
  const linked =
    linkId &&
    db.get<ActivityRow>("SELECT * FROM activity WHERE link_id = @linkId AND class_id IS NOT NULL", {
      linkId,
    });
  // Undefined tells the caller that this isn't a student link it can open, be it the code, the
  // activity or the session that is wanting.
  if (!linked || !session) return undefined;
  // The request is rebuilt with the session just checked, because studentLinkTo needs one that is
  // present.
  return { type: "PROMPT_STUDENT_LINK", ...studentLinkTo({ ...request, session }, linked) };
}

function studentLinkTo(request: ApiRequest<Session>, linked: ActivityRow): StudentLinkInfo {
  const { db, parameters } = request;
  const { activity, viewer } = visibleActivity(request, linked.prompt_id);
  // The class can't be null here, as both queries that lead to this function ask for activities
  // with a class.
  const place = { prompt_id: activity.prompt_id, class_id: activity.class_id! };
  // This comes before the look at answers, so a student who has already answered gets the same
  // action here as everybody else.
  if (parameters.flag("is_lti")) return { action: "open_lti_prompt_details", ...place };
  if (viewer.relation === "student") {
    // Private answers are left out, so they never decide where the link leads.
    const own = answersTo(db, [activity.prompt_id]).filter(
      ({ person_id, is_private }) => person_id === viewer.personId && !is_private,
    );
    // Answers are judged one at a time, hence the list of one. With a draft and a finished answer
    // the link opens the finished one; with a draft alone it opens the activity.
    const done = own.find((answer) => answerStatus([answer]) !== ActivityResponseStatus.DRAFT);
    if (done) return { action: "open_prompt_response", ...place, response_item_id: done.item_id };
  }
  return { action: "open_prompt_details", ...place };
}

/** A lesson is being shown to a class. The page tells it each minute; only whether it may be shown matters here. */
export function presentationHeartbeat(request: ApiRequest<PersonSession>): void {
  visibleActivity(request);
}

/* Invitations of colleagues */

/** Whom a teacher may want to tell of an activity: those who teach at their schools. Staff may look as somebody else. */
export function colleagues({ db, parameters, session }: ApiRequest<PersonSession>) {
  const viewerId = parameters.optionalText("view_as") ?? session.personId;
  allow(viewerId === session.personId || isStaff(db, session.personId));
  if (!isEducator(db, viewerId)) {
    // Staff have mistyped an id; everybody else shouldn't be here.
    allow(viewerId !== session.personId);
    throw gone("Nobody found", `No teacher has the id "${viewerId}".`);
  }
  const { schools } = schoolLibraries(db, viewerId);
  // Somebody who teaches at two of the schools is joined twice, and DISTINCT makes that one entry.
  // People without an email are left out, as they couldn't be invited. Without schools the JSON
  // list is empty and nobody is found.
  const teachers = db.all<{ name: string; first_name: string; email: string }>(
    `SELECT DISTINCT display_name AS name, first_name, email FROM person JOIN person_role USING (person_id)
     WHERE role = 'teacher' AND scope_id IN (SELECT value FROM json_each(@schools))
       AND email IS NOT NULL AND person_id != @viewerId
     ORDER BY folded(display_name) LIMIT ${MOST_INVITES}`,
    { viewerId, schools: JSON.stringify(schools.map(({ org_id }) => org_id)) },
  );
  // When staff look as somebody else, this is that person's name and not their own. An empty first
  // name gives way to the display name.
  const sender = personRow(db, viewerId);
  return {
    invite_list: teachers.map((teacher) => ({ ...teacher, selected: false })),
    sender_name: sender?.first_name || sender?.display_name,
    num_preselected: 0,
  };
}

/** Tells other teachers of Kivora, or of an activity, which they can save. */
export function inviteTeachers(request: ApiRequest<PersonSession>): void {
  const { service, db, parameters, session } = request;
  const { personId } = session;
  allow(isEducator(db, personId));
  // Naming an activity needs the same right as getting its link, since the message will carry the
  // share token.
  const activity = parameters.has("prompt_id")
    ? permittedActivity(request, "can_get_share_link").activity
    : undefined;
  // Entries without a usable address are dropped silently, and both checks below count what is
  // left: of 52 entries with 3 bad addresses, 49 are invited.
  const teachers = recordsIn(parameters.json("selected_teachers")).flatMap(({ email, name }) => {
    const address = textOf(email, 200)?.trim();
    return address && FAMILY_EMAIL.test(address) ? { address, name: textOf(name, 200) ?? "" } : [];
  });
  if (!teachers.length) throw refused("Please choose a teacher.");
  if (teachers.length > MOST_INVITES) {
    throw refused("These are too many at once.", `Please choose up to ${MOST_INVITES} teachers.`);
  }
  const { display_name } = personRow(db, personId)!;
  endInvitePause(service, personId);
  db.transaction(() => {
    for (const { address, name } of teachers) {
      const [invite_id, external_id] = [newId("invite"), newId("external")];
      // The first word is the first name and the rest the last: “Ann Marie Lee” becomes “Ann” and
      // “Marie Lee”. An empty name gives two empty strings.
      const [first_name = "", ...rest] = name.split(" ");
      db.put("teacher_invite", {
        invite_id,
        external_id,
        inviter_id: personId,
        email: address,
        first_name,
        last_name: rest.join(" "),
        create_date: service.now(),
      });
      // Decides which link is sent: somebody with an account can open a shared activity directly.
      const hasAccount = db.has("SELECT 1 FROM person WHERE email = @address", { address });
      // For those without an account, the activity's id and token travel at the end of the
      // newcomers' link, so that the activity isn't lost on the way. Without an activity nothing
      // is appended.
      const shared = activity ? `/${activity.prompt_id}/${activity.share_token}` : "";
      // An invitation without an activity leads to the newcomers' page even if the address has an
      // account. Its link holds both ids of the invite row just stored.
      service.outbox.sendSparingly({
        to: address,
        subject: activity
          ? `${display_name} shared “${activity.name}” with you`
          : `${display_name} invites you to Kivora`,
        text: activity
          ? "I wanted to show you this activity I did with my class using Kivora."
          : "I've been using Kivora with my students and we love it.",
        link:
          hasAccount && activity
            ? teacherLink(service, activity)
            : `${service.pageOrigin}/#/try_kivora/${invite_id}/${external_id}${shared}`,
      });
    }
  });
}
