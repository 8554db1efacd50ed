import { accountStore } from "../../core/account/account_store";
import { TEACHERS_FOLDERS } from "../../core/records/item";
import type { ClassFolder } from "../../core/records/class_info";
import { FEED_TYPES } from "../constants/states";
import { journalCalendars } from "../data/calendars";
import { classDataManager } from "../data/class_data_manager";
import type { RouteParams } from "../router/search";
import { navService } from "./nav_service";

export interface JournalFilter {
  studentId?: string;
  groupId?: string;
  folderId?: string;
}

/** What the address of a journal says: whose posts, from which folder, of which day. */
export interface JournalPlace extends JournalFilter {
  classId: string;
  feedType?: string;
  blogId?: string;
  /** Seconds. */
  timestamp?: string;
}

const encode = encodeURIComponent;

export function getJournalPath(place: JournalPlace): string {
  const { classId, feedType = FEED_TYPES.approved, blogId, timestamp, folderId } = place;
  const studentOrGroupId = place.studentId ?? place.groupId;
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

export function getFeedType({ feedType = FEED_TYPES.approved }: RouteParams): string {
  return feedType === "journal" ? FEED_TYPES.approved : feedType;
}

/** Staff's addresses end with either a student or a group. */
export function readFilter({ studentOrGroupId, studentId, folderId }: RouteParams): JournalFilter {
  if (studentOrGroupId?.startsWith("person_group.")) return { groupId: studentOrGroupId, folderId };
  return { studentId: studentOrGroupId ?? studentId, folderId };
}

/** What the service calls the filters. For calendars and PDFs a folder is a `tag_id`. */
export function filterParams({ studentId, groupId, folderId }: JournalFilter, folder = "folder_id") {
  return { student_id: studentId, [folder]: folderId, student_group_id: groupId };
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
