import { Readable } from "node:stream";
import QRCode from "qrcode";
import type { DownloadResult, TaskInfo } from "../../../src/core/records/tasks";
import { shareTokenOf, viewerOfItem } from "../../access/posts";
import { startTask } from "../../core/tasks";
import { daysOf } from "../../days";
import { offerFile } from "../../files/unused_files";
import type { ApiRequest } from "../../http/api";
import { gone, ServiceError } from "../../http/errors";
import { allow, type PersonSession, type Session } from "../../rights";
import { classRow, personRow } from "../../people/rows";
import { managesClass, takesHome } from "../../people/rights";
import { itemRow, permittedItem } from "../items";
import { presentItem } from "../presenters";
import { classScope, skillScope, type Scope } from "../scopes";
import { archivePosts } from "./post_archive";
import { printPosts } from "./post_pdf";
import { presentInTurn } from "./present_in_turn";

/** The page offers the most recent ones when there are more. */
const MOST_PRINTED = 200;
const MOST_RECENT = 80;
const TOO_LARGE = 720;
/** Seconds. */
const POLLING_INTERVAL = 1;

const IS_APPROVED = "item.approval_status = 1";

/** One post on paper. */
export async function printItem(request: ApiRequest<Session>): Promise<{ url: string }> {
  const { service } = request;
  const { item, viewer } = permittedItem(request, "can_share");
  const options = { title: "Kivora Post", days: daysOf(request) };
  const print = async function* () {
    yield await printPosts(service, [presentItem(service, item, viewer)], options);
  };
  return { url: await offerFile(request, "pdf", Readable.from(print()), `post ${item.item_id}`) };
}

/** A filtered journal on paper, as a task that the page asks about. */
export function printJournal(request: ApiRequest<PersonSession>): TaskInfo {
  const { service, db, session, parameters } = request;
  const scope = parameters.optionalText("skill_id") ? skillScope(request) : classScope(request);
  allow(managesClass(db, session.personId, parameters.text("class_id")));
  const isRecentOnly = parameters.flag("most_recent_only");
  const ids = db.column(
    `SELECT item_id FROM item WHERE ${scope.condition} AND ${IS_APPROVED} ORDER BY item.create_date DESC LIMIT @limit`,
    { ...scope.values, limit: isRecentOnly ? MOST_RECENT : MOST_PRINTED + 1 },
  );
  if (!ids.length) throw gone("There is nothing to print.");
  if (ids.length > MOST_PRINTED) {
    throw new ServiceError(
      TOO_LARGE,
      "Too Many Posts",
      `Up to ${MOST_PRINTED} posts can be printed at once.`,
    );
  }
  return startTask(service, {
    personId: session.personId,
    pollingInterval: POLLING_INTERVAL,
    param: { class_id: parameters.text("class_id") },
    async work() {
      const pdf = await printPosts(service, presentInTurn(service, ids, scope), {
        title: "Kivora Journal",
        days: daysOf(request),
      });
      return { s3_url: await offerFile(request, "pdf", Readable.from([pdf])) };
    },
  });
}

/** One student's journal of one class as a zip, for their teachers, their family and themselves. */
export function exportJournal(request: ApiRequest<PersonSession>): TaskInfo {
  const { service, parameters, session } = request;
  return startTask(service, {
    personId: session.personId,
    param: { class_id: parameters.text("class_id"), student_id: parameters.text("student_id") },
    // The download dialog reads milliseconds.
    pollingInterval: 1000 * POLLING_INTERVAL,
    work: journalArchive(request),
  });
}

/** A student's approved work in one class, for those who may take it home: nothing if there is none. */
export function journalArchive(request: ApiRequest<PersonSession>): () => Promise<DownloadResult> {
  const { db, session, parameters } = request;
  const [classId, studentId] = [parameters.text("class_id"), parameters.text("student_id")];
  allow(takesHome(db, session.personId, classId, studentId));
  const scope = classScope(request);
  const student = personRow(db, studentId);
  if (!student) throw gone("This student no longer exists.");
  const title = `${student.display_name} - ${classRow(db, classId)!.class_name}`;
  return () => archiveOf(request, scope, title);
}

/** The approved posts of a scope as a zip: nothing if there are none. */
export async function archiveOf(
  request: Pick<ApiRequest<PersonSession>, "service" | "session" | "parameters" | "context">,
  scope: Scope,
  title: string,
): Promise<DownloadResult> {
  const { service, session } = request;
  const { condition, values } = scope;
  const posts = `FROM item WHERE ${condition} AND ${IS_APPROVED}`;
  if (!service.db.has(`SELECT 1 ${posts} LIMIT 1`, values)) return { download_url: null };
  const write = async function* () {
    const ids = service.db.column(`SELECT item_id ${posts} ORDER BY item.create_date`, values);
    yield* archivePosts(service, presentInTurn(service, ids, scope), daysOf(request));
  };
  const what = JSON.stringify([session.sessionId, condition, values]);
  const address = await offerFile({ service, session }, "zip", Readable.from(write()), what);
  return { download_url: `${address}?${new URLSearchParams({ save_as: title })}` };
}

/** The picture of a code that leads to the post. */
export async function itemQrCode(request: ApiRequest<Session>): Promise<{ s3_url: string }> {
  const { service } = request;
  const { item, viewer } = permittedItem(request, "can_share");
  const { item_id } = item;
  // Also where families may not share: classmates and those who are signed in see the post anyway.
  const link = new URLSearchParams({ item_id, share_token: shareTokenOf(viewer, item), mode: "share" });
  const address = `${service.pageOrigin}/pages/shared_item?${link}`;
  const picture = await QRCode.toBuffer(address, { margin: 2, width: 600 });
  return { s3_url: await offerFile(request, "png", Readable.from([picture])) };
}

/** Kivora's own scanner opens the post in the app. */
export function scanItemCode({ service, db, session }: ApiRequest, code: string): object | undefined {
  const url = URL.canParse(code) ? new URL(code) : undefined;
  if (url?.origin !== service.pageOrigin || url.pathname !== "/pages/shared_item") return undefined;
  const item = itemRow(db, url.searchParams.get("item_id") ?? "");
  // On the classmates' pages that a student takes home, too, there are codes.
  const isAtHome = session?.method === "home_learning";
  const shareToken = isAtHome ? undefined : (url.searchParams.get("share_token") ?? undefined);
  const viewer = item && viewerOfItem(db, session, item, shareToken);
  return viewer && { type: "ITEM", item: presentItem(service, item, viewer) };
}
