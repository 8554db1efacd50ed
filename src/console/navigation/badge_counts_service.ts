import { observable, observableRef, runInAction } from "mobx";
import type { Role } from "../../core/records/account";
import type { ParentCounts, StudentClassCounts, TeacherClassCounts } from "../../core/records/dashboard";
import { registerService } from "../services";

type ClassCounts = Record<string, TeacherClassCounts | StudentClassCounts>;

/** The unread numbers that come with a dashboard. Whoever draws one is drawn again when it changes. */
export class BadgeCountsService {
  @observableRef accessor #classes: ClassCounts = {};
  /** 1 while a teacher has yet to choose their school. */
  @observable accessor schoolBadgeCount = 0;

  setBadgeCounts(counts: ClassCounts | ParentCounts, role: Role): void {
    // Families have tabs with numbers of their own.
    runInAction(() => (this.#classes = role === "parent" ? {} : (counts as ClassCounts)));
  }

  getTotalUnreadForClass(classId: string): number {
    return Object.values(this.#classes[classId] ?? {}).reduce((sum, count) => sum + count, 0);
  }

  getTotalUnreadCount(role: Role): number {
    if (role === "parent") return 0;
    return Object.keys(this.#classes).reduce(
      (sum, classId) => sum + this.getTotalUnreadForClass(classId),
      this.schoolBadgeCount,
    );
  }

  incrementSchoolBadgeCount(): void {
    runInAction(() => (this.schoolBadgeCount = 1));
  }

  resetSchoolBadgeCount(): void {
    runInAction(() => (this.schoolBadgeCount = 0));
  }

  clearBadgeCountsCache(): void {
    runInAction(() => {
      this.#classes = {};
      this.schoolBadgeCount = 0;
    });
  }
}

declare module "../services" {
  interface Services {
    badgeCountsService: BadgeCountsService;
  }
}
registerService("badgeCountsService", () => new BadgeCountsService());
