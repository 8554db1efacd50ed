/*
 * Lists the family members who wait for access to a class, and sends the teacher's decision on
 * each. Loading wraps every waiting entry in a Request, which holds its own sending state and
 * outcome, so that one row can be busy while others stay usable. Each reply passes its count
 * through noteWaitingFamilies, which keeps the badge and the class record in step. A decided row
 * stays on the list with a mark until the list is loaded again.
 */
import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { orTell } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { ModalHeader } from "../../../console/elements/modal_header";
import { Show } from "../../../console/elements/show";
import { badgeCountsService } from "../../../console/navigation/badge_counts_service";
import { accountStore } from "../../../core/account/account_store";
import { get, post } from "../../../core/api/request";
import type {
  ParentDecisionReply,
  PendingParentApproval,
  PendingParentApprovals,
} from "../../../core/records/family";
import type { Loaded } from "../../../core/store/loaded";
import { useLoaded } from "../../../core/store/use_loaded";
import { OneAtATime } from "../../../core/utils/one_at_a_time";
import { Button } from "../../../design/core/button";
import { DialogContent } from "../../../design/core/dialog";
import { ask, tell } from "../../../design/dialogs/ask";
import { Check } from "../../../design/icons/check";
import { Close } from "../../../design/icons/close";
import styles from "./pending_families.module.css";

type Decision = "approve" | "decline";

/**
 * The param is what the service receives for the decision. The texts also form the label of a
 * decided button by adding a "d", so "Approve" becomes "Approved"; a new text has to allow for
 * that.
 */
const DECISIONS = {
  decline: { param: 0, text: "Decline", busyText: "Declining", Mark: Close, color: "default" },
  approve: { param: 1, text: "Approve", busyText: "Approving", Mark: Check, color: "success" },
} as const;

/** Keeps the class's badge and record with the number that the service told. */
export function noteWaitingFamilies(classId: string, count: number): void {
  // Both places are written together. Updating only one would let the badge and the class record
  // show different numbers.
  classDataManager.updateClassInfo(classId, { pending_parent_signup_count: count });
  badgeCountsService.setPendingParentSignupCount(classId, count);
}

/** One family member who asks to see a student's journal. */
class Request {
  /**
   * Runs under the name of the decision, so that busyWith tells which of the two buttons shows its
   * busy words.
   */
  readonly sending = new OneAtATime<Decision>();
  /**
   * Set only after the service has agreed. From then on decide does nothing, and the row shows the
   * outcome instead of the choices.
   */
  @observable accessor decided: Decision | null = null;

  constructor(
    private readonly classId: string,
    readonly asked: PendingParentApproval,
    private readonly reload: () => Promise<void>,
  ) {}

