/*
 * Puts the staff tools for blocked words, link previews and message counts on their routes. All
 * four are POST routes for a signed-in `person`, and `forStaff` wraps each handler, so the
 * handlers themselves hold no check of rights.
 */
import { person } from "../../../rights";
import type { Subsystem } from "../../../subsystem";
import { forStaff } from "../../rights";
import { addWords, removeWord } from "./blocklists";
import { invalidatePreview } from "./link_previews";
import { recountMessages } from "./message_counts";

/** What people may write, and what they see of links and messages. */
export const contentTools: Subsystem = {
  addRoutes(api) {
    api.post("/api/admin/tool/update_bad_words/add", person, forStaff(addWords));
    api.post("/api/admin/tool/update_bad_words/remove", person, forStaff(removeWord));
    api.post("/api/admin/tool/invalidate_link_preview", person, forStaff(invalidatePreview));
    api.post("/api/admin/tool/recalculate_user_messaging_counts", person, forStaff(recountMessages));
  },
};
