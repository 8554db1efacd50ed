/*
 * Deletes the skills of an org in two requests: the first fetches how much would be affected, and
 * the second, sent only after those counts were shown and confirmed, begins the deletion. A falsy
 * reply or a refusal ends the run at that step, so nothing later happens.
 */
import { useState } from "react";
import { get, post } from "../../../core/api/request";
import type { SkillsDeletion } from "../../../core/records/support_tools";
import { Checkbox } from "../../../design/core/checkbox";
import { ask, flash } from "../../../design/dialogs/ask";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

const FLASH_MS = 1500;

export function DeleteSkills() {
  const [onlyArchived, setOnlyArchived] = useState(false);
  const [schoolId, setSchoolId] = useState("");

  const remove = async (wait: Wait) => {
    // One object serves both requests, so the counts in the question are asked for with the same
    // org and the same archived choice as the deletion.
    const params = { org_id: schoolId, only_delete_archived: onlyArchived };
    const preview = await wait(get<SkillsDeletion>("/api/admin/tool/get_delete_all_skills_info", params));
    if (!preview) return;
    // With 12 items and 3 skills in the reply, the question speaks of skills removed from 12 items
    // and 3 skills deleted.
    const { num_items_affected_by_bulk_skills_delete: items, num_skills_to_delete: skills } = preview;
    const isSure = await ask({
      title: "Confirm Bulk Delete Skills",
      message: `Performing this bulk delete will remove skills from ${items} items and delete ${skills} skills!`,
    });
    if (!isSure) return;
    if (!(await wait(post("/api/admin/tool/delete_all_skills", params)))) return;
    await flash("Schoolwide Skills Delete Task Initiated", FLASH_MS);
  };

  return (
    <ToolForm button="Bulk Delete Org Skills" isReady={schoolId.trim() !== ""} run={remove}>
      <Checkbox
        label="Delete Only Archived Skills"
        checked={onlyArchived}
        onChange={(_, isOn) => setOnlyArchived(isOn)}
      />
      <TextBox label="Org Id" value={schoolId} onChange={setSchoolId} />
    </ToolForm>
  );
}
