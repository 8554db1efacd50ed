import { dialog } from "../../design/dialogs/open_dialog";

/** The older ways to set up a school by file: a whole roster with new classes, or the skills. */

const PAGES = { maxWidth: "sm", fillsPhones: true } as const;

export const openRosterDialog = dialog(() => import("./roster_dialog"), { name: "importRoster", ...PAGES });

export const openSkillsDialog = dialog(() => import("./skills_dialog"), { name: "importSkills", ...PAGES });
