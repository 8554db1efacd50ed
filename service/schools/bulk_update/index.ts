import { anyone } from "../../rights";
import type { Subsystem } from "../../subsystems";
import { blankFile } from "./download";

/** A school's classes, people, skills and lesson settings, changed many at a time by file. */
export const bulkUpdate: Subsystem = {
  schema: "",

  addRoutes(api) {
    api.open("/api/org/blank_bulk_data_csv", anyone, blankFile);
  },
};
