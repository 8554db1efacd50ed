import { observable, runInAction } from "mobx";
import type { Role } from "../../core/records/account";
import type { ParentCounts, StudentClassCounts, TeacherClassCounts } from "../../core/records/dashboard";

/** What waits in a class: news, posts and comments to approve, families to let in, and new activities of a student. */
interface ClassBadgeCounts {
  notificationCount: number;
  unapprovedItemCount: number;
  unapprovedParentCount: number;
  activityCount: number;
}

type CountsByClass = Record<string, Partial<TeacherClassCounts & StudentClassCounts>>;

/** All unread numbers of the navigation. Whoever draws one is drawn again when it changes. */
class BadgeCountsService {
  /** How often somebody here has changed a number. */
  changes = 0;
  /** 1 while a teacher has yet to choose their school. */
  @observable accessor schoolBadgeCount = 0;
  /** As the button that leads to them has counted. */
  @observable accessor unreadMessages = 0;
  readonly #classes = observable.map<string, ClassBadgeCounts>();
  readonly #family = observable({ notificationCount: 0, unseenItemCounts: {} as Record<string, number> });

  /** As the service has counted them for the dashboard, or since then. */
  setBadgeCounts(counts: CountsByClass | ParentCounts, role: Role): void {
    runInAction(() => {
      if (role === "parent") {
        const { notification_count, unseen_item_count } = counts as ParentCounts;
        this.#family.notificationCount = notification_count;
        this.#family.unseenItemCounts = unseen_item_count;
        return;
      }
      // All classes come at once, so that one somebody has left no longer counts.
      this.#classes.replace(
        Object.entries(counts as CountsByClass).map(([classId, count]): [string, ClassBadgeCounts] => [
          classId,
          { ...read(count), activityCount: (role === "student" && count.assigned_prompt_count) || 0 },
        ]),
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

  setPendingParentSignupCount(classId: string, unapprovedParentCount: number): void {
    this.#change(classId, { unapprovedParentCount });
  }

  setActivitiesCount(classId: string, activityCount: number): void {
    this.#change(classId, { activityCount });
  }

  /** Before the next count comes: a student has answered one, for instance. */
  updateBadgeCount(delta: number, classId: string): void {
    this.setActivitiesCount(classId, Math.max(this.getClassBadgeCounts(classId).activityCount + delta, 0));
  }

  getTotalUnreadForClass(classId: string): number {
    return Object.values(this.getClassBadgeCounts(classId)).reduce((sum, count) => sum + count, 0);
  }

  /** Families have tabs with numbers of their own. */
  getTotalUnreadCount(role: Role): number {
    if (role === "parent") return 0;
    return [...this.#classes.keys()].reduce(
      (sum, classId) => sum + this.getTotalUnreadForClass(classId),
      this.schoolBadgeCount,
    );
  }

  getParentNotificationCount(): number {
    return this.#family.notificationCount;
  }

  /** The new posts of each child of a family. */
  get #unseenOfChildren(): readonly number[] {
    return Object.entries(this.#family.unseenItemCounts).flatMap(([id, count]) =>
      id.startsWith("person") ? count : [],
    );
  }

  getParentHomeCount(): number {
    return this.#unseenOfChildren.reduce((sum, count) => sum + count, 0);
  }

  /** With how many a family is connected by now. */
  getChildrenCount(): number {
    return this.#unseenOfChildren.length;
  }

  setUnreadMessages(count: number): void {
    this.unreadMessages = count;
  }

  setSchoolBadge(isShown: boolean): void {
    this.schoolBadgeCount = Number(isShown);
  }

  clearBadgeCountsCache(): void {
    runInAction(() => {
      this.#classes.clear();
      Object.assign(this.#family, { notificationCount: 0, unseenItemCounts: {} });
      this.schoolBadgeCount = 0;
    });
  }

  #change(classId: string, changes: Partial<ClassBadgeCounts>): void {
    this.changes++;
    this.#classes.set(classId, { ...this.getClassBadgeCounts(classId), ...changes });
  }
}

/** Posts and families that wait are counted together or not at all. */
function read(counts: CountsByClass[string]): Omit<ClassBadgeCounts, "activityCount"> {
  const { notification_count = 0, unapproved_item_count, unapproved_parent_count } = counts;
  const isWhole = unapproved_item_count != null && unapproved_parent_count != null;
  return {
    notificationCount: notification_count,
    unapprovedItemCount: isWhole ? unapproved_item_count : 0,
    unapprovedParentCount: isWhole ? unapproved_parent_count : 0,
  };
}

const NOTHING: ClassBadgeCounts = {
  notificationCount: 0,
  unapprovedItemCount: 0,
  unapprovedParentCount: 0,
  activityCount: 0,
};

export const badgeCountsService = new BadgeCountsService();
