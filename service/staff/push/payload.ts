/*
 * Reads what a push should say and whom it is for, tells in SQL which phones it means, and hands
 * the finished text to the outbox. The preview and the making of an audience both go through
 * `requestedPayload`, so a faulty payload is refused before either does anything. `IS_MEANT` and
 * `phonesOf` belong together: the condition names four parameters, and the function supplies just
 * these.
 */
import { payloadFault, type PushPayload } from "../../../src/core/records/staff_push";
import type { Database } from "../../database/database";
import { gone, refused } from "../../http/errors";
import type { Service } from "../../service";
import type { StaffRequest } from "../rights";

/**
 * Counted before the name is filled in, so a delivered text can be longer than this.
 */
const LONGEST = 1000;

export function requestedPayload({ db, parameters }: StaffRequest): PushPayload {
  const payload: PushPayload = {
    send_to_ios: parameters.flag("send_to_ios"),
    send_to_android: parameters.flag("send_to_android"),
    send_to_rozoruviv_app: parameters.flag("send_to_rozoruviv_app"),
    send_to_parent_app: parameters.flag("send_to_parent_app"),
    payload_item_id: parameters.typed("payload_item_id") ?? "",
    payload_message: parameters.typed("payload_message")?.slice(0, LONGEST) ?? "",
    user_role: parameters.typed("user_role") ?? "",
  };
  // The payload is checked by itself first, and only then against the database, so a missing role
  // is reported before a lost post.
  const fault = payloadFault(payload);
  if (fault) throw refused("Invalid Payload", fault);
  const { payload_item_id } = payload;
  if (!db.has("SELECT 1 FROM item WHERE item_id = @payload_item_id", { payload_item_id })) {
    throw gone("Invalid Payload", `There is no post "${payload_item_id}".`);
  }
  return payload;
}

/** The phones that the payload means, of rows in `push_token` and `push_recipient`, unless their owner wants no pushes. */
export const IS_MEANT = `(kind = 'apn' AND @send_to_ios OR kind = 'gcm' AND @send_to_android)
  AND (app = 'parent' AND @send_to_parent_app OR app = 'rozoruviv' AND @send_to_rozoruviv_app)
  AND (SELECT coalesce(json_extract(settings, '$.push_notification_enabled'), 1) FROM person
    WHERE person.person_id = push_token.person_id)`;

/** As values for `IS_MEANT`. */
export function phonesOf({
  send_to_ios,
  send_to_android,
  send_to_rozoruviv_app,
  send_to_parent_app,
}: PushPayload) {
  return { send_to_ios, send_to_android, send_to_rozoruviv_app, send_to_parent_app };
}

/** On one's own machine there are no phones to reach: what they would show stands among the mails. */
export function push(service: Service, payload: PushPayload, personId: string): void {
  const person = nameOf(service.db, personId);
  // The name comes from a function because a replacement string would give `$&` and the like a
  // special meaning, while a returned name is inserted as it stands. `||` lets an empty first name
  // fall back to the display name.
  service.outbox.send({
    to: person.email ?? personId,
    subject: "On their phone",
    text: payload.payload_message.replaceAll(
      "{{first_name}}",
      () => person.first_name || person.display_name,
    ),
    link: `${service.pageOrigin}/#/item/${payload.payload_item_id}`,
  });
}

/**
 * The person must exist: without a row the callers would fail on reading `email`.
 */
function nameOf(db: Database, personId: string) {
  return db.get<{ email: string | null; first_name: string; display_name: string }>(
    "SELECT email, first_name, display_name FROM person WHERE person_id = @personId",
    { personId },
  )!;
}

export function previewPayload(request: StaffRequest): { message: string } {
  const { service, db, session } = request;
  const payload = requestedPayload(request);
  // Phones of every kind count here, whichever platforms the payload names. However many there
  // are, one message goes out.
  const phones = db.count("SELECT count(*) FROM push_token WHERE person_id = @personId", {
    personId: session.personId,
  });
  if (!phones) return { message: "You have no phone with the Kivora app, so nothing was sent." };
  push(service, payload, session.personId);
  return { message: `Sent to your ${phones === 1 ? "phone" : `${phones} phones`}.` };
}
