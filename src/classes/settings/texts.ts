import { orTell } from "../../console/alerts/or_tell";
import { saveChanges } from "../../console/alerts/save_changes";
import { classDataManager } from "../../console/data/class_data_manager";
import { router } from "../../console/router/console_router";
import { post } from "../../core/api/request";
import type { ClassInfo } from "../../core/records/class_info";
import { EditedRecord } from "../../core/store/edited_record";
import { renew } from "../../core/store/renew";
import { refreshDashboard } from "../refresh_dashboard";

type RosterIds = Pick<ClassInfo, "clever_ids" | "classlink_ids">;

interface ClassText {
  label: string;
  /** Of its page. */
  title: string;
  placeholder?: string;
  longest?: number;
  /** Names the button that brings the saved text back. */
  undo?: string;
  read: (info: Partial<ClassInfo>) => string | undefined;
  /** Where it rejects, they hear why, and may stay to mend what they have typed. */
  save: (class_id: string, typed: string, former: string) => Promise<unknown>;
}

const TEXTS = {
  edit_name: {
    label: "Class name",
    title: "Edit Class Name",
    longest: 200,
    read: ({ name }) => name,
    save: saveName,
  },
  edit_clever_ids: rosterIds("clever", "Clever IDs", "Enter comma separated Clever IDs"),
  edit_classlink_ids: rosterIds("classlink", "ClassLink IDs", "Enter comma separated Classlink IDs"),
} satisfies Record<string, ClassText>;

export type TextPage = keyof typeof TEXTS;

/** What is written of a class, by the page on which one does it. */
export const CLASS_TEXTS: Record<TextPage, ClassText> = TEXTS;

/** A blank name changes nothing. */
async function saveName(class_id: string, typed: string, former: string): Promise<void> {
  const name = new EditedRecord({ class_name: former });
  name.change({ class_name: typed.trim() || former });
  if (!name.holdsWork) return;
  const send = (changes: object) => classDataManager.edit(class_id, changes);
  const saved = await saveChanges(name, { class_name: TEXTS.edit_name.label }, send);
  // A colleague's name stays.
  if (!saved) await classDataManager.load(class_id, { fresh: true });
  void refreshDashboard();
}

/** What the class is called in a roster of its school. Ids that are refused are given up: the list shows those that hold. */
function rosterIds(integration_type: "clever" | "classlink", label: string, placeholder: string): ClassText {
  return {
    label,
    title: `Edit ${label}`,
    placeholder,
    undo: "Reset",
    read: (info) => info[`${integration_type}_ids`]?.join(","),
    async save(class_id, third_party_ids) {
      const held = classDataManager.get(class_id);
      const params = {
        class_id,
        integration_type,
        third_party_ids,
        remove_third_party_ids: !third_party_ids.trim(),
        org_id: router.current?.params.orgId ?? held.org_id,
      };
      const reply = await orTell(post<{ class: RosterIds }>("/api/class/edit_third_party_ids", params));
      if (reply) renew(held, reply.class, ["clever_ids", "classlink_ids", "integration_type"]);
    },
  };
}
