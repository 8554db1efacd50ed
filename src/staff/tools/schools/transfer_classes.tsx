/*
 * Asks the server to move classes to another org. The class ids and the target org are required,
 * the org they come from is optional, and the length of the list is limited. The checks run before
 * the question, and the question before the request, which only begins the transfer.
 */
import { useState } from "react";
import { post } from "../../../core/api/request";
import { ask, tell } from "../../../design/dialogs/ask";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

/** Of all ids together, with their line breaks. */
const MOST_LETTERS = 840;

export function TransferClasses() {
  const [classIds, setClassIds] = useState("");
  const [from, setFrom] = useState("");
  const [to, setTo] = useState("");

  const transfer = async (wait: Wait) => {
    if (!classIds.trim()) return tell({ message: "Missing Class Ids" });
    if (!to.trim()) return tell({ message: "Missing To Org Id" });
    // Measures the text as typed, so spaces and blank lines use up the limit too. 840 letters pass
    // and 841 are refused.
    if (classIds.length > MOST_LETTERS) return tell({ message: "Can Only Transfer 20 Classes At a Time" });
    const question = { title: "Warning", message: "Are you sure you want to transfer this class?" };
    if (!(await ask(question))) return;
    // A blank source org becomes undefined and not an empty string. The class ids go out as one
    // text with their line breaks, not as an array.
    const params = { class_ids: classIds, to_org_id: to, from_org_id: from.trim() || undefined };
    if (!(await wait(post("/api/admin/tool/transfer_class_and_related_data_to_org", params)))) return;
    await tell({ message: "The transfer has begun, you will receive an email once it is complete." });
  };

  return (
    <ToolForm button="Submit" run={transfer}>
      <TextBox
        isList
        label="Class Ids"
        placeholder="Class Ids, One Per Line"
        value={classIds}
        onChange={setClassIds}
      />
      <TextBox label="From Org ID (Leave blank if not in Org)" value={from} onChange={setFrom} />
      <TextBox label="To Org ID" value={to} onChange={setTo} />
    </ToolForm>
  );
}
