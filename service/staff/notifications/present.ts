/*
 * Turns the key of a notification, a piece of news and the role that heard it, into the full
 * record that staff see. The news row supplies class, actor, post and comment, readersOf says who
 * was told, and presentRow finds the words. The small helpers for readers, ids, names and schools
 * also serve the lists and the sending, so their results must suit all three. It only reads from
 * the database.
 */
import type { NotificationChannel, StaffNotification } from "../../../src/core/records/staff_notifications";
import type { Database } from "../../database/database";
import { stillSees, type NewsRow, type Reader } from "../../notifications/news";
import { presentRow } from "../../notifications/present_news";
import { classRow, orgRow, personRow, type PersonRow } from "../../people/rows";
import type { Service } from "../../service";
import { channelsOf } from "./channels";
import { KINDS, newsRow, readersOf, type NotificationKey } from "./heard";

/**
 * Parents get an empty classId, since they read across classes; for the other roles it is the
 * class of the news, or empty if it has none.
 */
export function readerOf({ class_id }: NewsRow, role: Reader["role"], personId: string): Reader {
  return { role, personId, classId: role === "parent" ? "" : (class_id ?? "") };
}

/** In the words that one of them reads: families hear of their own children only. */
export function presentNotification(
  service: Service,
  key: NotificationKey,
  readerId?: string,
): StaffNotification {
  const { db } = service;
  const { role } = key;
  const row = newsRow(db, key)!;
  const { item_id, comment_id, class_id, person_id, text } = row;
  // Readers whose person row no longer exists drop out here without an error.
  const readers = readersOf(db, key).flatMap((id) => personRow(db, id) ?? []);
  // With a readerId, visible_to_user and has_clicked are about that person. Without one they are
  // true as soon as they hold for a single reader, and the words are those for the first. If
  // nobody is left, both are false.
  const asked = readerId ? [readerId] : readers.map((reader) => reader.person_id);
  const channels = new Set(readers.flatMap((reader) => channelsOf(db, reader, role)));
  const inClass = class_id ? classRow(db, class_id) : undefined;
  const actor = person_id ? personRow(db, person_id) : undefined;
  const { display_type, html, image_url, action, timestamp } = presentRow(
    service,
    readerOf(row, role, asked[0] ?? ""),
    row,
  );
  const info = Object.entries({ child_id: row.child_id, private_note_id: row.private_note_id });
  // Only ids that are set are passed on; with neither, related_info is left undefined and not an
  // empty object.
  const told = info.filter((entry): entry is [string, string] => entry[1] !== null);
  return {
    id: idOf(key),
    type: row.kind.toUpperCase(),
    display_type,
    html,
    image_url,
    action,
    timestamp,
    create_date: timestamp,
    channels: (["PUSH", "SMS", "EMAIL"] satisfies NotificationChannel[]).filter((name) => channels.has(name)),
    has_clicked: asked.some((id) => hasOpened(db, row, id)),
    user_role: role,
    visible_to_user: asked.some((id) => stillSees(db, readerOf(row, role, id), key.news_id)),
    category: KINDS[row.kind],
    related_class: inClass && { class_id: inClass.class_id, name: inClass.class_name },
    related_info: told.length ? Object.fromEntries(told) : undefined,
    related_organization: schoolOf(db, inClass?.org_id),
    notify_people: readers.map(named),
    related_actors: actor ? [named(actor)] : [],
    related_items: item_id ? [{ item_id }] : [],
    related_comments:
      item_id && comment_id && text
        ? [{ item_id, author: { display_name: actor?.display_name ?? "Somebody" }, text }]
        : [],
  };
}

/**
 * News 12 as parents heard it is "notification.12.parent". The pattern in requestedNotification
 * takes this apart again, so both must change together.
 */
export const idOf = ({ news_id, role }: NotificationKey): string => `notification.${news_id}.${role}`;

export const named = ({ person_id, display_name }: PersonRow) => ({ person_id, display_name });

export function schoolOf(db: Database, orgId: string | null | undefined) {
  // Without a row the result is undefined, which orgNotifications takes as an unknown school.
  const row = orgRow(db, orgId);
  return row && { org_id: row.org_id, name: row.name };
}

/** What a notification leads to, since then. */
function hasOpened(db: Database, { item_id, news_date }: NewsRow, personId: string): boolean {
  // Only a visit after the news counts. News without a post has a null item_id, which equals
  // nothing in SQL, so it never counts as opened.
  return db.has(
    `SELECT 1 FROM item_seen WHERE item_id = @item_id AND person_id = @personId AND seen_date > @news_date`,
    { item_id, personId, news_date },
  );
}
