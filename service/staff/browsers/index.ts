import { person } from "../../rights";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { graph } from "./graph";
import { lookUpObject } from "./look_up_object";

/** Records as they are stored, for those who look for a fault. */
export const browsers: Subsystem = {
  graphql: graph,

  addRoutes(api) {
    api.get("/api/admin/tool/look_up_dynamo_object", person, forStaff(lookUpObject));
  },
};
