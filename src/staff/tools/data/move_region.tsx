/*
 * Moves a school's data to another region after looking at where it stands now. The school is
 * loaded first, and its status and region lead to one of three dialogs. Only a confirmed
 * "areYouSure" sends the request, whose reply is then shown below the form.
 */
import { useState } from "react";
import { orgDataManager } from "../../../console/data/org_data_manager";
import { getOnce } from "../../../core/api/request";
import { DATA_REGIONS, type RegionReply } from "../../../core/records/staff_data";
import { CircularProgress } from "../../../design/core/circular_progress";
import { Select } from "../../../design/core/select";
import { TextBox, ToolForm, useWait } from "../../frame/tool_form";
import { openMigration } from "./dialogs";

/**
 * Turns the region table into select options; the key is what gets sent and the label is what
 * people read.
 */
const REGIONS = Object.entries(DATA_REGIONS).map(([value, label]) => ({ value, label }));

export function MoveRegion() {
  const [schoolId, setSchoolId] = useState("");
  const [region, setRegion] = useState("");
  const [outcome, setOutcome] = useState<RegionReply>();
  const { isBusy, wait } = useWait();

  const migrate = async () => {
    const org_id = schoolId.trim();
    // Loaded fresh, as the choice below rests on the current region and migration status.
    const orgData = await wait(orgDataManager.load(org_id, { fresh: true }));
    if (!orgData) return;
    const { data_region, data_region_migration_status: status } = orgData;
    // The status is checked before the region, so an unfinished move is reported even if the
    // chosen region equals the recorded one. No status at all counts like "completed".
    if (status && status !== "completed") {
      openMigration({ orgData, state: "inProgress" });
    } else if (data_region === region) {
      openMigration({ orgData, state: "doneMigrating" });
    } else {
      const newRegionPretty = DATA_REGIONS[region];
      // Waits for the dialog's answer; anything but true ends here with nothing changed.
      if (!(await openMigration({ orgData, state: "areYouSure", newRegionPretty }).result)) return;
      const params = { org_id, data_region: region };
      const reply = await wait(getOnce<RegionReply>("/api/admin/tool/set_org_data_region", params));
      if (reply) setOutcome(reply);
    }
  };

  // The spinner replaces the whole form, yet the typed values survive, because they live in this
  // component and not in the form.
  if (isBusy) return <CircularProgress />;
  return (
    <>
      <ToolForm
        button="Migrate Org to Data Region"
        isReady={schoolId.trim() !== "" && region !== ""}
        run={migrate}
      >
        <TextBox label="Org Id" placeholder="org.id" value={schoolId} onChange={setSchoolId} />
        <Select
          fullWidth
          label="New Data Region"
          placeholder=""
          value={region}
          onChange={setRegion}
          options={REGIONS}
        />
      </ToolForm>
      {outcome && (
        <output>
          <h3>{outcome.success ? "Success:" : "Error:"}</h3>
          <p>{outcome.message}</p>
        </output>
      )}
    </>
  );
}
