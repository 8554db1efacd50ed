import { anyone, person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { makeDemoUpdates } from "./demo";
import { blankFile, downloadData } from "./download";
import { importFile } from "./imports";
import { uploadFile } from "./uploads";

/** A school's classes, people, skills and lesson settings, changed many at a time by file. */
export const bulkUpdate: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  addRoutes(api) {
    api.open("/api/org/blank_bulk_data_csv", anyone, blankFile);
    api.get("/api/org/download_bulk_data_csv", person, downloadData);
    api.post("/api/org/upload_bulk_updater_csv", person, uploadFile);
    api.post("/api/org/import_bulk_updater_csv", person, importFile);
  },

  makeDemoData: makeDemoUpdates,
};
