import { dayjs } from "../../strings";
import type { BlogRoute } from "../blog_router";
import type { PostFilter } from "../post/blog_posts";

/** The day that a path names by an instant in it, if it names one. */
export function dayOf({ params }: BlogRoute): Date | undefined {
  const seconds = Number(params.timestamp);
  const day = new Date(seconds * 1000);
  return params.timestamp === undefined || Number.isNaN(day.getTime()) ? undefined : day;
}

/** The service names a day by its midnight in UTC, wherever the reader is. */
export const dayKey = (day: Date) => Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()) / 1000;

export const pathOfDay = (day: Date) => `/date/${dayjs(day).startOf("day").unix()}`;

export function filterOf(route: BlogRoute): PostFilter {
  const day = dayOf(route);
  const { student_id, folder_id } = route.params;
  return day ? { day_timestamp: dayKey(day) } : { student_id, folder_id };
}

export function pathOf(studentId?: string, folderId?: string): string {
  const [student, folder] = [studentId, folderId].map((id) => id && encodeURIComponent(id));
  if (student) return `/student/${student}${folder ? `/${folder}` : ""}`;
  return folder ? `/folder/${folder}` : "/";
}
