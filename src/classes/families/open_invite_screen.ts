import { navService } from "../../console/navigation/nav_service";
import type { ClassInfo } from "../../core/records/class_info";
import { dialog, dialogStack } from "../../design/dialogs/open_dialog";
import { loadPressedClass, openAddStudentNuxModal } from "../students/dialogs";
import { openFamilyAccess } from "./dialogs";

const openNoStudents = dialog(() => import("./no_students"), {
  name: "noStudents",
  fullWidth: false,
  maxWidth: "xs",
});

type InvitingClass = Pick<ClassInfo, "class_id" | "parent_access"> & Partial<Pick<ClassInfo, "students">>;

/** Every screen from which teachers invite families begins here: it depends on the class what comes first. */
export function openFamilyInviteScreen({ class_id, parent_access, students }: InvitingClass): void {
  if (!students?.objects.some(({ is_sample_student }) => !is_sample_student)) {
    void tellNoStudents(class_id);
  } else if (parent_access) {
    // The settings and lists from which one comes would lie over it.
    dialogStack.leave();
    navService.goToPath(`/invite_families/${encodeURIComponent(class_id)}`);
  } else {
    openFamilyAccess({ classId: class_id });
  }
}

/** For screens that know only the id: what comes first depends on the whole class. */
export async function inviteFamilies(classId: string): Promise<void> {
  const classInfo = await loadPressedClass(classId);
  if (classInfo) openFamilyInviteScreen(classInfo);
}

async function tellNoStudents(classId: string): Promise<void> {
  if (await openNoStudents().result) void openAddStudentNuxModal(classId);
}
