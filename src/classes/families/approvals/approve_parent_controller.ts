import { observable, observableRef, runInAction } from "mobx";
import { errorWords } from "../../../console/alerts/or_tell";
import { navService } from "../../../console/navigation/nav_service";
import { watchPlace } from "../../../console/router/watch_place";
import { ScreenController } from "../../../console/screen";
import { updateAppConfig } from "../../../console/start/app_config";
import { post } from "../../../core/api/request";
import type { ParentDecisionReply } from "../../../core/records/family";
import type { ClassInfo } from "../../../core/records/school";
import { ask } from "../../../design/dialogs/ask";
import { openPendingFamiliesModal } from "../dialogs";
import { noteWaitingFamilies } from "./pending_families";

/** A teacher follows the link of a mail: it lets a family member in, or declines. */
export class ApproveParentController extends ScreenController {
  @observable accessor state: "processing" | "done" | "refused" = "processing";
  @observable accessor message = "";
  @observableRef accessor classInfo: ClassInfo | null = null;

  override start(): void {
    updateAppConfig({
      showUserMenu: false,
      showPageTitle: true,
      pageTitle: [{ text: "Approve Parent" }],
      windowTitle: "Approve Parent",
    });
    void this.#decide();
  }

  get classId(): string {
    return this.route.params.classId ?? "";
  }

  /** Only the mail knows the token. Anybody else could have written the link: then the teacher is asked. */
  async #decide(): Promise<void> {
    const { parentId, studentId, approvalParam, token } = this.route.params;
    const isHere = watchPlace();
    if (!token && !(await this.#isSure(approvalParam === "1"))) {
      if (isHere()) this.goToClass();
      return;
    }
    try {
      const reply = await post<ParentDecisionReply>("/api/class/approve_parent", {
        class_id: this.classId,
        parent_id: parentId,
        student_id: studentId,
        approval_param: approvalParam,
        token,
      });
      noteWaitingFamilies(this.classId, reply.class.pending_parent_signup_count ?? 0);
      runInAction(() => {
        this.classInfo = reply.class;
        this.#show(reply.succeed ? "done" : "refused", reply.message);
      });
    } catch (error) {
      const { error_title, error_message } = errorWords(error);
      this.#show("refused", [error_title, error_message].filter(Boolean).join(" "));
    }
  }

  #isSure(isApproval: boolean): Promise<boolean> {
    return isApproval
      ? ask({ message: "Let this family member see the student's journal?", ok: "Approve", tone: "SUCCESS" })
      : ask({ message: "Decline this family member's access?", ok: "Decline", tone: "DANGER" });
  }

  #show(state: ApproveParentController["state"], message: string): void {
    runInAction(() => {
      this.state = state;
      this.message = message;
    });
  }

  goToClass = (): void => {
    navService.goToPath(`/class/${encodeURIComponent(this.classId)}`, true);
  };

  review = (): void => {
    this.goToClass();
    openPendingFamiliesModal(this.classId);
  };
}
