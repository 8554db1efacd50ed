/*
 * Carries out the decision in a mailed link as soon as the screen starts, and keeps the outcome
 * for the screen to show. Without a token in the route, the teacher has to confirm first. The
 * state leaves "processing" once, for "done" or "refused", and a failed request ends in "refused"
 * too. A reply also updates the number of waiting families elsewhere in the console.
 */
import { observable, observableRef, runInAction } from "mobx";
import { errorWords } from "../../../console/alerts/or_tell";
import { navService } from "../../../console/navigation/nav_service";
import { watchPlace } from "../../../console/router/watch_place";
import { ScreenController } from "../../../console/screen";
import { get, post } from "../../../core/api/request";
import type { ParentDecisionReply, PendingParentApprovals } from "../../../core/records/family";
import type { ClassInfo } from "../../../core/records/class_info";
import { ask } from "../../../design/dialogs/ask";
import { openPendingFamiliesModal } from "../dialogs";
import { noteWaitingFamilies } from "./pending_families";

/** A teacher follows the link of a mail: it lets a family member in, or declines. */
export class ApproveParentController extends ScreenController {
  @observable accessor state: "processing" | "done" | "refused" = "processing";
  @observable accessor message = "";
  /**
   * Null until the service has replied, and still null after a failure. It is replaced as a whole,
   * so only the reference is observed.
   */
  @observableRef accessor classInfo: ClassInfo | null = null;

  override start(): void {
    void this.#decide();
  }

  get classId(): string {
    return this.route.params.classId ?? "";
  }

  /** Only the mail knows the token. Anybody else could have written the link: then the teacher is asked. */
  async #decide(): Promise<void> {
    const { parentId, studentId, approvalParam, token } = this.route.params;
    // Taken before the first await: a teacher who went elsewhere while the question was open isn't
    // brought back to the class.
    const isHere = watchPlace();
    try {
      // With a token the question is skipped altogether. Without one, an error while looking up
      // the request lands in the same catch as a failed decision.
      if (!token && !(await this.#isSure())) {
        if (isHere()) this.goToClass();
        return;
      }
      const reply = await post<ParentDecisionReply>("/api/class/approve_parent", {
        class_id: this.classId,
        parent_id: parentId,
        student_id: studentId,
        approval_param: approvalParam,
        token,
      });
      noteWaitingFamilies(this.classId, reply.class.pending_parent_signup_count ?? 0);
      // One action around both changes, so that the screen never renders the outcome without the
      // class that belongs to it.
      runInAction(() => {
        this.classInfo = reply.class;
        this.#show(reply.succeed ? "done" : "refused", reply.message);
      });
    } catch (error) {
      const { error_title, error_message } = errorWords(error);
      // Empty parts are dropped before joining: a title alone comes out without a trailing space.
      this.#show("refused", [error_title, error_message].filter(Boolean).join(" "));
    }
  }

  async #isSure(): Promise<boolean> {
    const { parentId, studentId, approvalParam } = this.route.params;
    const path = "/api/class/pending_parent_approval_requests";
    const reply = await get<PendingParentApprovals>(path, { class_id: this.classId });
    // Both ids have to match, since one parent can ask for several students and one student can
    // have several parents.
    const asked = reply.pending_parent_approvals.objects.find(
      ({ parent, student }) => parent.person_id === parentId && student.person_id === studentId,
    );
    // The service tells why there is nothing to decide.
    if (!asked) return true;
    const [parent, student] = [asked.parent.display_name, asked.student.display_name];
    // Only "1" approves. Any other value asks about declining.
    return approvalParam === "1"
      ? ask({ message: `Let ${parent} see ${student}'s journal?`, ok: "Approve", tone: "SUCCESS" })
      : ask({
          message: `Decline ${parent}'s access to ${student}'s journal?`,
          ok: "Decline",
          tone: "DANGER",
        });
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

  /**
   * The class comes first and the dialog after it, so that the families are reviewed over their
   * class.
   */
  review = (): void => {
    this.goToClass();
    openPendingFamiliesModal(this.classId);
  };
}
