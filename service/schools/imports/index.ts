import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { endForsakenImports, lastRosterFile, rosterLog, uploadRoster } from "./roster_import";
import { importSkills, uploadSkills } from "./skills_import";

/** Whole rosters with new classes, teachers and students, and a school's skills, from one file each. */
export const imports: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  startWork: endForsakenImports,

  addRoutes(api) {
    api.post("/api/org/upload_org", person, uploadRoster);
    api.get("/api/org/get_csv_file", person, lastRosterFile);
    api.get("/api/org/get_log_file", person, rosterLog);
    api.post("/api/org/upload_skills_csv", person, uploadSkills);
    api.post("/api/org/import_skills", person, importSkills);
  },
};
