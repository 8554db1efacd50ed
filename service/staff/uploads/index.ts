import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { uploadStaticFile } from "./uploads";

/** Files that staff put where everybody can read them. */
export const uploads: Subsystem = {
  addRoutes(api) {
    api.post("/api/admin/tool/upload_static_file", person, forStaff(uploadStaticFile));
  },
};
