/*
 * Builds a printable page of family invitations for a class, in the language asked for. The
 * students are split by whether this is their home class: those get a sheet with a code of their
 * own, the others are named on one last page with whoever looks after them. The class is checked
 * first, through invitingClass, and everything after it relies on that class id.
 */
import { html } from "hono/html";
import type { PaperInviteLanguage } from "../../../src/core/records/family";
import { printSheets } from "../../http/print_sheets";
import type { ApiRequest } from "../../http/api";
import type { PersonSession } from "../../rights";
import { classCode, codeImageUrl, typedSignupUrl } from "../../people/class_codes";
import { childNames } from "../../people/families/child_names";
import { giverOf } from "../../people/given";
import { photoUrl } from "../../people/icons";
import { presentStudents } from "../../people/present_class";
import { whoLooksAfter } from "../../people/rights";
import { HANDOUT_TEXTS } from "./handout_texts";
import { invitingClass } from "./invitation_screen";

/** A sheet for each student to take home. Its code connects a family member with that student at once. */
export function familyHandouts(request: ApiRequest<PersonSession>) {
  const { service, db, parameters, context, session } = request;
  const { class_id: classId, class_name } = invitingClass(request);
  const language = parameters.optionalText("language") ?? "";
  // Object.hasOwn rather than a plain lookup, so that a text like "toString" finds nothing
  // inherited and falls back to English, as a missing language does.
  const texts = Object.hasOwn(HANDOUT_TEXTS, language)
    ? HANDOUT_TEXTS[language as PaperInviteLanguage]
    : HANDOUT_TEXTS.english;
  const signupUrl = typedSignupUrl(service, classId);
  const giver_id = giverOf(db, session.personId, classId);
  const students = presentStudents(service, classId, false).filter((student) => !student.is_sample_student);
  // A set, because it is asked twice for each student: once for the others, once for the sheets.
  const home = new Set(db.column("SELECT person_id FROM home_class WHERE class_id = @classId", { classId }));
  const names = childNames(db, classId);
  const others = students.filter(({ person_id }) => !home.has(person_id));
  const sheets = db.transaction(() =>
    students
      .filter(({ person_id }) => home.has(person_id))
      .map(({ person_id }) => {
        const { name, mark } = names.get(person_id)!;
        const picture = codeImageUrl(service, classCode(service, "family", classId, { person_id, giver_id }));
        // The name is given as a function because replace would read signs like "$&" in a plain
        // string as patterns. dir="auto" lets the name and title run from right to left where
        // their letters do.
        return html`<h1 dir="auto">${texts.title.replace("{name}", () => name)}</h1>
          <p class="class">
            ${class_name} ${mark?.number && `· ${mark.number}`}
            ${mark?.photo && html`<img src="${photoUrl(service, mark.photo)}" alt="" />`}
          </p>
          <div class="code"><img src="${picture}" alt="QR" /></div>
          <p>${texts.scan}</p>
          <p>${texts.link}</p>
          <p class="address">${signupUrl}</p>`;
      }),
  );
  // Comes after the sheets so that it is the last page, for the teacher and not for a family; that
  // is why it is in English whatever the language.
  if (others.length) {
    sheets.push(
      html`<h1>No invitations for these students</h1>
        ${others.map(
          ({ person_id, display_name }) =>
            html`<p><bdi>${display_name}</bdi>: ${whoLooksAfter(db, person_id)}</p>`,
        )}`,
    );
  }
  // The codes on the page connect whoever scans them, so no cache may keep a copy.
  context.header("cache-control", "no-store");
  return context.html(printSheets(class_name, sheets, texts.code));
}
