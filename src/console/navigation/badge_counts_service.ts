import { observable, observableRef, runInAction } from "mobx";
import type { Role } from "../../core/records/account";
import type { ParentCounts, StudentClassCounts, TeacherClassCounts } from "../../core/records/dashboard";
import { notificationService } from "./notification_service";

type ClassCounts = Record<string, TeacherClassCounts | StudentClassCounts>;

/** All unread numbers of the navigation: those of `notificationService`, new activities, and the school's own. */
class BadgeCountsService {
  /** New activities of a student, by class. */
  @observableRef accessor #activities: Record<string, number> = {};
  /** 1 while a teacher has yet to choose their school. */
  @observable accessor schoolBadgeCount = 0;
  /** As the button that leads to them has counted. */
  @observable accessor unreadMessages = 0;

  setBadgeCounts(counts: ClassCounts | ParentCounts, role: Role): void {
    notificationService.setBadgeCounts(counts, role);
    const ofStudent = role === "student" ? Object.entries(counts as Record<string, StudentClassCounts>) : [];
    runInAction(() => {
      this.#activities = Object.fromEntries(
        ofStudent.map(([classId, { assigned_prompt_count }]) => [classId, assigned_prompt_count]),
      );
    });
  }

  getUnreadActivitiesCount(classId: string): number {
    return this.#activities[classId] ?? 0;
  }

  /** As the service has just counted them. */
  setActivitiesCount(classId: string, count: number): void {
    runInAction(() => (this.#activities = { ...this.#activities, [classId]: count }));
  }

  /** Before the next count comes: a student has answered one, for instance. */
  updateBadgeCount(delta: number, classId: string): void {
    this.setActivitiesCount(classId, Math.max(this.getUnreadActivitiesCount(classId) + delta, 0));
  }

  getTotalUnreadForClass(classId: string): number {
    return notificationService.getTotalUnreadForClass(classId) + this.getUnreadActivitiesCount(classId);
  }

  /** Families have tabs with numbers of their own. */
  getTotalUnreadCount(role: Role): number {
    if (role === "parent") return 0;
    const activities = Object.values(this.#activities).reduce((sum, count) => sum + count, 0);
    return notificationService.getTotalUnreadCountForAllClasses() + activities + this.schoolBadgeCount;
  }

  getParentUnreadHome(): number {
    return notificationService.getParentHomeCount();
  }

  setUnreadMessages(count: number): void {
    runInAction(() => (this.unreadMessages = count));
  }

  incrementSchoolBadgeCount(): void {
    runInAction(() => (this.schoolBadgeCount = 1));
  }

  resetSchoolBadgeCount(): void {
    runInAction(() => (this.schoolBadgeCount = 0));
  }

  clearBadgeCountsCache(): void {
    notificationService.clearNotificationInfo();
    runInAction(() => {
      this.#activities = {};
      this.schoolBadgeCount = 0;
    });
  }
}

export const badgeCountsService = new BadgeCountsService();
