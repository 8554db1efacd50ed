/*
 * Turns the text of a scanned code into what the person sees next, in two steps. The text first
 * goes to the service together with the current role, person and class; the `type` of the reply
 * then picks the branch that opens something. Callers hand the same text to both steps, because a
 * blog reply uses it again as the address to open and a family reply passes it on when the child
 * is connected.
 */
import { accountStore } from "../../core/account/account_store";
import { get } from "../../core/api/request";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { ask } from "../../design/dialogs/ask";
import { features } from "../features";
import { router } from "../router/console_router";
import { confirmChild, connectAndShowChild } from "./connect_child";

/** What a code stands for. */
type ScanReply =
  | { type: "ITEM"; item: object }
  | { type: "CONNECTED_BLOG"; subdomain: string; require_password: boolean; blog: object }
  | { type: "PROMPT_STUDENT_LINK" }
  | {
      type: "CLASS_ID_AND_CLASS_TOKEN_AND_STUDENT_ID";
      class: { class_id: string };
      student: { person_id: string; display_name: string };
    };

type BlogCode = Extract<ScanReply, { type: "CONNECTED_BLOG" }>;
type FamilyCode = Extract<ScanReply, { type: "CLASS_ID_AND_CLASS_TOKEN_AND_STUDENT_ID" }>;

export function askAboutCode(qr_code: string, signal?: AbortSignal): Promise<ScanReply> {
  // The class is that of the current route, and stays undefined where no route is open or its
  // address names none.
  const params = {
    qr_code,
    context: "SHORTCUT_SCAN",
    current_role: accountStore.currentRole,
    user_id: accountStore.personId,
    class_id: router.current?.params.classId,
  };
  // The camera dialog passes a signal that aborts once the dialog has its result; the phone app's
  // scanner passes none.
  return get("/api/qr_code/scan", params, { signal });
}

/** Opens what the code stands for. Codes of other kinds open nothing. */
export function openScanned(reply: ScanReply, code: string): void {
  switch (reply.type) {
    case "ITEM":
      features.openScannedPost(reply.item);
      break;
    case "CONNECTED_BLOG":
      // Not awaited, like the family branch below: `openScanned` returns while the person may
      // still have a question to answer.
      void openBlog(reply, code);
      break;
    case "PROMPT_STUDENT_LINK":
      features.openScannedActivity(reply);
      break;
    case "CLASS_ID_AND_CLASS_TOKEN_AND_STUDENT_ID":
      void connectFamily(reply, code);
  }
}

/** Teachers connect their class to it; everybody else reads it. */
async function openBlog({ subdomain, require_password, blog }: BlogCode, url: string): Promise<void> {
  // An instructor gets the connect dialog and never the question. For others the scanned text
  // itself is shown, and opens only after they agree.
  if (accountStore.isInstructor()) await features.openConnectBlogModal(subdomain, require_password, blog);
  else if (await ask({ message: url, ok: "Open Blog", tone: "NEUTRAL" })) openURLInNewWindow(url);
}

async function connectFamily({ class: { class_id }, student }: FamilyCode, qr_code: string): Promise<void> {
  // Every answer but "confirm" ends here, before anything is connected.
  if ((await confirmChild(student.display_name)) !== "confirm") return;
  await connectAndShowChild({ class_id, child_id: student.person_id, qr_code });
}
