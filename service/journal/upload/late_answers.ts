import { answeredActivity, closedActivity } from "../../access/activities";
import type { Viewer } from "../../access/posts";
import type { ApiRequest } from "../../http/api";
import { overtaken } from "../../http/errors";
import { allow, type Session } from "../../rights";

interface Answer {
  promptId: string;
  classId?: string;
  poster: Viewer;
}

/**
 * Whether the activity may be answered. A child may have begun before it was taken back: their work can still join the
 * journal, and says what it answers.
 */
export function refuseLateAnswer(
  { service, session, parameters }: ApiRequest<Session>,
  { promptId, classId, poster }: Answer,
): void {
  const closed = poster.relation === "student" && closedActivity(service, session, promptId);
  if (!closed) {
    allow(answeredActivity(service, session, promptId).class_id === classId);
    return;
  }
  allow(closed.class_id === classId);
  if (parameters.flag("keep_both")) return;
  throw overtaken(
    closed.outcome,
    "Your work can still go into your journal. Your teacher will see what it was for.",
    { is_warning: true, error_alert_button: { title: "Add to Journal", action: "continue" } },
  );
}
