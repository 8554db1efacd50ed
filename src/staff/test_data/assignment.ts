import { MOST_ACTIVITIES, type TestAnswerStatus } from "../../core/records/test_data";
import { dayjs } from "../../strings";

/** In the order in which they are sent. */
export const STATUSES: readonly { value: TestAnswerStatus; label: string }[] = [
  { value: "none", label: "No Response" },
  { value: "draft", label: "Draft" },
  { value: "unapproved", label: "Unapproved" },
  { value: "approved", label: "Approved" },
];

export interface AssignmentForm {
  classId: string;
  start: Date | null;
  end: Date | null;
  count: string;
  skillIds: string;
  statuses: readonly TestAnswerStatus[];
}

/** What keeps it from being sent, in words. */
export function findFault({ classId, start, end, count, statuses }: AssignmentForm): string | undefined {
  if (!classId.trim() || !start || !end) return "Must provide class ID and start/end dates";
  const number = Number(count);
  if (!Number.isInteger(number) || number < 1 || number > MOST_ACTIVITIES) {
    return `Please provide the number of prompts you want, up to ${MOST_ACTIVITIES}.`;
  }
  if (dayjs(start).isAfter(end, "day")) return "Start Date must be before End Date";
  return statuses.length ? undefined : "At least one status option must be checked.";
}

/** The beginning of the day where the page is open, in seconds. */
export const dayInSeconds = (date: Date): number => dayjs(date).startOf("day").unix();
