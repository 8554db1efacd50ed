/*
 * Works out by which channels a person can be notified. A channel is open when the settings allow
 * it and there is something to reach: a push token, a mobile number or an address that isn't
 * marked undeliverable.
 */
import type { NotificationChannel } from "../../../src/core/records/staff_notifications";
import { personSettings } from "../../people/person_settings";
import type { Database } from "../../database/database";
import type { Reader } from "../../notifications/news";
import type { PersonRow } from "../../people/rows";

/** How they hear of something, as they have set it and as far as Kivora can reach them. */
export function channelsOf(db: Database, person: PersonRow, role: Reader["role"]): NotificationChannel[] {
  const settings = personSettings(person);
  // The frequency is a setting for parents: in any other role, even "NEVER" closes nothing.
  const wants = (frequency: string) => role !== "parent" || frequency !== "NEVER";
  // The record type demands an entry for every channel. For PUSH the tokens are counted last, so
  // the database is asked only when the settings agree.
  const isOpen: Record<NotificationChannel, boolean> = {
    PUSH:
      settings.push_notification_enabled &&
      wants(settings.parent_push_notification_setting) &&
      phonesOf(db, person) > 0,
    SMS: settings.sms_notification_enabled && Boolean(person.mobile_number),
    EMAIL:
      settings.email_notification_enabled &&
      wants(settings.parent_email_notification_setting) &&
      Boolean(person.email) &&
      !settings.email_undeliverable,
  };
  // Keeps the order in which the channels are written above: PUSH, SMS, EMAIL.
  return (Object.keys(isOpen) as NotificationChannel[]).filter((channel) => isOpen[channel]);
}

/** Those with the Kivora app. */
export function phonesOf(db: Database, { person_id }: Pick<PersonRow, "person_id">): number {
  // Counts tokens, so somebody with two of them gives 2, and nobody's gives 0.
  return db.count("SELECT count(*) FROM push_token WHERE person_id = @person_id", { person_id });
}
