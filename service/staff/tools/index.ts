import { person } from "../../rights";
import type { Subsystem } from "../../subsystems";
import { forStaff } from "../rights";
import { copyLibrary } from "./copy_library";

/** What support does to many at once, or too rarely for a page of its own. */
export const tools: Subsystem = {
  schema: "",

  addRoutes(api) {
    api.post("/api/admin/tool/copy_prompt_library", person, forStaff(copyLibrary));
  },
};
