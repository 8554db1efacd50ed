/*
 * Sends a notification once more, wakes a parent's app, takes a notification back or shows its
 * mail. All four first go through requestedNotification, which turns the id into key, row and at
 * least one reader, or throws. Messages are worded for each reader separately by messageFor and
 * handed to the service's outbox. Whatever is sent or taken back is noted as a deed; looking at
 * the mail isn't.
 */
import { html, raw } from "hono/html";
import type {
  NotificationChannel,
  SendingReport,
  SendingType,
} from "../../../src/core/records/staff_notifications";
import { gone, overtaken, refused } from "../../http/errors";
import { stillSees, type NewsRow } from "../../notifications/news";
import { presentRow, withoutMarks } from "../../notifications/present_news";
import type { Mail } from "../../outbox";
import { personRow, type PersonRow } from "../../people/rows";
import type { Service } from "../../service";
import { noteDeed } from "../../core/deeds";
import type { StaffRequest } from "../rights";
import { channelsOf, phonesOf } from "./channels";
import { newsRow, readersOf, type NotificationKey } from "./heard";
import { idOf, readerOf } from "./present";

interface Requested {
  key: NotificationKey;
  row: NewsRow;
  readers: string[];
}

/**
 * Later code relies on readers not being empty, for instance when it takes readers[0] for the
 * deed.
 */
function requestedNotification({ db, parameters }: StaffRequest): Requested {
  const id = parameters.text("notification_id");
  // At most 15 digits, so that Number stays exact: the largest, 999999999999999, is below 2 to the
  // power of 53. An id that doesn't match leaves newsId undefined, and the key made from it is
  // never looked up.
  const [, newsId, role] = /^notification\.(\d{1,15})\.(teacher|student|parent)$/.exec(id) ?? [];
  const key = { news_id: Number(newsId), role: role as NotificationKey["role"] };
  const row = newsId ? newsRow(db, key) : undefined;
  const readers = row ? readersOf(db, key) : [];
  if (!row || !readers.length) throw gone("This notification no longer exists.");
  return { key, row, readers };
}

/** How it is sent, and what somebody is told who doesn't take it that way. */
const WAYS: Record<
  Exclude<SendingType, "parent_silent_push">,
  { channel: NotificationChannel; off: string }
> = {
  push: { channel: "PUSH", off: "gets no notifications on a phone" },
  sms: { channel: "SMS", off: "gets no text messages" },
  email: { channel: "EMAIL", off: "gets no emails" },
};

/** Once more to everybody who takes it that way and may still see it. */
export function sendNotification(request: StaffRequest): SendingReport {
  const { service, db, parameters } = request;
  const type = parameters.text("type");
  if (type === "parent_silent_push") return { results: wakeApp(request) };
  // Asks for own properties only, so that a type like "constructor" is refused and not found on
  // the prototype.
  if (!Object.hasOwn(WAYS, type)) throw refused(`Nothing is sent by "${type}".`);
  const { channel, off } = WAYS[type as keyof typeof WAYS];
  const { key, row, readers } = requestedNotification(request);
  // One line for each reader, in their order. Visibility is checked before the channel, so
  // somebody to whom both apply is told of as not seeing it. One reader being passed over doesn't
  // stop the others.
  const results = readers.map((id) => {
    const person = personRow(db, id)!;
    const reader = readerOf(row, key.role, id);
    if (!stillSees(db, reader, key.news_id)) return `${person.display_name} can't see it any more.`;
    if (!channelsOf(db, person, key.role).includes(channel)) return `${person.display_name} ${off}.`;
    // The envelope is spread last, so its subject wins for push and SMS; that for email has none
    // and keeps "News from Kivora".
    service.outbox.send({ ...messageFor(service, key, row, id), ...ENVELOPES[channel](person) });
    return `Sent to ${person.display_name}.`;
  });
  // Noted even if every reader was passed over. News without a class is put down to the first
  // reader.
  noteDeed(request, row.class_id ?? readers[0]!, `heard ${idOf(key)} once more by ${type}`);
  return { results };
}

