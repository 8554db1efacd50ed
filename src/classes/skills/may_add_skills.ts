import { accountStore } from "../../core/account/account_store";
import { tell } from "../../design/dialogs/ask";

/** Administrators add skills for the whole school, elsewhere: they are told where. */
export function mayAddSkills(): boolean {
  const isSchools = accountStore.currentRole === "org_admin";
  if (isSchools) {
    void tell({
      title: "Add Skills from School Dashboard",
      message:
        "To add skills to your school, please go to the Skills tab of your school dashboard and click the “Add New Skill” button.",
    });
  }
  return !isSchools;
}
