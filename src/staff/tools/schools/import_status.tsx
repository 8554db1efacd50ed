/*
 * Lists the orgs whose import is in processing and resets the status of one of them by id. The
 * list is loaded once through a get, and a reset replaces it with the list in its own reply, so
 * list and form share one loaded value.
 */
import { useState } from "react";
import { Show } from "../../../console/elements/show";
import { get, post } from "../../../core/api/request";
import type { StuckSchool } from "../../../core/records/support_tools";
import { useLoaded } from "../../../core/store/use_loaded";
import { flash } from "../../../design/dialogs/ask";
import { StatusEntry } from "../../frame/status_entry";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

const FLASH_MS = 500;

export function ImportStatus() {
  const schools = useLoaded(() => get<StuckSchool[]>("/api/admin/tool/get_orgs_stuck_in_import"));
  const [schoolId, setSchoolId] = useState("");

  const reset = async (wait: Wait) => {
    const params = { org_id: schoolId };
    const reply = await wait(post<StuckSchool[]>("/api/admin/tool/fix_org_import_status", params));
    // An empty array is truthy, so a reset that leaves no stuck org passes this check and the list
    // is emptied. Only a missing reply stops here, with the old list kept.
    if (!reply) return;
    // The post answers with a list of the same type as the get, which saves loading it again.
    schools.value = reply;
    await flash("Success!!!", FLASH_MS);
  };

  return (
    <>
      <h2>Orgs that are in processing:</h2>
      <Show loaded={schools} empty={<p>No Orgs Stuck!!!</p>}>
        {(stuck) =>
          stuck.map(({ org_id, name, import_type, import_status_code, import_status_date }) => (
            <StatusEntry
              key={org_id + import_type}
              name={name}
              id={org_id}
              lines={[`Import Type: ${import_type}`, import_status_code, `set on ${import_status_date}`]}
            />
          ))
        }
      </Show>
      <ToolForm button="Reset Import Status" isReady={schoolId.trim() !== ""} run={reset}>
        <TextBox label="Org Id" value={schoolId} onChange={setSchoolId} />
      </ToolForm>
      <p>(you can only reset an org import status on orgs that began their import greater than 1 day ago)</p>
    </>
  );
}