/** On one's own machine all of it stands among the mails. */
const ENVELOPES: Record<NotificationChannel, (person: PersonRow) => Pick<Mail, "to"> & Partial<Mail>> = {
  // Somebody without an email address is addressed by their id. The other two assert that address
  // or number exist, which rests on channelsOf having listed the channel before.
  PUSH: ({ email, person_id }) => ({ to: email ?? person_id, subject: "On their phone" }),
  SMS: ({ mobile_number }) => ({ to: mobile_number!, subject: "Text message" }),
  EMAIL: ({ email }) => ({ to: email! }),
};

function messageFor(service: Service, key: NotificationKey, row: NewsRow, personId: string) {
  // Renamed because html is the template tag in this module. The marks are taken out for plain
  // text, and a link is added only if the action is a URL.
  const { html: words, action } = presentRow(service, readerOf(row, key.role, personId), row);
  return {
    subject: "News from Kivora",
    text: withoutMarks(words),
    link: action.action_type === "URL_ACTION" ? action.url_content.url : undefined,
  };
}

/** Nothing appears: the app only looks for news. */
function wakeApp(request: StaffRequest): string {
  const { service, db, parameters } = request;
  const { key, readers } = requestedNotification(request);
  const personId = parameters.text("person_id");
  // Unlike the other ways this one reaches a single named person, who must be a parent among the
  // readers.
  if (key.role !== "parent" || !readers.includes(personId)) throw refused("This notification isn't theirs.");
  const person = personRow(db, personId)!;
  // Without a phone nothing is sent and no deed is noted; the answer is just this sentence.
  if (!phonesOf(db, person)) return `${person.display_name} has no phone with the Kivora app.`;
  service.outbox.send({
    ...ENVELOPES.PUSH(person),
    subject: "On their phone, silently",
    text: "The app looks for news.",
  });
  noteDeed(request, personId, `got a silent push for ${idOf(key)}`);
  return `Sent to ${person.display_name}.`;
}

/** Only where nobody misses it. */
export function deleteNotification(request: StaffRequest): void {
  const { service, db } = request;
  if (!service.settings.isDebug) {
    throw overtaken("Notifications can't be deleted here.", "This works only on test systems.");
  }
  const { key, row, readers } = requestedNotification(request);
  // The key holds news and role, so the other roles keep theirs. The news row itself stays, and
  // asking for the same notification again ends in requestedNotification with "no longer exists".
  db.put("news_taken_back", { ...key });
  noteDeed(request, row.class_id ?? readers[0]!, `lost ${idOf(key)}`);
}

/** The mail as one of them gets it. It holds what others have written, so it may do nothing on this page's behalf. */
export function notificationMail(request: StaffRequest): Response | Promise<Response> {
  const { service, parameters, context } = request;
  const { key, row, readers } = requestedNotification(request);
  const viewerId = parameters.text("viewer_user_id");
  // The words depend on the reader, so the mail is shown only for somebody who was really told.
  if (!readers.includes(viewerId)) throw gone("This notification isn't theirs.");
  const { subject, text, link } = messageFor(service, key, row, viewerId);
  // The html tag escapes subject, text and link; raw is for the fixed style alone and must not get
  // anything that people wrote. The sandbox without exceptions keeps scripts and forms from
  // running, and default-src 'none' keeps the page from loading anything, so the styles have to be
  // inline. With no-store the browser keeps no copy.
  return context.html(
    html`<!doctype html>
      <html lang="en">
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width" />
        <title>${subject}</title>
        <style>
          ${raw("body{max-width:560px;margin:32px auto;padding:0 16px;font:16px/1.5 sans-serif;color:#333}")}
        </style>
        <h1>${subject}</h1>
        <p>${text}</p>
        ${link && html`<a href="${link}">Open Kivora</a>`}
      </html>`,
    200,
    {
      "cache-control": "no-store",
      "content-security-policy": "sandbox; default-src 'none'; style-src 'unsafe-inline'",
    },
  );
}
