import { get, post, type RequestOptions } from "../../core/api/request";
import type { FamilyLinkReply } from "../../core/records/family";
import { choose, flash, tell } from "../../design/dialogs/ask";
import { refreshDashboardInfo } from "../account/dashboard";
import { orTell } from "../alerts/or_tell";
import { navService } from "../navigation/nav_service";
import { watchPlace } from "../router/watch_place";

/** What the code of a student's handout names. */
export interface ScannedChild {
  class_id: string;
  child_id: string;
  qr_code: string;
}

/** Of a handout: for one student, or for all of a class. */
export interface FamilyCode {
  student?: { person_id: string; display_name: string };
  class: { class_id: string; invite_url: string };
}

export function readFamilyCode(
  qr_code: string,
  params?: object,
  options?: RequestOptions,
): Promise<FamilyCode> {
  return get("/api/qr_code/scan", { qr_code, ...params }, options);
}

/** Codes look alike: whoever scanned one sees first whose it is. Undefined when nobody chose. */
export function confirmChild(name: string): Promise<"confirm" | "cancel" | undefined> {
  return choose(
    {
      title: `Connect to ${name}?`,
      message: `Please confirm that you want to connect to ${name}.`,
      onEscape: "cancel",
    },
    {
      cancel: {
        text: { i18nKey: "common:cancelButtonTitle" },
        tone: "CANCEL",
        testId: ":alert-cancel-button",
        autoFocus: true,
      },
      confirm: { text: "Confirm", tone: "SUCCESS", testId: ":warning-confirmation-btn" },
    },
  );
}

/** Connects the signed-in family member. Undefined after a refusal, of which they have been told. */
export async function connectChild(child: ScannedChild): Promise<FamilyLinkReply | undefined> {
  const reply = await orTell(post<FamilyLinkReply>("/api/class/add_parent", child));
  if (reply?.need_approval) await tellThatTeacherDecides();
  return reply;
}

const ADDED_MS = 3000;

/** Ends at the journal, which belongs to the family only once the dashboard says so. */
export async function connectAndShowChild(child: ScannedChild): Promise<FamilyLinkReply | undefined> {
  const isHere = watchPlace();
  const reply = await connectChild(child);
  if (!reply || reply.need_approval) return reply;
  const refreshed = refreshDashboardInfo();
  const isSeen = await flash("Child Added!", ADDED_MS);
  if ((await refreshed) === "loaded" && isSeen && isHere()) {
    navService.goToPath(`/family/journals/${encodeURIComponent(child.child_id)}`, true);
  }
  return reply;
}

export function tellThatTeacherDecides(): Promise<boolean> {
  return tell({
    title: "Child Added",
    message: "The teacher will need to approve your request before you can view your child's journal.",
  });
}
