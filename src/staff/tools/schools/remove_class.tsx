/*
 * Asks the server to remove a class from an org, with or without its students. Both ids are
 * checked first, then the staff member confirms, and only then is the request sent. It starts work
 * that finishes later, so the closing message speaks of a beginning and an email.
 */
import { useState } from "react";
import { post } from "../../../core/api/request";
import { Checkbox } from "../../../design/core/checkbox";
import { ask, tell } from "../../../design/dialogs/ask";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

export function RemoveClass() {
  const [classId, setClassId] = useState("");
  const [schoolId, setSchoolId] = useState("");
  // Starts ticked, so students are removed too unless somebody unticks the box.
  const [removesStudents, setRemovesStudents] = useState(true);

  const remove = async (wait: Wait) => {
    // The form is given no isReady condition, so blank ids are caught here, each with its own
    // message, before the question is asked.
    if (!classId.trim()) return tell({ message: "Missing Class Id" });
    if (!schoolId.trim()) return tell({ message: "Missing Org Id" });
    const isSure = await ask({
      title: "Warning",
      message:
        "Are you sure you want to remove this class? Make sure the appropriate checkboxes are checked before continuing.",
    });
    if (!isSure) return;
    const params = { class_id: classId, org_id: schoolId, remove_students: removesStudents };
    if (!(await wait(post("/api/admin/tool/remove_class_and_related_data_from_org", params)))) return;
    await tell({ message: "The removal has begun, you will receive an email once it is complete." });
  };

  return (
    <ToolForm button="Remove Class" run={remove}>
      <TextBox label="Class Id" value={classId} onChange={setClassId} />
      <TextBox label="Org Id" value={schoolId} onChange={setSchoolId} />
      <Checkbox
        label="Remove Students"
        checked={removesStudents}
        onChange={(_, isOn) => setRemovesStudents(isOn)}
      />
    </ToolForm>
  );
}
