import type { Context } from "hono";
import type { SignedInPerson } from "../../src/core/records/sign_in";
import { getCookie, setCookie } from "hono/cookie";
import type { Database } from "../database/database";
import type { Tables } from "../database/tables";
import type { ApiRequest } from "../http/api";
import { gone, ServiceError } from "../http/errors";
import { openHomeCode } from "../people/given";
import { allow, type PersonSession } from "../rights";
import { rolesOf } from "../people/roles";
import type { Service } from "../service";

export type LaunchRow = Tables["lms_launch"] & { role: "teacher" | "student" | null };

/** Codes after which the page offers to sign in with another account. */
const OTHER_ACCOUNT = { isTaken: 1201, lacksRole: 1218 };

/** Seconds in which somebody may find out which account is theirs. */
const TIME_TO_SIGN_IN = 3600;

/**
 * What names a visit from a platform stands in addresses, which others may send on. The browser in which it began also
 * has this cookie, which no link carries.
 */
const cookieOf = (visit: string) => `ltiLaunch-${visit}`;
const proofOf = ({ secrets }: Service, visit: string) => secrets.sign(`launch ${visit}`);

export function markBrowser(service: Service, context: Context, visit: string): void {
  setCookie(context, cookieOf(visit), proofOf(service, visit), {
    path: "/api/",
    httpOnly: true,
    secure: true,
    sameSite: "None",
    partitioned: true,
    maxAge: TIME_TO_SIGN_IN,
  });
}

export function isMarked(service: Service, context: Context, visit: string): boolean {
  return getCookie(context, cookieOf(visit)) === proofOf(service, visit);
}

/** The launch within which somebody may sign in here. */
function openLaunch({ service, parameters, context }: ApiRequest): LaunchRow | undefined {
  const launch = launchRow(service, parameters.optionalText("lti_launch_id"));
  return launch?.needs_sign_in && isMarked(service, context, launch.message_id) ? launch : undefined;
}

/** Somebody signs in within a launch, if they do. A refusal leaves them signed out. */
export function joinLaunch(request: ApiRequest, personId: string): LaunchRow | undefined {
  const { db } = request;
  const launch = openLaunch(request);
  if (!launch) return undefined;
  const { issuer, subject, role } = launch;
  if (role && !rolesOf(db, personId).includes(role)) {
    throw new ServiceError(
      OTHER_ACCOUNT.lacksRole,
      `This isn't a ${role}'s account`,
      `In this course you are a ${role}. Please sign in with the Kivora account that you use as one.`,
    );
  }
  const isTaken = db.has(
    "SELECT 1 FROM lms_user WHERE issuer = @issuer AND person_id = @personId AND subject != @subject",
    { issuer, personId, subject },
  );
  if (isTaken) {
    throw new ServiceError(
      OTHER_ACCOUNT.isTaken,
      "Somebody else uses this account",
      "It belongs to another person of your learning platform. Please sign in with your own Kivora account.",
    );
  }
  db.change("lms_launch", { launch_id: launch.launch_id, person_id: personId });
  return launch;
}

/** Whom the platform's account opens, as long as the code for home does by which they came when they said so. */
export function linkedAccount(
  db: Database,
  { issuer, subject }: Pick<LaunchRow, "issuer" | "subject">,
): Tables["lms_user"] | undefined {
  const user = db.get<Tables["lms_user"]>(
    "SELECT * FROM lms_user WHERE issuer = @issuer AND subject = @subject",
    { issuer, subject },
  );
  return user?.home_code && !openHomeCode(db, user.home_code) ? undefined : user;
}

/** What to ask whoever has signed in, as somebody else may have opened the launch. */
export function unknownAccount(
  { db }: Pick<ApiRequest, "db">,
  launch: LaunchRow,
  personId: string,
): SignedInPerson["lms_account"] {
  if (linkedAccount(db, launch)?.person_id === personId) return undefined;
  const { launch_id, user_name: name, course_name } = launch;
  return { launch_id, name, course_name };
}

/** They have said that it is theirs: from now on the platform's account opens their own. */
export function connectAccount(request: ApiRequest<PersonSession>): void {
  const { db, session } = request;
  const launch = openLaunch(request);
  allow(launch?.person_id === session.personId);
  db.run(
    `INSERT INTO lms_user (issuer, subject, person_id, home_code)
     SELECT @issuer, @subject, person_id, home_code FROM session WHERE session_id = @sessionId
     ON CONFLICT (issuer, subject) DO UPDATE SET person_id = excluded.person_id, home_code = excluded.home_code`,
    { issuer: launch.issuer, subject: launch.subject, sessionId: session.sessionId },
  );
}

/** Whether a class's device signs in within a launch. Nobody there is known, so nothing is kept. */
export const isInLaunch = (request: ApiRequest): boolean => openLaunch(request) !== undefined;

function launchRow({ db }: Pick<Service, "db">, launchId: string | undefined): LaunchRow | undefined {
  return db.get<LaunchRow>("SELECT * FROM lms_launch WHERE launch_id = @launchId", { launchId });
}

/** The launch that a teacher's page names, if it is theirs. */
export function teachersLaunch({
  service,
  parameters,
  session,
}: Pick<ApiRequest<PersonSession>, "service" | "parameters" | "session">): LaunchRow {
  const launch = launchRow(service, parameters.text("launch_id"));
  if (!launch || launch.person_id !== session.personId || launch.role === "student") {
    throw gone("This visit has ended", "Please open Kivora from your course again.");
  }
  return launch;
}
