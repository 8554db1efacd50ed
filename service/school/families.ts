import { ServiceError } from "../http/errors";
import type { Service } from "../service";
import { findClassCode } from "./class_codes";
import { classSettings } from "./class_settings";
import { classRow } from "./presenters";
import { isFamilyOf, isStudentOf } from "./rights";

interface FamilyLink {
  parentId: string;
  childId: string;
  classId: string;
  /** The code from the child's handout. Without it the teacher has to let the family member in. */
  code?: string;
}

/** Connects a family member to a student and says whether the teacher still has to approve it. */
export function connectFamily(service: Service, { parentId, childId, classId, code }: FamilyLink): boolean {
  const { db, now } = service;
  if (!isStudentOf(db, childId, classId) || childId === parentId) {
    throw new ServiceError(
      404,
      "This student isn't in the class.",
      "Please ask the teacher for a new invitation.",
    );
  }
  if (!classSettings(classRow(db, classId)!.settings).parent_access) {
    throw new ServiceError(
      403,
      "This class isn't open to families yet.",
      "Please ask the teacher to open it.",
    );
  }
  const found = code === undefined ? undefined : findClassCode(service, code, ["family"]);
  if (code !== undefined && (found?.class_id !== classId || found.person_id !== childId)) {
    throw new ServiceError(404, "This code has ended.", "Please ask the teacher for a new one.");
  }
  const approved = found !== undefined || isFamilyOf(db, parentId, childId);
  db.put("family", { parent_id: parentId, child_id: childId, approved, create_date: now() });
  return !approved;
}
