import { readFileSync } from "node:fs";
import { actor, anyone, person } from "../rights";
import type { Subsystem } from "../subsystems";
import { requiredConsents } from "./consents";
import { accountInfo, updatePushSettings, updateSettings } from "./settings";

export const accounts: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),

  addRoutes(api) {
    api.get("/api/app/data_protection", anyone, ({ service, parameters }) => ({
      data_protections: requiredConsents(service, parameters.optionalText("role")),
    }));
    api.get("/api/person/info_v2", person, accountInfo);
    api.post("/api/person/update_settings", person, updateSettings);
    api.post("/api/person/update_push_notification_settings", actor, updatePushSettings);
  },
};
