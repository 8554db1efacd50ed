import { accountStore } from "../../core/account/account_store";
import { TEACHERS_FOLDERS } from "../../core/records/item";
import type { ClassFolder } from "../../core/records/class_info";
import { FEED_TYPES } from "../constants/states";
import { journalCalendars } from "../data/calendars";
import { classDataManager } from "../data/class_data_manager";
import type { RouteParams } from "../router/search";
import { navService } from "./nav_service";

/** What the address of a journal says: whose posts, from which folder, of which day. */
interface JournalPlace {
  classId: string;
  feedType?: string;
  blogId?: string;
  /** Seconds. */
  timestamp?: string;
  folderId?: string;
  studentOrGroupId?: string | null;
}

const encode = encodeURIComponent;

export function getJournalPath(place: JournalPlace): string {
  const { classId, feedType = FEED_TYPES.approved, blogId, timestamp, folderId, studentOrGroupId } = place;
  const isStudent = accountStore.currentRole === "student";
  const journal = `${isStudent ? "/student/feed" : "/class"}/${encode(classId)}/display/${encode(feedType)}`;
  const blog = `/blog/${encode(classId)}${blogId ? `/${encode(blogId)}` : ""}`;
  return [
    feedType === FEED_TYPES.blog ? blog : journal,
    timestamp && `/timestamp/${encode(timestamp)}`,
    folderId && `/folder/${encode(folderId)}`,
    studentOrGroupId && `/${encode(studentOrGroupId)}`,
  ]
    .filter(Boolean)
    .join("");
}

export interface JournalFilter {
  studentId?: string;
  groupId?: string;
  folderId?: string;
}

export function getFeedType({ feedType = FEED_TYPES.approved }: RouteParams): string {
  return feedType === "journal" ? FEED_TYPES.approved : feedType;
}

/** Staff's addresses end with either a student or a group. */
export function readFilter({ studentOrGroupId, studentId, folderId }: RouteParams): JournalFilter {
  if (studentOrGroupId?.startsWith("person_group.")) return { groupId: studentOrGroupId, folderId };
  return { studentId: studentOrGroupId ?? studentId, folderId };
}

/** Also those that every class has for its teachers alone. */
export function findFolder(classId: string, folderId: string | undefined): Partial<ClassFolder> | null {
  const own = TEACHERS_FOLDERS.find(({ tag_id }) => tag_id === folderId);
  return own ?? (folderId ? classDataManager.getFolder(classId, folderId) : null);
}

/** The calendar counts anew for other people and folders. */
export function goToJournal(place: JournalPlace): void {
  journalCalendars.change(place.classId, { counts: undefined });
  navService.goToPath(getJournalPath(place));
}
