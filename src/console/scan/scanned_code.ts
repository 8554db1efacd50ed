import { get, post } from "../../core/api/request";
import { accountService } from "../account/account_service";
import { alertService } from "../alerts/alert_service";
import { orTell } from "../alerts/or_tell";
import { features } from "../features";
import { navService } from "../navigation/nav_service";
import { router } from "../router/console_router";

/** What a code stands for. */
export type ScanReply =
  | { type: "ITEM"; item: { item_id: string } }
  | { type: "CONNECTED_BLOG"; subdomain: string; require_password: boolean; blog: object }
  | { type: "PROMPT_STUDENT_LINK" }
  | {
      type: "CLASS_ID_AND_CLASS_TOKEN_AND_STUDENT_ID";
      class: { class_id: string };
      student: { person_id: string; display_name: string };
    };

type FamilyCode = Extract<ScanReply, { type: "CLASS_ID_AND_CLASS_TOKEN_AND_STUDENT_ID" }>;

const SUCCESS_MS = 3000;

export function askAboutCode(qr_code: string, signal?: AbortSignal): Promise<ScanReply> {
  const params = {
    qr_code,
    context: "SHORTCUT_SCAN",
    current_role: accountService.currentRole,
    user_id: accountService.personId,
    class_id: router.current?.params.classId,
  };
  return get("/api/qr_code/scan", params, { signal });
}

/** Opens what the code stands for. Codes of other kinds open nothing. */
export function openScanned(reply: ScanReply, code: string): void {
  switch (reply.type) {
    case "ITEM":
      features.openItemModal(reply.item.item_id);
      break;
    case "CONNECTED_BLOG":
      features.openConnectBlogModal(reply.subdomain, reply.require_password, reply.blog);
      break;
    case "PROMPT_STUDENT_LINK":
      features.openScannedActivity(reply);
      break;
    case "CLASS_ID_AND_CLASS_TOKEN_AND_STUDENT_ID": {
      const { display_name: name } = reply.student;
      alertService.openColorMessageModal(
        `Connect to ${name}?`,
        `Please confirm that you want to connect to ${name}.`,
        "Confirm",
        "SUCCESS",
        () => void connectFamily(reply, code),
      );
    }
  }
}

async function connectFamily(scanned: FamilyCode, qr_code: string): Promise<void> {
  const params = { class_id: scanned.class.class_id, child_id: scanned.student.person_id, qr_code };
  const reply = await orTell(
    post<{ need_approval: boolean; student: { person_id: string } }>("/api/class/add_parent", params),
  );
  if (!reply) return;
  if (reply.need_approval) {
    alertService.openAlertModal(
      "Child Added",
      "The teacher will need to approve your request before you can view your child's journal.",
    );
    return;
  }
  // The journal belongs to the family only once the dashboard says so.
  const refreshed = accountService.refreshDashboardInfo();
  alertService.flashSuccess("Child Added!", SUCCESS_MS, async () => {
    if ((await refreshed) !== "loaded") return;
    navService.goToPath(`/family/journals/${encodeURIComponent(reply.student.person_id)}`);
  });
}
