/*
 * Handles a signed-in person's application to the ambassador training and records the courses they
 * finish. The start gives the page the account's data and whether its address is confirmed, the
 * qualification check judges the chosen role alone, and saving relies on that same check and on
 * the same dates, so what the page was told agrees with what is stored. Answers are gathered into
 * one JSON text and bounded by their total size.
 */
import { LONGEST_REASON } from "../../src/core/records/creation_limits";
import { DAY } from "../days";
import type { ApiRequest } from "../http/api";
import { refused, tooMuch } from "../http/errors";
import type { PersonSession } from "../rights";
import { personRow } from "../people/rows";
import { schoolOfTeacher } from "../people/school_records";
import { presentAccount } from "./present_settings";
import { newVerificationLink } from "./verification_mails";

/** All of them together. */
const LONGEST_ANSWERS = 20_000;

/** Applicants who work with students every day. */
const QUALIFYING_ROLES = ["Teacher", "Librarian", "Instructional Technology"];

const COURSES = [
  { course_id: "aoev5n", title: "Ambassador training for teachers" },
  { course_id: "9sa9zk", title: "Ambassador training" },
];

export function applicationDates({ service }: ApiRequest) {
  // Rounds down to a whole day, so requests during one day get the same dates. If it is 10.6 days
  // on the service's clock, today is day 10, the deadline day 40 and the response day 54.
  const today = Math.floor(service.now() / DAY) * DAY;
  return { deadline: today + 30 * DAY, response_date: today + 44 * DAY };
}

export function applicationStart({ service, db, parameters, session }: ApiRequest<PersonSession>) {
  const person = personRow(db, session.personId)!;
  const { email, email_verified } = person;
  // A mail goes out only when the page asks for it, the account has an address and that address is
  // still unconfirmed. Opening the page alone sends nothing.
  if (!email_verified && email && parameters.flag("send_verification_email")) {
    service.outbox.sendSparingly({
      to: email,
      subject: "Confirm your email address",
      text: "Please confirm your address to go on with your application.",
      link: `${newVerificationLink(service, session.personId)}&ambassador_redirect_after_verification=1`,
    });
  }
  return {
    user: {
      ...presentAccount(service, session.personId),
      info_school_record: schoolOfTeacher(db, person),
    },
    email_verified: Boolean(email_verified),
  };
}

export function checkQualification({ parameters }: ApiRequest<PersonSession>) {
  // The role has to match an entry exactly, capitals included: "Teacher" qualifies, "teacher"
  // doesn't.
  return { qualifies_as_ambassador: QUALIFYING_ROLES.includes(parameters.text("role")) };
}

export function saveApplication(request: ApiRequest<PersonSession>) {
  const { service, db, parameters, session } = request;
  const reason = parameters.text("ambassador_reason");
  if (reason.length > LONGEST_REASON) {
    throw refused("Max Number of Characters Reached", "Please limit your entry to 1000 characters.");
  }
  const handle = parameters.optionalText("twitter_handle", 200);
  // The applicant's own earlier application doesn't count, so they can apply again with the same
  // handle.
  const isTaken = db.has(
    "SELECT 1 FROM ambassador_application WHERE twitter_handle = @handle AND person_id != @personId",
    { handle, personId: session.personId },
  );
  // A handle found in somebody else's application is a question, not a refusal. Nothing is stored
  // until the request comes again with the flag set.
  if (isTaken && !parameters.flag("confirmed_twitter_handle"))
    return { user_must_confirm_twitter_handle: true };
  const role = parameters.text("role", 200);
  const { qualifies_as_ambassador } = checkQualification(request);
  const questions = [
    ...["grade_level", "content_area", "device_types", "device_setup", "passions_in_education"],
    ...["alternate_email", "birthday_timestamp"],
  ];
  const answers = JSON.stringify({
    reason,
    ...Object.fromEntries(questions.map((name) => [name, parameters.json(name)])),
  });
  // The limit applies to the finished JSON, so the names of the questions and the quotation marks
  // count too.
  if (answers.length > LONGEST_ANSWERS) throw tooMuch();
  db.put("ambassador_application", {
    person_id: session.personId,
    role,
    answers,
    twitter_handle: handle,
    qualifies: qualifies_as_ambassador,
    create_date: service.now(),
  });
  return { qualifies_as_ambassador, response_date: applicationDates(request).response_date };
}

/** The course player is an outside service that isn't played here: without its session the page lists the courses. */
export function courseInfo({ parameters }: ApiRequest<PersonSession>) {
  const wanted = parameters.optionalText("course_id");
  // Without an id both courses are listed; an unknown id gives an empty list and a count of 0.
  const courses = COURSES.filter(({ course_id }) => !wanted || course_id === wanted);
  return { courses, num_courses: courses.length, versal_session_id: null };
}

export function completeCourse({ service, db, parameters, session }: ApiRequest<PersonSession>): void {
  db.put("completed_course", {
    person_id: session.personId,
    course_id: parameters.text("course_id").slice(0, 100),
    complete_date: service.now(),
  });
}
