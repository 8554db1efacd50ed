import { APPROVAL_STATUS } from "../../core/records/enums";
import type { ActivityResponse } from "../../core/records/progress";
import { STATUSES } from "../marks/statuses";

export interface ProgressStatus {
  assignedCount: number;
  /** Grades how much is done; nothing where nothing is assigned. */
  progressStatusColor?: string;
  countByApprovalStatus: ReadonlyMap<APPROVAL_STATUS | undefined, number>;
}

/** The most percent that each colour stands for, by the number of colours of the class; the first colour is no score's. */
const GRADES: Partial<Record<number, [most: number, color: number][]>> = {
  4: [
    [50, 1],
    [75, 2],
    [100, 3],
  ],
  5: [
    [50, 1],
    [75, 2],
    [99, 3],
    [100, 4],
  ],
  6: [
    [50, 1],
    [75, 3],
    [99, 4],
    [100, 5],
  ],
  7: [
    [50, 1],
    [75, 4],
    [99, 5],
    [100, 6],
  ],
};
const OWN_COLORS = ["", "#962D3D", "#F8C254", "#66B26A", "#356C3B"];

/** How much of what is assigned has been approved. */
export function getProgressStatus(
  cells: readonly ActivityResponse[],
  colorScheme: readonly string[],
): ProgressStatus {
  const counts = new Map<APPROVAL_STATUS | undefined, number>([...STATUSES.keys()].map((key) => [key, 0]));
  for (const { approval_status } of cells) {
    counts.set(approval_status, (counts.get(approval_status) ?? 0) + 1);
  }
  const percent = (counts.get(APPROVAL_STATUS.APPROVED)! / cells.length) * 100;
  const grades = GRADES[colorScheme.length];
  const grade = (grades ?? GRADES[5])!.find(([most]) => percent <= most);
  return {
    assignedCount: cells.length,
    progressStatusColor: grade && (grades ? colorScheme : OWN_COLORS)[grade[1]],
    countByApprovalStatus: counts,
  };
}
