import { person } from "../../rights";
import type { Subsystem } from "../../subsystems";
import { forStaff } from "../rights";
import { ambassadorSummary, makeAmbassadors } from "./ambassadors";
import { copyLibrary } from "./copy_library";
import { familyAccount, pendingParent } from "./families";
import { transferSummary, transferTeachers } from "./transfer_teachers";

/** What support does to many at once, or too rarely for a page of its own. */
export const tools: Subsystem = {
  schema: "",

  addRoutes(api) {
    // People
    api.get("/api/org/remove_child_tool", person, forStaff(familyAccount));
    api.get("/api/admin/tool/lookup_pending_parent", person, forStaff(pendingParent));
    api.post("/api/admin/tool/copy_prompt_library", person, forStaff(copyLibrary));
    api.get("/api/admin/util/get_bulk_ambassador_summary", person, forStaff(ambassadorSummary));
    api.post("/api/admin/util/bulk_edit_ambassador_status", person, forStaff(makeAmbassadors));
    api.get("/api/admin/util/get_bulk_teacher_transfer_summary", person, forStaff(transferSummary));
    api.post("/api/admin/util/bulk_transfer_teachers_to_org", person, forStaff(transferTeachers));
  },
};
