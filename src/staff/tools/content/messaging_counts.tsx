/*
 * Starts a recalculation of one user's messaging counts, after a question. `recalculate` gets
 * `wait` from ToolForm and stops at the first step that fails: no email, a "no", or no reply.
 */
import { useState } from "react";
import { post } from "../../../core/api/request";
import { ask, tell } from "../../../design/dialogs/ask";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

export function MessagingCounts() {
  const [email, setEmail] = useState("");

  const recalculate = async (wait: Wait) => {
    if (!email) return tell({ message: "Missing email" });
    const message = "Are you sure you want to trigger a messaging counts recalculation for this user?";
    // Asked before `wait` is called, so a "no" sends nothing.
    if (!(await ask({ title: "Warning", message }))) return;
    if (!(await wait(post("/api/admin/tool/recalculate_user_messaging_counts", { email })))) return;
    // Speaks of a beginning only, as the work may go on for minutes after the reply.
    await tell({ message: "The recalculate has begun." });
  };

  return (
    <ToolForm button="Recalculate Counts" run={recalculate}>
      <h2>Trigger recalculate messaging counts for a user</h2>
      <p>Recalculation is expensive, please use sparingly. This may take a few minutes to complete.</p>
      <TextBox label="email" value={email} onChange={setEmail} />
    </ToolForm>
  );
}
