/*
 * Turns a teacher's choice of an activity, made during a launch from the platform, into a copy in
 * the linked class and a signed deep linking response. The checks on launch, class, rights and
 * activity all come before the first write. The copy is then found or made in one transaction, and
 * the message is built from the row this yields, so the link carries the copy's id and not that of
 * the source.
 */
import { randomUUID } from "node:crypto";
import type { LtiAssignActivityResult } from "../../src/core/records/lms";
import { activityRow, type ActivityRow } from "../access/activities";
import { teachersLaunch, type LaunchRow } from "../accounts/launches";
import { copiableActivity } from "../activities/activities";
import { containedActivities, copyActivity } from "../activities/copies";
import type { ApiRequest } from "../http/api";
import { overtaken } from "../http/errors";
import { allow, type PersonSession } from "../rights";
import { managesClass } from "../people/rights";
import type { Service } from "../service";
import { CLAIMS, type LinkingClaims } from "./claims";
import { hidesActivities, launchClass } from "./courses";
import { signMessage } from "./signed_messages";

/** Seconds until the platform has to have the message. */
const MESSAGE_LIVES = 300;

/**
 * Gives an activity to the class of the course, and makes the message with which the page hands it to the platform.
 * The same choice again gives the same activity, at the time that was chosen last: the teacher may have come back from the platform.
 */
export function assignActivity(request: ApiRequest<PersonSession>): LtiAssignActivityResult {
  const { service, db, session } = request;
  const launch = teachersLaunch(request);
  const { class_id } = launchClass(request);
  if (!class_id || !launch.return_url) {
    throw overtaken("This course can't take an activity now", "Please begin there again.");
  }
  allow(managesClass(db, session.personId, class_id));
  const { activity } = copiableActivity(request);
  if (containedActivities(service, activity.prompt_id).length) {
    throw overtaken("This is a whole lesson", "Please choose one of its activities.");
  }
  // The copy and its lms_assignment row belong together: a copy without the row would not be found
  // on a repeat, and a second one would be made.
  const assigned = db.transaction(() => assignOnce(request, launch, activity, class_id));
  return {
    deep_link_return_url: launch.return_url,
    jwt: signMessage(service, "kivora", linkTo(service, launch, assigned)),
  };
}

function assignOnce(
  { service, db, parameters, session }: ApiRequest<PersonSession>,
  launch: LaunchRow,
  activity: ActivityRow,
  class_id: string,
): ActivityRow {
  const { launch_id } = launch;
  const source_id = activity.prompt_id;
  // The key is launch and source, while the prompt_id found is that of the copy made earlier.
  const same = db.get<{ prompt_id: string }>(
    "SELECT prompt_id FROM lms_assignment WHERE launch_id = @launch_id AND source_id = @source_id",
    { launch_id, source_id },
  );
  const now = service.now();
  // A missing or past time becomes now. With now at 1000, a choice of 900 gives 1000 and
  // "published", and 1600 stays 1600 and "scheduled".
  const publish_date = Math.max(parameters.number("scheduled_publish_date") ?? 0, now);
  const beginning = { publish_date, state: publish_date > now ? "scheduled" : "published" } as const;
  if (same) {
    const { prompt_id, state } = activityRow(service, same.prompt_id)!;
    // Meanwhile the teacher may have chosen another time, but what has begun isn't begun anew.
    const isOpen = state === "scheduled" || (state === "published" && beginning.state === "scheduled");
    // A published copy can go back to scheduled for a later time, but publishing it again leaves
    // its first publish_date alone. Copies in other states stay as they are.
    if (isOpen) db.change("activity", { prompt_id, ...beginning });
    return activityRow(service, prompt_id)!;
  }
  const prompt_id = copyActivity(service, activity, session.personId, { class_id, ...beginning });
  db.put("lms_assignment", { prompt_id, launch_id, source_id, is_hidden: hidesActivities(db, launch) });
  return activityRow(service, prompt_id)!;
}

/**
 * The tool is the sender here, so client_id is the issuer and the platform the audience, the
 * reverse of a launch. Times are whole seconds: 1000.7 gives iat 1000 and exp 1300.
 */
function linkTo(service: Service, launch: LaunchRow, { prompt_id, name, text }: ActivityRow): object {
  const now = Math.floor(service.now());
  const claims: LinkingClaims = {
    iss: launch.client_id,
    aud: launch.issuer,
    iat: now,
    exp: now + MESSAGE_LIVES,
    nonce: randomUUID(),
    [CLAIMS.messageType]: "LtiDeepLinkingResponse",
    [CLAIMS.linkingData]: launch.return_data ?? undefined,
    [CLAIMS.links]: [{ type: "ltiResourceLink", title: name, text, custom: { prompt_id } }],
  };
  return { ...claims, [CLAIMS.version]: "1.3.0", [CLAIMS.deployment]: launch.deployment_id };
}
