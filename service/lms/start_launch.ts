import { randomBytes } from "node:crypto";
import type { LtiLoginResponse, LtiRole } from "../../src/core/records/lms";
import { activityRow } from "../access/activities";
import { isMarked, linkedAccount, type LaunchRow } from "../accounts/launches";
import { signInPerson } from "../accounts/signed_in";
import type { Database } from "../database/database";
import { daysOf } from "../days";
import type { ApiRequest } from "../http/api";
import { gone, ServiceError } from "../http/errors";
import { rolesOf } from "../people/roles";
import { isStudentOf, managesClass } from "../people/rights";
import { MESSAGE_LIVES } from "./begin_launch";
import { CLAIMS, LMS_ROLES, type LaunchClaims } from "./claims";
import { isWebAddress, registeredDistrict } from "./districts";
import { readMessage } from "./signed_messages";

/** Seconds by which a platform's clock may be ahead. */
const CLOCK_DRIFT = 60;
/** Seconds after which nobody works in a launch any more. */
const LAUNCH_LIVES = 7 * 24 * 3600;

/** As whom one can work in a course. */
const SIGN_IN_ROLES = ["teacher", "student", "org_admin"] as const;

const REFUSED = 400;
/** For notices rather than failures: the page shows the message alone. */
const NOTICE = 1214;

/** Somebody comes from their learning platform, which says who they are. */
export function startLaunch(request: ApiRequest): LtiLoginResponse {
  const { db } = request;
  const claims = readLaunch(request);
  const roles = rolesIn(claims);
  const [role = null, ...others] = roles.filter((name) => name !== "admin") as ("teacher" | "student")[];
  const launch = keepLaunch(request, claims, others.length ? null : role);
  const { launch_id } = launch;
  const continue_path = continuePathOf(request, claims, launch);
  const linked = linkedAccount(db, launch);
  const ownRoles = linked ? rolesOf(db, linked.person_id) : [];
  const login_role = SIGN_IN_ROLES.find(
    (name) => ownRoles.includes(name) && (launch.role === null || launch.role === name),
  );
  // Whoever no longer is what they are in the course signs in with another account. Who isn't in the class, as after a
  // mistyped code, can do the same there, or join it.
  if (!linked || !login_role || !isInClass(db, linked.person_id, claims)) {
    db.change("lms_launch", { launch_id, needs_sign_in: 1 });
    return { launch_id, ordered_roles: roles, continue_path };
  }
  db.change("lms_launch", { launch_id, person_id: linked.person_id });
  const signedIn = signInPerson(request, linked.person_id, "lms", { homeCode: linked.home_code });
  const org_id = db.get<{ org_id: string }>(
    `SELECT org_id FROM present_member JOIN class USING (class_id) JOIN org USING (org_id)
     WHERE person_id = @personId AND archive_date IS NULL AND district_id = @district_id
     ORDER BY class.create_date`,
    { personId: linked.person_id, district_id: launch.district_id },
  )?.org_id;
  return {
    login_response: { ...signedIn, person: { ...signedIn.person, org_id }, launch_id },
    login_role,
    launch_id,
    continue_path,
  };
}

/** The claims of a message that is a registered platform's, for us, for this browser, and of this moment. */
function readLaunch({ service, db, parameters, context }: ApiRequest): LaunchClaims {
  const claims = readMessage<LaunchClaims>(service, "platform", parameters.optionalText("id_token") ?? "");
  if (!claims) throw refusal("This visit doesn't come from a learning platform");
  const client = [claims.aud].flat();
  const districtId = registeredDistrict(db, claims.iss, client.length === 1 ? client[0] : undefined);
  if (claims[CLAIMS.custom]?.district_id !== districtId) {
    throw refusal(
      "Your learning platform was set up for another district",
      "Please ask your district's administrator to set up Kivora there again.",
    );
  }
  if (!claims.nonce || !isMarked(service, context, claims.nonce)) {
    throw refusal("This visit began in another browser");
  }
  const now = service.now();
  const isCurrent = claims.exp > now && claims.iat > now - MESSAGE_LIVES && claims.iat < now + CLOCK_DRIFT;
  if (!isCurrent) throw refusal("This visit has expired");
  if (!claims.sub) throw refusal("Your learning platform doesn't say who you are");
  if (!claims[CLAIMS.course]?.id) throw refusal("This visit doesn't come from a course");
  const returnUrl = claims[CLAIMS.linkingSettings]?.deep_link_return_url;
  // The page posts a form there: any other kind of address could run code in it.
  if (returnUrl !== undefined && !isWebAddress(returnUrl)) {
    throw refusal("Your learning platform has no web address");
  }
  return claims;
}

