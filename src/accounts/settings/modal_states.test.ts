/*
 * Checks the title and the back target that `moveBetween` gives for single moves, one row each,
 * with "Priya" as the name.
 */
import { beforeAll, expect, test } from "vitest";
import { loadi18nNamespaces } from "../../strings";
import { moveBetween, type ModalState } from "./modal_states";

// Some titles come from `t`, so the texts must be loaded before any row runs.
beforeAll(loadi18nNamespaces);
const MFA = "Multi-Factor Authentication";

// The rows between `currentClasses` and `addClasses` show that back doesn't loop: adding leads
// back to the list, and the list then to the main menu.
test.each<[from: ModalState, to: ModalState, title: string | undefined, back: ModalState]>([
  ["mainMenu", "updateEmail", "Update Email", "mainMenu"],
  ["mainMenu", "currentClasses", "Priya's Current Classes", "mainMenu"],
  ["currentClasses", "addClasses", "Add Priya to Classes", "currentClasses"],
  ["addClasses", "currentClasses", "Priya's Current Classes", "mainMenu"],
  ["removeTeacherWarning", "teacherRemoved", "Priya Successfully Removed", "removeTeacherWarning"],
  ["twoFactorAuthentication", "twoFactorAuthentication:setup", MFA, "twoFactorAuthentication"],
  ["twoFactorAuthentication:setup", "twoFactorAuthentication", MFA, "mainMenu"],
  ["twoFactorAuthentication:setup", "twoFactorAuthentication:success", MFA, "mainMenu"],
  ["twoFactorAuthentication:success", "mainMenu", "Account Settings", "mainMenu"],
])("from %s to %s", (from, to, title, back) => {
  expect(moveBetween(from, to, "Priya")).toEqual({ title, back });
});
