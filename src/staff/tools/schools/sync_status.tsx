/*
 * Shows which districts and orgs are in a roster sync and resets the status of either by id.
 * Districts are loaded on their own, but orgs only on request, as that call is slow. A reset
 * answers with a fresh list, which replaces the matching one on the page.
 */
import { useState } from "react";
import { Show } from "../../../console/elements/show";
import { get, post } from "../../../core/api/request";
import type { SyncingDistrict, SyncingSchool, SyncLists } from "../../../core/records/support_tools";
import { useLoaded } from "../../../core/store/use_loaded";
import { flash } from "../../../design/dialogs/ask";
import { useText } from "../../../strings";
import { StatusEntry } from "../../frame/status_entry";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

const FLASH_MS = 500;

export function SyncStatus() {
  const t = useText();
  const districts = useLoaded(() => get<SyncingDistrict[]>("/api/admin/tool/get_districts_in_sync"));
  // Undefined until a list of orgs has arrived, and until then the load button stands in its
  // place. An empty array counts as loaded and shows "No orgs in sync".
  const [schools, setSchools] = useState<SyncingSchool[]>();
  const [id, setId] = useState("");
  // The timestamps are in seconds and Date takes milliseconds, so 1700000000 becomes
  // 1700000000000.
  const since = (timestamp: number) =>
    `set on ${t("dates:angularMedium", { date: new Date(timestamp * 1000) })}`;

  const reset = async (wait: Wait) => {
    const reply = await wait(post<SyncLists>("/api/admin/tool/reset_roster_sync_status", { object_id: id }));
    if (!reply) return;
    // One id box serves both kinds, and the reply tells which list to replace. An empty list is
    // truthy and so replaces the old one too. Orgs are looked at only if no districts came.
    if (reply.districts) districts.value = reply.districts!;
    else if (reply.orgs) setSchools(reply.orgs);
    await flash("Success!!!", FLASH_MS);
  };

  const loadSchools = async (wait: Wait) => {
    const reply = await wait(get<SyncingSchool[]>("/api/admin/tool/get_orgs_in_sync"));
    // Without a reply the state stays as it was, so the button remains for another try.
    if (reply) setSchools(reply);
  };

  return (
    <>
      <ToolForm button="Reset Sync Status" isReady={id.trim() !== ""} run={reset}>
        <TextBox label="District or Org Id" value={id} onChange={setId} />
        <p>You can only reset a sync status that is &quot;error&quot; or was set more than 1 day ago.</p>
      </ToolForm>
      <h2>Districts that are in a sync:</h2>
      <Show loaded={districts} empty={<p>No districts in sync</p>}>
        {(found) =>
          found.map(({ district_id, name, clever_sync_status_code, clever_sync_status_timestamp }) => (
            <StatusEntry
              key={district_id}
              name={name}
              id={district_id}
              lines={[clever_sync_status_code, since(clever_sync_status_timestamp)]}
            />
          ))
        }
      </Show>
      {schools ? (
        <>
          <h2>Orgs that are in a sync:</h2>
          {!schools.length && <p>No orgs in sync</p>}
          {schools.map(({ org_id, name, rostering_sync_status_code, rostering_sync_status_timestamp }) => (
            <StatusEntry
              key={org_id}
              name={name}
              id={org_id}
              lines={[rostering_sync_status_code, since(rostering_sync_status_timestamp)]}
            />
          ))}
        </>
      ) : (
        <ToolForm button="Load Orgs in Sync (SLOW)" run={loadSchools} />
      )}
    </>
  );
}
