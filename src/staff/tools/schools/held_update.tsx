/*
 * Lets one blocked roster sync through, named by its district and failed event, once a staff
 * member has confirmed it. The server's answer is kept in state and shown under the form until the
 * next confirmed attempt.
 */
import { useState } from "react";
import { post } from "../../../core/api/request";
import { CircularProgress } from "../../../design/core/circular_progress";
import { ask } from "../../../design/dialogs/ask";
import { TextBox, ToolForm, useWait } from "../../frame/tool_form";

/** For an update of a roster that is held back, as it would change too much. */
export function HeldUpdate() {
  // The names follow the request's field names, so that both ids can go into the params by
  // shorthand.
  const [district_id, setDistrictId] = useState("");
  const [failed_event_id, setEventId] = useState("");
  const [response, setResponse] = useState("");

  const { isBusy, wait } = useWait();

  const letThrough = async () => {
    const isSure = await ask({
      title: "Allow sync to go through?",
      message: "Make sure you checked with the district to confirm they approve this change.",
      ok: "Continue",
      tone: "DANGER",
    });
    if (!isSure) return;
    // Cleared before the post, so that an attempt without a reply doesn't leave the previous
    // answer standing as if it were its own.
    setResponse("");
    const path = "/api/admin/tool/clever/allow_too_many_students_update";
    const reply = await wait(post<{ info: string }>(path, { district_id, failed_event_id }));
    if (reply) setResponse(reply.info);
  };

  // The spinner takes the place of the whole form. Both ids and the response live in this
  // component and not in the form, so they are still there when it returns.
  if (isBusy) return <CircularProgress />;
  return (
    <>
      <ToolForm
        button="Clear Sync Block"
        isReady={district_id.trim() !== "" && failed_event_id.trim() !== ""}
        run={letThrough}
      >
        <TextBox label="District Id" value={district_id} onChange={setDistrictId} />
        <TextBox label="Failed Event Id" value={failed_event_id} onChange={setEventId} />
      </ToolForm>
      {response && <output>Response: {response}</output>}
    </>
  );
}
