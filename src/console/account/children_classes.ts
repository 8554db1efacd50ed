import { get } from "../../core/api/request";
import type { ClassSummary, RecordList } from "../../core/records/account";
import { LastReply } from "../data/last_reply";

const classesOfChild = new LastReply<ClassSummary[]>();

/** Of the child that a family member looks at. Rejects with an `ApiError`. */
export function getChildrenClasses(child_id: string): Promise<ClassSummary[]> {
  return classesOfChild.load(child_id, async () => {
    const { objects } = await get<RecordList<ClassSummary>>("/api/person/parent/child_classes", { child_id });
    return objects;
  });
}
