/*
 * Decides which tabs a person gets in a class, what each does when opened, and which of them an
 * address belongs to. getClassTabs reads the role, the badge counts and the class anew on each
 * call, so it should be called while drawing in an observer to keep up with them. findTab works
 * from the path alone. A new tab needs an entry in both places, or it is marked only when the host
 * names it.
 */
import { FEED_TYPES, SELECTED_FEED_TYPES } from "../../console/constants/states";
import { journalCalendars } from "../../console/data/calendars";
import { badgeCountsService } from "../../console/navigation/badge_counts_service";
import { getJournalPath } from "../../console/navigation/journal_path";
import { navService } from "../../console/navigation/nav_service";
import { accountStore } from "../../core/account/account_store";
import type { ClassInfo } from "../../core/records/class_info";
import { trackScreenEvent } from "../../core/tracking/analytics";
import { Activities } from "../../design/icons/activities";
import { Blog } from "../../design/icons/blog";
import type { Icon } from "../../design/icons/create_icon";
import { Journal } from "../../design/icons/journal";
import { Notifications } from "../../design/icons/notifications";
import { Progress } from "../../design/icons/progress";

export type ClassTabKey = keyof typeof SELECTED_FEED_TYPES;

interface ClassTab {
  key: ClassTabKey;
  label: string;
  icon: Icon;
  /**
   * Tabs without one, such as Progress and Blog, are drawn without a test id.
   */
  testId?: string;
  /** What waits there. */
  badge?: number;
  open: () => void;
}

/**
 * The patterns must not overlap. The one for the journal ends after the class id or goes on with
 * "/display/", so "/class/c1" is the journal while "/class/c1/progress-dashboard/activities"
 * passes it by and matches "skills".
 */
const ADDRESSES: [ClassTabKey, RegExp][] = [
  ["journal", /^\/(class|student\/feed)\/[^/]+(\/display\/.*)?$/],
  ["prompts", /^\/activities\/class\//],
  ["inbox", /^\/(class_notifications\/|parent\/notifications)/],
  ["skills", /^\/class\/[^/]+\/progress-dashboard\//],
  ["blog", /^\/blog\//],
];

/** The tab of the next screen, which may still be on its way. */
export function findTab(path: string): ClassTabKey | undefined {
  // Undefined for an address that matches none, and the caller then falls back to the tab its host
  // names.
  return ADDRESSES.find(([, pattern]) => pattern.test(path))?.[0];
}

/** The screens of a class that the person may open. */
export function getClassTabs(classId: string, classInfo: Partial<ClassInfo>): ClassTab[] {
  const { currentRole } = accountStore;
  const isStudent = currentRole === "student";
  const isShared = accountStore.isClassCodeSharedStudent();
  const { blog_id, blog_enabled } = classInfo;
  // Entries whose condition isn't met become false or undefined and keep the others in their order
  // on the screen.
  const tabs: (ClassTab | false | undefined)[] = [
    {
      key: "journal",
      label: "Journal",
      icon: Journal,
      testId: ":journal-tab",
      open: () => switchFeed("journal", getJournalPath({ classId, feedType: "journal" }), classId),
    },
    {
      key: "prompts",
      label: "Activities",
      icon: Activities,
      testId: ":activities-tab",
      badge: badgeCountsService.getClassBadgeCounts(classId).activityCount,
      // Students begin with their pending activities. Everybody else, shared students included,
      // opens the tab without a filter.
      open: () => goToActivities(classId, isStudent && !isShared ? "pending" : undefined),
    },
    !isShared &&
      currentRole !== "org_admin" && {
        key: "inbox",
        label: "Notifications",
        icon: Notifications,
        testId: ":notifications-tab",
        badge:
          currentRole === "parent"
            ? badgeCountsService.getParentNotificationCount()
            : badgeCountsService.getClassBadgeCounts(classId).notificationCount,
        // A parent's address has no class id, as their notifications aren't divided by class here,
        // and the badge takes its count from the matching source.
        open: () =>
          navService.goToPath(
            currentRole === "parent"
              ? "/parent/notifications"
              : `/class_notifications/${encodeURIComponent(classId)}`,
          ),
      },
    !isStudent && {
      key: "skills",
      label: "Progress",
      icon: Progress,
      open: () => {
        track("ProgressTab", classId);
        // Encoding keeps an id with a slash in one segment of the path, which the patterns above
        // rely on.
        navService.goToPath(`/class/${encodeURIComponent(classId)}/progress-dashboard/activities`);
      },
    },
    blog_enabled &&
      (!isStudent || Boolean(blog_id)) && {
        key: "blog",
        label: "Blog",
        icon: Blog,
        open: () => {
          // The class may have a null blog_id, which becomes undefined. Students don't get the tab
          // in that case, but others do as soon as blogs are enabled.
          const place = { classId, feedType: FEED_TYPES.blog, blogId: blog_id ?? undefined };
          switchFeed("blog", getJournalPath(place), classId);
        },
      },
  ];
  // Removes what the unmet conditions left behind, so callers receive real tabs only.
  return tabs.filter((tab) => typeof tab === "object");
}

function track(event: string, classId: string): void {
  trackScreenEvent(event, "", { class_id: classId });
}

/** The calendar begins anew. */
function switchFeed(key: "journal" | "blog", path: string, classId: string): void {
  track(key === "journal" ? "JournalTab" : "BlogTab", classId);
  // Dropped before navigating, so the old calendar is gone by the time the next screen asks for
  // one.
  journalCalendars.drop(classId);
  navService.goToPath(path);
}

function goToActivities(classId: string, filter?: string): void {
  track("ActivitiesTab", classId);
  navService.goToClassActivitiesTab(classId, filter);
}
