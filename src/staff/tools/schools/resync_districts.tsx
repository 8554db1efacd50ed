/*
 * Starts a reset and resync for a list of districts, given one id per line. The text is split into
 * ids, counted and sent as one comma-separated string.
 */
import { useState } from "react";
import { post } from "../../../core/api/request";
import { tell } from "../../../design/dialogs/ask";
import { linesOf } from "../../frame/lines";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

/**
 * The message below spells this number out, so the two must change together.
 */
const MOST_DISTRICTS = 50;

export function ResyncDistricts() {
  const [typed, setTyped] = useState("");

  const resync = async (wait: Wait) => {
    if (!typed) return tell({ message: "No district IDs entered!" });
    const ids = linesOf(typed);
    // 50 ids pass; 51 are refused as a whole, with nothing sent.
    if (ids.length > MOST_DISTRICTS) return tell({ message: "Max of 50 district IDs allowed at a time." });
    const params = { district_ids: ids.join(",") };
    if (!(await wait(post("/api/admin/tool/reset_resync_rostering", params)))) return;
    await tell({ message: "Reset and Resync started." });
  };

  return (
    <ToolForm button="Reset / Resync" run={resync}>
      <TextBox isList label="District ids (one per line)" value={typed} onChange={setTyped} />
    </ToolForm>
  );
}
