import { computed, observable, observableRef, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { activities } from "../../console/data/activities";
import { accountStore } from "../../core/account/account_store";
import { isLtiSession } from "../../core/account/lti_launch";
import { getAsUser } from "../../core/api/request_as_user";
import type { Activity, ActivityAssignee } from "../../core/records/activity";
import { APPROVAL_STATUS, ActivityResponseStatus } from "../../core/records/enums";
import type { ApprovalInfoEntry } from "../../core/records/item";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import {
  approvalEntry,
  approveAll,
  feedStateService,
  isApprovalOfAllConfirmed,
  isWaiting,
  posts,
  type Post,
} from "../../journal";

/** As the post is now, whoever has decided about it. */
export function statusOf(post?: Post): ActivityResponseStatus {
  if (!post) return ActivityResponseStatus.NO_RESPONSE;
  if (isWaiting(post)) return ActivityResponseStatus.AWAITING_APPROVAL;
  return post.approval_status === APPROVAL_STATUS.DRAFT
    ? ActivityResponseStatus.DRAFT
    : ActivityResponseStatus.APPROVED;
}

/** A student who has the activity, with their posts. The first one that there still is stands for them. */
export class StudentResponse {
  constructor(
    readonly id: string,
    readonly name: string,
    readonly photo: string | undefined,
    private readonly all: readonly Post[],
  ) {}

  @computed get posts(): readonly Post[] {
    return this.all.filter((item) => posts.isThere({ type: "item", item }));
  }

  get post(): Post | undefined {
    return this.posts[0];
  }

  get status(): ActivityResponseStatus {
    return statusOf(this.post);
  }

  get isVisible(): boolean {
    return this.post !== undefined && this.shows(this.post);
  }

  /** Classmates see each other's work once the teacher has approved it. */
  shows(post: Post): boolean {
    const isOwn = accountStore.isInstructor() || this.id === accountStore.personId;
    return isOwn || statusOf(post) === ActivityResponseStatus.APPROVED;
  }
}

interface ResponsesReply {
  prompt: Activity;
  assignees: ActivityAssignee[];
}

/** What a class has answered to an activity. */
export class ActivityResponses {
  /** Nothing until they have come. */
  @observableRef accessor students: readonly StudentResponse[] | null = null;
  @observable accessor isLoading = false;
  readonly approving = new OneAtATime();
  /** Something has changed while they were on their way. */
  #isStale = false;

  constructor(readonly activity: Activity) {}

  readonly refresh = async (): Promise<void> => {
    this.#isStale = this.isLoading;
    if (this.isLoading) return;
    this.isLoading = true;
    const params = {
      prompt_id: this.activity.prompt_id,
      // On a device that a class shares nobody is known.
      ...(accountStore.isClassCodeSharedStudent() && { user_id: null }),
    };
    const reply = await orTell(getAsUser<ResponsesReply>("/api/prompt/responses", params));
    runInAction(() => {
      this.isLoading = false;
      if (!reply) return;
      activities.take(reply.prompt);
      this.students = reply.assignees
        .map(
          ({ person_id, display_name, profile_photo_url, responses }) =>
            new StudentResponse(
              person_id,
              display_name,
              profile_photo_url,
              responses.objects.map((item) => posts.take(item)),
            ),
        )
        .filter(isShown);
    });
    if (this.#isStale) await this.refresh();
  };

  /** The answer from whose editor somebody comes back here, once. */
  takeEdited(): { studentId: string; itemId: string } | undefined {
    const { viewingActivityModalId, editingItemId } = feedStateService;
    if (viewingActivityModalId !== this.activity.prompt_id) return undefined;
    feedStateService.viewingActivityModalId = null;
    const student = this.students?.find((one) => one.posts.some(({ item_id }) => item_id === editingItemId));
    return student && editingItemId ? { studentId: student.id, itemId: editingItemId } : undefined;
  }

  /** A post that several have made together waits once. */
  @computed get waiting(): ApprovalInfoEntry[] {
    const waiting = (this.students ?? []).flatMap(({ post }) => (post && isWaiting(post) ? post : []));
    return [...new Set(waiting)].map(approvalEntry);
  }

  readonly approveAll = async (): Promise<void> => {
    const { waiting, activity } = this;
    if (this.approving.isBusy || !(await isApprovalOfAllConfirmed(waiting))) return;
    if (await this.approving.run(() => approveAll(activity.class_id ?? "", waiting))) await this.refresh();
  };
}

/** Within a learning platform students see what they have done themselves. */
function isShown({ id, post }: StudentResponse): boolean {
  if (!isLtiSession() || accountStore.isInstructor()) return true;
  return post !== undefined && id === accountStore.personId;
}