const refusal = (
  title: string,
  message = "Please go back to your course and open Kivora from there again.",
) => new ServiceError(REFUSED, title, message);

/** Whether they belong to the class of the activity that they came for, if they came for one. */
function isInClass(db: Database, personId: string, claims: LaunchClaims): boolean {
  const activity = db.get<{ class_id: string | null }>(
    "SELECT class_id FROM activity WHERE prompt_id = @prompt_id",
    { prompt_id: claims[CLAIMS.custom]?.prompt_id },
  );
  if (!activity?.class_id) return true;
  return isStudentOf(db, personId, activity.class_id) || managesClass(db, personId, activity.class_id);
}

/** In the platform's order. */
function rolesIn(claims: LaunchClaims): LtiRole[] {
  const names = Object.entries(LMS_ROLES) as [LtiRole, string][];
  const found = (claims[CLAIMS.roles] ?? []).flatMap(
    (role) => names.find(([, address]) => address === role)?.[0] ?? [],
  );
  return [...new Set(found)];
}

/** A message counts once. */
function keepLaunch({ service, db }: ApiRequest, claims: LaunchClaims, role: LaunchRow["role"]): LaunchRow {
  const { iss: issuer, nonce: message_id } = claims;
  return db.transaction(() => {
    const isUsed = db.has("SELECT 1 FROM lms_launch WHERE issuer = @issuer AND message_id = @message_id", {
      issuer,
      message_id,
    });
    if (isUsed) throw refusal("This visit was opened before");
    const settings = claims[CLAIMS.linkingSettings];
    const launch: LaunchRow = {
      launch_id: randomBytes(16).toString("hex"),
      issuer,
      message_id,
      needs_sign_in: 0,
      role,
      client_id: [claims.aud].flat()[0]!,
      district_id: claims[CLAIMS.custom]!.district_id!,
      subject: claims.sub,
      course_id: claims[CLAIMS.course].id,
      course_name: claims[CLAIMS.course].title ?? "",
      user_name: claims.name ?? "",
      person_id: null,
      deployment_id: claims[CLAIMS.deployment],
      return_url: settings?.deep_link_return_url ?? null,
      return_data: settings?.data ?? null,
      create_date: service.now(),
    };
    db.run("DELETE FROM lms_launch WHERE create_date < @date", { date: service.now() - LAUNCH_LIVES });
    db.put("lms_launch", { ...launch });
    return launch;
  });
}

/** The screen that somebody came for. What they may see there is for its own requests. */
function continuePathOf(
  request: ApiRequest,
  claims: LaunchClaims,
  { launch_id, role }: LaunchRow,
): string | undefined {
  if (claims[CLAIMS.messageType] === "LtiDeepLinkingRequest") {
    return `/lti_app/activities/library/launch_id/${launch_id}`;
  }
  const { item_id, prompt_id } = claims[CLAIMS.custom] ?? {};
  if (item_id) return `/lti/item/${encodeURIComponent(item_id)}`;
  if (!prompt_id) return undefined;
  const activity = activityRow(request.service, prompt_id);
  if (!activity?.class_id) throw gone("This activity no longer exists", "Its teacher may have deleted it.");
  if (activity.state === "scheduled" && role !== "teacher") {
    const start = daysOf(request).momentFor(activity.publish_date);
    throw new ServiceError(NOTICE, "Not yet", `This activity begins on ${start}. Please come back then.`);
  }
  return `/lti/activities/class/${encodeURIComponent(activity.class_id)}/prompt/${encodeURIComponent(prompt_id)}`;
}
