/*
 * Plugs the push tool into the service by naming its schema, giving some demo people phones and
 * binding its addresses to their handlers. Each handler is wrapped in `forStaff`, so the staff
 * check runs before any of its own code.
 */
import { person } from "../../rights";
import { DEMO } from "../../people/demo";
import type { Subsystem } from "../../subsystem";
import { forStaff } from "../rights";
import { generateAudience } from "./audience";
import { previewUsers } from "./constraints";
import { previewPayload } from "./payload";
import { audienceStats, sendPush } from "./sending";

/** A word to many people on their phones: first they are written down, then it is sent. */
export const pushes: Subsystem = {
  schema: new URL("schema.sql", import.meta.url),

  makeDemoData({ db }) {
    // The teacher stands in both lists and so owns two phones. The kind is part of the token,
    // which keeps the two rows apart.
    const phones = { apn: [DEMO.staff, DEMO.teacher, DEMO.family], gcm: [DEMO.coteacher, DEMO.teacher] };
    for (const [kind, people] of Object.entries(phones)) {
      for (const person_id of people)
        db.put("push_token", { token: `${kind}-${person_id}`, person_id, kind });
    }
  },

  addRoutes(api) {
    const address = "/api/admin/tool/send_user_push";
    api.get(`${address}/preview_users`, person, forStaff(previewUsers));
    api.post(`${address}/preview_payload`, person, forStaff(previewPayload));
    api.post(`${address}/generate_csv`, person, forStaff(generateAudience));
    api.get(`${address}/get_task_stats`, person, forStaff(audienceStats));
    api.post(`${address}/send_push`, person, forStaff(sendPush));
  },
};