  /**
   * Sends one decision at most once successfully: after a failure or a refusal decided stays null,
   * and the same request can be tried again.
   */
  async decide(decision: Decision): Promise<void> {
    // The question comes last, so nobody is asked about a request that is already being sent or
    // decided.
    if (this.sending.isBusy || this.decided || !(await this.#isSure(decision))) return;
    const { parent, student } = this.asked;
    const params = {
      class_id: this.classId,
      parent_id: parent.person_id,
      student_id: student.person_id,
      approval_param: DECISIONS[decision].param,
    };
    const reply = await this.sending.run(
      () => orTell(post<ParentDecisionReply>("/api/class/approve_parent", params)),
      decision,
    );
    if (reply?.succeed) this.decided = decision;
    if (!reply) return;
    // The count is taken over from a refusal as well, since the service tells the present number
    // either way.
    noteWaitingFamilies(this.classId, reply.class.pending_parent_signup_count ?? 0);
    if (reply.succeed) return;
    // A colleague was faster.
    void this.reload();
    // The reload isn't awaited, so the reason appears without waiting for the new list.
    await tell({ message: reply.message });
  }

  /**
   * Administrators confirm both decisions, teachers only a refusal. The role is checked first;
   * otherwise an administrator's approval would go through without a question.
   */
  async #isSure(decision: Decision): Promise<boolean> {
    if (accountStore.currentRole === "org_admin") {
      const message = `Usually teachers like to handle their own parent requests. Are you sure you want to ${decision} this parent?`;
      return ask({ message });
    }
    if (decision === "approve") return true;
    return ask({
      title: "Decline Parent Access?",
      message: `Are you sure you want to reject this parent's access to ${this.asked.student.display_name}'s journal?.`,
      ok: "Decline",
      tone: "DANGER",
    });
  }
}

interface Requests {
  className: string;
  objects: Request[];
}

/**
 * The length of the fetched list serves as the count, so the badge agrees with what is shown:
 * three entries set it to 3. Every load makes new Request objects, and with them the marks of
 * earlier decisions disappear.
 */
async function loadRequests(classId: string, reload: () => Promise<void>): Promise<Requests> {
  const path = "/api/class/pending_parent_approval_requests";
  const reply = await get<PendingParentApprovals>(path, { class_id: classId });
  const waiting = reply.pending_parent_approvals.objects;
  noteWaitingFamilies(classId, waiting.length);
  const objects = waiting.map((asked) => new Request(classId, asked, reload));
  return { className: reply.class.name, objects };
}

interface Props {
  classId: string;
}

/** Everybody who waits to be let into a class. */
export default observer(function PendingFamiliesDialog({ classId }: Props) {
  // The inner function refers to the very constant that is being made. That works because it reads
  // requests only when a refusal calls for a reload, long after the assignment; the written type
  // is needed because TypeScript can't infer it from itself.
  const requests: Loaded<Requests> = useLoaded(() => loadRequests(classId, () => requests.load()));
  // Until the list arrives, the name comes from the class that the console already holds, so the
  // title can be complete from the start.
  const className = requests.value?.className ?? classDataManager.get(classId).name;
  return (
    <>
      <ModalHeader title={className ? `Pending Approvals in ${className}` : "Pending Approvals"} />
      <DialogContent className={styles.body}>
        {requests.isLoading && <p className={styles.empty}>Processing...</p>}
        <Show
          loaded={requests}
          empty={<p className={styles.empty}>Great! There are no pending parent approvals in {className}.</p>}
        >
          {({ objects }) => (
            <ul className={styles.requests}>
              {objects.map((request) => (
                <RequestRow
                  key={`${request.asked.parent.person_id} ${request.asked.student.person_id}`}
                  request={request}
                />
              ))}
            </ul>
          )}
        </Show>
      </DialogContent>
    </>
  );
});

const RequestRow = observer(function RequestRow({ request }: { request: Request }) {
  const { asked, sending, decided } = request;
  // Tells otherwise equal buttons apart for screen readers: an open choice reads "Approve: " and
  // both names, a decided one just "Approved".
  const names = `${asked.parent.display_name}, ${asked.student.display_name}`;
  // Once decided, a single disabled button with its mark is left of the two.
  const choices = decided ? [decided] : (["decline", "approve"] as const);
  return (
    <li className={styles.request}>
      <div className={styles.words}>
        <strong>{asked.parent.display_name}</strong> wants to access{" "}
        <strong>{asked.student.display_name}</strong>'s journal.
        <div className={styles.email}>{asked.parent.email}</div>
      </div>
      <div className={styles.choices}>
        {choices.map((choice) => {
          const { text, busyText, Mark, color } = DECISIONS[choice];
          return (
            <Button
              key={choice}
              variant={choice === "approve" ? "contained" : "outlined"}
              color={color}
              aria-label={decided ? `${text}d` : `${sending.busyWith === choice ? busyText : text}: ${names}`}
              disabled={sending.isBusy || decided !== null}
              onClick={() => void request.decide(choice)}
            >
              {decided ? <Mark /> : sending.busyWith === choice ? busyText : text}
            </Button>
          );
        })}
      </div>
    </li>
  );
});
