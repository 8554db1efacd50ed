/*
 * Registers the routes for exporting, importing and moving stored data, together with the schema
 * they need. Each handler is wrapped in `forStaff`, and the schema is found relative to this
 * module, so `schema.sql` has to stay beside it.
 */
import { person } from "../../../rights";
import type { Subsystem } from "../../../subsystem";
import { forStaff } from "../../rights";
import { assetInfo, overwriteAsset } from "./assets";
import { childData } from "./child_data";
import { exportData } from "./csv/exports";
import { importData } from "./csv/imports";
import { fetchKeptFile } from "./csv/kept_files";
import { moveToRegion } from "./regions";

/** Where stored data lies, and ways to get it out, changed and in again. */
export const dataTools: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  addRoutes(api) {
    // Although it is a GET, it changes the school's settings and starts a job, so it is registered
    // with `getOnce`, unlike the GET routes that look something up.
    api.getOnce("/api/admin/tool/set_org_data_region", person, forStaff(moveToRegion));
    api.get("/api/admin/util/download_student_data", person, forStaff(childData));
    api.post("/api/admin/tool/bulk_updater/get_export_data", person, forStaff(exportData));
    api.post("/api/admin/tool/bulk_updater/fetch_input_file", person, forStaff(fetchKeptFile));
    api.post("/api/admin/tool/bulk_updater/upload_data", person, forStaff(importData));
    api.get("/api/admin/tool/get_item_reference_info", person, forStaff(assetInfo));
    api.post("/api/admin/tool/overwrite_s3_asset", person, forStaff(overwriteAsset));
  },
};
