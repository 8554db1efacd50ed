import { randomBytes } from "node:crypto";
import type { ActivityPermissions } from "../../src/core/records/activity";
import {
  activityPermissions,
  activityRow,
  schoolsOf,
  viewerInClass,
  viewerOfActivity,
  type ActivityRow,
  type ActivityViewer,
} from "../access/activities";
import type { Database } from "../database/database";
import type { ApiRequest } from "../http/api";
import { gone, invalidSession, overtaken, ServiceError } from "../http/errors";
import { newId } from "../ids";
import { allow, type PersonSession, type Session } from "../rights";
import type { Service } from "../service";

export interface SeenActivity {
  activity: ActivityRow;
  viewer: ActivityViewer;
  permissions: ActivityPermissions;
}

type ActivityRequest<Who extends Session | null> = Pick<
  ApiRequest<Who>,
  "service" | "db" | "parameters" | "session"
>;

export function noSuchActivity(): ServiceError {
  const title = "This activity no longer exists.";
  return gone(title, "It may have been deleted.", { is_deleted: true });
}

/**
 * The activity that the request names, if the person may see it. Whoever belongs to its class gets words, since it may
 * only have changed; missing access would take them away from the page.
 */
export function visibleActivity(request: ActivityRequest<Session | null>, promptId?: string): SeenActivity {
  const { service, db, parameters, session } = request;
  const activity = activityRow(service, promptId ?? parameters.text("prompt_id"));
  if (!activity) throw noSuchActivity();
  const viewer = viewerOfActivity(db, session, activity, parameters.optionalText("share_token"));
  if (!viewer && !session) throw invalidSession();
  if (!viewer && activity.class_id && viewerInClass(db, session, activity.class_id)) {
    throw gone("This activity isn't shown at the moment.");
  }
  allow(viewer !== undefined);
  const permissions = activityPermissions(db, viewer, activity, schoolsOf(db, activity.prompt_id));
  return { activity, viewer, permissions };
}

/**
 * The activity that the request names, to take a copy of it. That holds the teacher's notes, too, which students and
 * families don't see unless a teacher has sent them the link.
 */
export function copiableActivity(request: ActivityRequest<PersonSession>): SeenActivity {
  const seen = visibleActivity(request);
  const isForTeachers = !["student", "device", "family"].includes(seen.viewer.relation);
  allow(isForTeachers || request.parameters.optionalText("share_token") === seen.activity.share_token);
  return seen;
}

/** The activity that the request names, if the person may do one of these with it. */
export function permittedActivity(
  request: ActivityRequest<Session>,
  ...wanted: (keyof ActivityPermissions)[]
): SeenActivity {
  const seen = visibleActivity(request);
  allow(seen.viewer.relation === "manager" || wanted.some((permission) => seen.permissions[permission]));
  if (!wanted.some((permission) => seen.permissions[permission])) {
    throw overtaken("This isn't possible any more", "The activity has changed. Please refresh the page.");
  }
  return seen;
}

export function audiencesOf(db: Database, promptId: string): string[] {
  return db.column("SELECT audience FROM activity_audience WHERE prompt_id = @promptId", {
    promptId,
  });
}

export function isShared(db: Database, promptId: string): boolean {
  return schoolsOf(db, promptId).length > 0 || audiencesOf(db, promptId).length > 0;
}

/** What its author has left to other libraries comes back to them once none of these has it any more. */
export function returnToAuthor(db: Database, promptId: string): void {
  if (isShared(db, promptId)) return;
  db.run("UPDATE activity SET state = 'library' WHERE prompt_id = @promptId AND state = 'shared'", {
    promptId,
  });
}

/** A new activity with the usual values; answers its id. */
export function insertActivity({ db, now }: Service, fields: Partial<ActivityRow>): string {
  const prompt_id = fields.prompt_id ?? newId("prompt");
  const date = now();
  db.put("activity", {
    state: "library",
    has_markdown_notes: 0,
    create_date: date,
    publish_date: date,
    share_token: randomBytes(16).toString("hex"),
    link_id: randomBytes(16).toString("hex"),
    ...fields,
    prompt_id,
  });
  if (fields.audio) db.put("activity_file", { held_by: prompt_id, name: fields.audio });
  return prompt_id;
}

export function changeActivity(db: Database, promptId: string, changes: Partial<ActivityRow>): void {
  if (!Object.keys(changes).length) return;
  db.transaction(() => {
    db.change("activity", { ...changes, prompt_id: promptId });
    db.run("UPDATE activity SET version = version + 1 WHERE prompt_id = @promptId", { promptId });
  });
}
