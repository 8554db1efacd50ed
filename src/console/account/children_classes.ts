import { get } from "../../core/api/request";
import type { RecordList } from "../../core/records/account";
import type { ChildClass } from "../../core/records/family";
import { LastReply } from "../data/last_reply";

const classesOfChild = new LastReply<ChildClass[]>();

/** Of the child that a family member looks at. Rejects with an `ApiError`. */
export function getChildrenClasses(child_id: string): Promise<ChildClass[]> {
  return classesOfChild.load(child_id, async () => {
    const { objects } = await get<RecordList<ChildClass>>("/api/person/parent/child_classes", { child_id });
    return objects;
  });
}
