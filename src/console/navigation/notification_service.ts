import { observable, runInAction } from "mobx";
import type { ClassSummary, Role } from "../../core/records/account";
import type { ParentCounts, StudentClassCounts, TeacherClassCounts } from "../../core/records/dashboard";

/** What waits in a class: news, posts and comments to approve, and families to let in. */
interface ClassBadgeCounts {
  notificationCount: number;
  unapprovedItemCount: number;
  unapprovedParentCount: number;
}

type CountsByClass = Record<string, Partial<TeacherClassCounts & StudentClassCounts>>;

/** The unread numbers of classes and families. Whoever draws one is drawn again when it changes. */
class NotificationService {
  /** How often somebody here has changed a number. */
  changes = 0;
  readonly #classes = observable.map<string, ClassBadgeCounts>();
  readonly #family = observable({ notificationCount: 0, unseenItemCounts: {} as Record<string, number> });

  setBadgeCounts(counts: CountsByClass | ParentCounts, role: Role): void {
    runInAction(() => {
      if (role === "parent") {
        const { notification_count, unseen_item_count } = counts as ParentCounts;
        this.#family.notificationCount = notification_count;
        this.#family.unseenItemCounts = unseen_item_count;
        return;
      }
      // All classes come at once, so that one somebody has left no longer counts.
      const classes = Object.entries(counts as CountsByClass);
      this.#classes.replace(
        classes.map(([classId, count]): [string, ClassBadgeCounts] => [classId, read(count)]),
      );
    });
  }

  /* With the list that somebody has just read */

  updateClassCounts(classId: string, counts: CountsByClass[string]): void {
    this.#change(classId, read(counts));
  }

  updateParentCounts(counts: ParentCounts): void {
    this.changes++;
    this.setBadgeCounts(counts, "parent");
  }

  getClassBadgeCounts(classId: string): ClassBadgeCounts {
    return this.#classes.get(classId) ?? NOTHING;
  }

  updateUnapprovedItemBadgeCount(classId: string, unapprovedItemCount: number): void {
    this.#change(classId, { unapprovedItemCount });
  }

  updateUnapprovedParentBadgeCount(classId: string, unapprovedParentCount: number): void {
    this.#change(classId, { unapprovedParentCount });
  }

  setPendingParentSignupCount(
    classId: string,
    count: number,
    classes: readonly (ClassSummary & { pending_parent_signup_count?: number })[],
  ): void {
    runInAction(() => {
      for (const each of classes) if (each.class_id === classId) each.pending_parent_signup_count = count;
    });
    this.updateUnapprovedParentBadgeCount(classId, count);
  }

  getClassNotificationCount(classId: string): number {
    return this.getClassBadgeCounts(classId).notificationCount;
  }

  getTotalUnreadForClass(classId: string): number {
    const { notificationCount, unapprovedItemCount, unapprovedParentCount } =
      this.getClassBadgeCounts(classId);
    return notificationCount + unapprovedItemCount + unapprovedParentCount;
  }

  getTotalUnreadCountForAllClasses(): number {
    return [...this.#classes.keys()].reduce((sum, classId) => sum + this.getTotalUnreadForClass(classId), 0);
  }

  getParentNotificationCount(): number {
    return this.#family.notificationCount;
  }

  /** The new posts of a family's children. */
  getParentHomeCount(): number {
    return Object.entries(this.#family.unseenItemCounts).reduce(
      (sum, [id, count]) => sum + (id.startsWith("person") ? count : 0),
      0,
    );
  }

  clearNotificationInfo(): void {
    runInAction(() => {
      this.#classes.clear();
      Object.assign(this.#family, { notificationCount: 0, unseenItemCounts: {} });
    });
  }

  #change(classId: string, changes: Partial<ClassBadgeCounts>): void {
    this.changes++;
    runInAction(() => this.#classes.set(classId, { ...this.getClassBadgeCounts(classId), ...changes }));
  }
}

/** Posts and families that wait are counted together or not at all. */
function read(counts: CountsByClass[string]): ClassBadgeCounts {
  const { notification_count = 0, unapproved_item_count, unapproved_parent_count } = counts;
  const isWhole = unapproved_item_count != null && unapproved_parent_count != null;
  return {
    notificationCount: notification_count,
    unapprovedItemCount: isWhole ? unapproved_item_count : 0,
    unapprovedParentCount: isWhole ? unapproved_parent_count : 0,
  };
}

const NOTHING: ClassBadgeCounts = { notificationCount: 0, unapprovedItemCount: 0, unapprovedParentCount: 0 };

export const notificationService = new NotificationService();
