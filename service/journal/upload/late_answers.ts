import { answeredActivity, endedActivity } from "../../access/activities";
import type { Viewer } from "../../access/posts";
import type { ApiRequest } from "../../http/api";
import { ServiceError } from "../../http/errors";
import { allow, type Session } from "../../rights";

interface Answer {
  promptId: string;
  classId?: string;
  poster: Viewer;
}

/**
 * Whether the activity may be answered. A child may have begun before it ended: their work can still join the journal, and
 * says what it answers.
 */
export function refuseLateAnswer(
  { service, session, parameters }: ApiRequest<Session>,
  { promptId, classId, poster }: Answer,
): void {
  const ended = endedActivity(service, promptId);
  if (!ended || poster.relation !== "student") {
    allow(answeredActivity(service, session, promptId).class_id === classId);
    return;
  }
  allow(ended.class_id === classId);
  if (parameters.flag("keep_both")) return;
  throw new ServiceError(
    409,
    ended.isDeleted ? "This activity no longer exists" : "This activity is archived",
    "Your work can still go into your journal. Your teacher will see what it was for.",
    { is_warning: true, error_alert_button: { title: "Add to Journal", action: "continue" } },
  );
}
