/*
 * Starts a copy of one person's activity library to another. Both fields must be filled and the
 * question answered with yes before anything is sent. The copying itself goes on after the
 * request, so the closing message promises an email and not a finished copy.
 */
import { useState } from "react";
import { post } from "../../../core/api/request";
import { ask, tell } from "../../../design/dialogs/ask";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

export function CopyLibrary() {
  const [from, setFrom] = useState("");
  const [to, setTo] = useState("");

  const copy = async (wait: Wait) => {
    // Checked one at a time, so with both boxes empty the message names the source first.
    if (!from)
      return tell({ message: "Missing the ID or email of the person who currently has the activities" });
    if (!to)
      return tell({ message: "Missing the ID or email of the person whom you want to have the activities" });
    const isSure = await ask({
      title: "Warning",
      message: `Are you sure you want to copy the activity library from ${from} to ${to}?`,
    });
    if (!isSure) return;
    const params = { from_person_id: from, to_person_id: to };
    // The reply's content isn't used; its presence alone decides whether the start is announced.
    if (!(await wait(post("/api/admin/tool/copy_prompt_library", params)))) return;
    await tell({
      message: "The activity library copy has started; you will receive an email once it is complete.",
    });
  };

  return (
    <ToolForm button="Copy Activity Library" run={copy}>
      <h2>Copy Person&apos;s Activity Library to Another Person</h2>
      <TextBox label="Person ID or email from whom to copy library" value={from} onChange={setFrom} />
      <TextBox label="Person ID or email recipient of library" value={to} onChange={setTo} />
    </ToolForm>
  );
}
