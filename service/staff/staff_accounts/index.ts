/*
 * Lets staff list staff accounts, open one and change its rights. All handlers pass through
 * forStaff; editing has a further check inside its own handler.
 */
import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { editStaffAccount, staffAccount, staffAccounts as listAccounts } from "./staff_accounts";

/** Who belongs to Kivora's staff. */
export const staffAccounts: Subsystem = {
  addRoutes(api) {
    api.get("/api/admin/admins_config", person, forStaff(listAccounts));
    api.get("/api/admin/admins_config/user", person, forStaff(staffAccount));
    api.post("/api/admin/admins_config/user", person, forStaff(editStaffAccount));
  },
};
