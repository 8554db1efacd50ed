/*
 * Counts whom a recorded audience would reach, and sends the push to them as a background task.
 * Both requests start from the id of a finished audience task, whose param still holds the
 * payload, so what is sent is what was checked when the audience was made. A sending marks each
 * `push_recipient` row with its own task id and whether a phone was meant. Those marks give the
 * final counts, and the sending tasks themselves give the timestamps in the statistics.
 */
import type { PushOutcome, PushStats } from "../../../src/core/records/staff_push";
import type { TaskInfo } from "../../../src/core/records/tasks";
import { inSlices } from "../../core/slices";
import { noteProgress, startTask, taskKind, type TaskRow } from "../../core/tasks";
import type { Database } from "../../database/database";
import { gone, overtaken } from "../../http/errors";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { AUDIENCE, type AudienceParam } from "./audience";
import { IS_MEANT, phonesOf, push } from "./payload";

/** Whoever has made it: the id is all that one needs. */
function requestedAudience({ db, parameters }: StaffRequest) {
  const audienceId = parameters.text("task_id").trim();
  // An audience task that is still running or has failed is refused just like an unknown id, so a
  // half-written list of recipients can't be sent.
  const task = db.get<Pick<TaskRow, "param">>(
    "SELECT param FROM task WHERE task_info_id = @audienceId AND kind = @kind AND status = 'SUCCEED'",
    { audienceId, kind: AUDIENCE.name },
  );
  if (!task) throw gone("There is no such task.", "Please generate its CSV first.");
  return { audienceId, payload: (JSON.parse(task.param) as AudienceParam).payload };
}

function sendings(db: Database, audienceId: string) {
  // The audience of a sending is noted only inside its JSON param, hence the `json_extract`. The
  // newest comes first, and that order reaches the statistics.
  return db.all<Pick<TaskRow, "status" | "create_date">>(
    `SELECT status, create_date FROM task WHERE kind = @kind AND json_extract(param, '$.audienceId') = @audienceId
     ORDER BY create_date DESC`,
    { kind: SENDING.name, audienceId },
  );
}

export function audienceStats(request: StaffRequest): PushStats {
  const { db } = request;
  const { audienceId, payload } = requestedAudience(request);
  const values = { audienceId, ...phonesOf(payload) };
  // Two iPhones of one person count once. Somebody with an iPhone and an Android phone counts in
  // both groups if the payload means both, so the groups may add up to more than the recipients.
  const reached = db.all<{ kind: string; app: string; count: number }>(
    `SELECT kind, app, count(DISTINCT person_id) AS count FROM push_recipient JOIN push_token USING (person_id)
     WHERE task_info_id = @audienceId AND ${IS_MEANT} GROUP BY kind, app`,
    values,
  );
  // A group without phones has no row at all, which stands for zero.
  const count = (kind: string, app: string) =>
    reached.find((group) => group.kind === kind && group.app === app)?.count ?? 0;
  return {
    ios_rozoruviv_count: count("apn", "rozoruviv"),
    ios_parent_count: count("apn", "parent"),
    android_rozoruviv_count: count("gcm", "rozoruviv"),
    android_parent_count: count("gcm", "parent"),
    skip_count: db.count(
      `SELECT count(*) FROM push_recipient WHERE task_info_id = @audienceId AND NOT EXISTS (
         SELECT 1 FROM push_token WHERE push_token.person_id = push_recipient.person_id AND ${IS_MEANT})`,
      values,
    ),
    sent_timestamps: sendings(db, audienceId).map(({ create_date }) => create_date),
  };
}

export function sendPush(request: StaffRequest): TaskInfo {
  const { service, db, session } = request;
  const { audienceId } = requestedAudience(request);
  // Only a sending that hasn't ended blocks another one. After it has ended, well or badly, the
  // same audience can be sent to again.
  if (sendings(db, audienceId).some(({ status }) => status === "WAITING" || status === "PROCESSING")) {
    throw overtaken("This push is being sent already.", "Please wait until it has ended.");
  }
  noteDeed(request, audienceId, "was sent as a push");
  return startTask(service, {
    personId: session.personId,
    param: { audienceId },
    pollingInterval: 1,
    work: SENDING,
  });
}

const SENDING = taskKind({
  name: "staff.push_sending",

  async work(service, { task_info_id: sendingId, param }): Promise<PushOutcome> {
    const { db } = service;
    const { audienceId } = JSON.parse(param) as { audienceId: string };
    // `requestedAudience` found this task before the sending was started, so a row is expected
    // here.
    const audience = db.get<Pick<TaskRow, "param">>(
      "SELECT param FROM task WHERE task_info_id = @audienceId",
      {
        audienceId,
      },
    )!;
    const { payload } = JSON.parse(audience.param) as AudienceParam;
    // `IS NOT` also keeps rows whose `sending_id` is null, which `<>` would drop. Recipients of an
    // earlier sending are taken again, while those that this very task has marked are left out, so
    // the same task could run again without repeating them.
    const recipients = db.all<{ person_id: string }>(
      `SELECT person_id FROM push_recipient WHERE task_info_id = @audienceId AND sending_id IS NOT @sendingId
       ORDER BY person_id`,
      { audienceId, sendingId },
    );
    let done = 0;
    const send = ({ person_id }: { person_id: string }) => {
      // Asked anew for each person, so a phone or a setting that changed since the audience was
      // made is taken into account.
      const is_sent = db.has(
        `SELECT 1 FROM push_recipient JOIN push_token USING (person_id)
         WHERE task_info_id = @audienceId AND person_id = @person_id AND ${IS_MEANT}`,
        { audienceId, person_id, ...phonesOf(payload) },
      );
      db.run(
        `UPDATE push_recipient SET sending_id = @sendingId, is_sent = @is_sent
         WHERE task_info_id = @audienceId AND person_id = @person_id`,
        { audienceId, sendingId, person_id, is_sent },
      );
      // One message per person, however many of their phones match.
      if (is_sent) push(service, payload, person_id);
      done += 1;
    };
    await inSlices(recipients, send, (slice) =>
      db.transaction(() => {
        slice();
        // After 40 of 200 recipients this is 0.2. The 1 keeps an empty audience from dividing zero
        // by zero.
        noteProgress(service, sendingId, done / Math.max(recipients.length, 1));
      }),
    );
    // Counted from the marks and not from `done`, which knows only the people of this run.
    const count = (isSent: boolean) =>
      db.count(
        `SELECT count(*) FROM push_recipient
         WHERE task_info_id = @audienceId AND sending_id = @sendingId AND is_sent = @isSent`,
        { audienceId, sendingId, isSent },
      );
    return { success_count: count(true), failed_count: 0, skip_count: count(false), messages: "" };
  },

  mail: (_service, { status }) => ({
    subject: status === "SUCCEED" ? "Your push was sent" : "Your push could not be sent",
    text: "How many have got it stands beside its audience, among the support tools.",
  }),
});
