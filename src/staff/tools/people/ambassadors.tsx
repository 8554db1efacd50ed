/*
 * Gathers the teachers behind a pasted list of addresses and hands them to a dialog that does the
 * update. Nothing is changed from here: the request just fetches a summary. The typed addresses
 * are then split by whether the summary has them, so that the dialog can warn about the rest.
 */
import { useState } from "react";
import { get } from "../../../core/api/request";
import { LINE_SEPARATOR, type AmbassadorSummary } from "../../../core/records/support_tools";
import { tell } from "../../../design/dialogs/ask";
import { linesOf } from "../../frame/lines";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";
import { openAmbassadorUpdate } from "./dialogs";

export function Ambassadors() {
  const [typed, setTyped] = useState("");

  const summarize = async (wait: Wait) => {
    if (!typed) return tell({ message: "No teacher emails entered!" });
    const emails = linesOf(typed);
    const reply = await wait(
      get<AmbassadorSummary>("/api/admin/util/get_bulk_ambassador_summary", {
        emails: emails.join(LINE_SEPARATOR),
      }),
    );
    if (!reply) return;
    const people = reply.results.person_dict;
    // Whoever is found by an address in other letters is updated, so they aren't unknown.
    const known = new Set(Object.values(people).map(({ email }) => email.toLowerCase()));
    // With nobody found there is nothing to confirm, so the dialog stays shut.
    if (!known.size) return tell({ message: "No valid teachers found, try again" });
    const unknown = emails.filter((email) => !known.has(email.toLowerCase()));
    openAmbassadorUpdate({ people, unknown });
  };

  return (
    <ToolForm button="Update Ambassador Status" run={summarize}>
      <h2>Change Teachers&apos; Ambassador Status Information</h2>
      <TextBox isList label="Teacher emails (one per line)" value={typed} onChange={setTyped} />
    </ToolForm>
  );
}
