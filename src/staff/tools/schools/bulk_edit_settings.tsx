/*
 * Sets class settings for a whole school, sending just those that were really chosen. Each select
 * starts at "Keep As Is", and the choices made are gathered in one record by setting key. An
 * update filters that record, asks for confirmation, sends the changes and then may leave the page
 * before the notice appears.
 */
import { useState } from "react";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { navService } from "../../../console/navigation/nav_service";
import { router } from "../../../console/router/console_router";
import { Link } from "../../../design/core/link";
import { Select } from "../../../design/core/select";
import { flash } from "../../../design/dialogs/ask";
import { confirmForAllClasses, OLDER_CHOICES, sendOlderChoices } from "../../../schools";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

const FLASH_MS = 3500;

/**
 * Marks a setting to leave alone and must never reach the service, so `update` filters it out.
 * `with(0, KEEP)` puts it first in a copy of the options, leaving the shared lists untouched.
 */
const KEPT = "dont_change";
/** In the place of what schools leave to their teachers. */
const KEEP = { value: KEPT, label: "Keep As Is" };

export function BulkEditSettings() {
  const [schoolId, setSchoolId] = useState("");
  // Holds touched settings alone; an absent key is displayed as `KEPT`.
  const [chosen, setChosen] = useState<Readonly<Record<string, string>>>({});

  const update = async (wait: Wait) => {
    // Needed for settings that were changed and then put back: they have an entry, but its value
    // is `KEPT`.
    const changes = Object.entries(chosen).filter(([, value]) => value !== KEPT);
    // The confirmation takes the full descriptions of the changed settings, while the request
    // takes the pairs of key and value.
    const changed = OLDER_CHOICES.filter(({ key }) => changes.some(([name]) => name === key));
    if (!(await confirmForAllClasses(changed))) return;
    // Noted before the request, to tell afterwards whether the person is still on this page.
    const { path } = router.location;
    if (!(await wait(sendOlderChoices(schoolId.trim(), changes)))) return;
    // Somebody may have gone elsewhere meanwhile, or have come from outside.
    if (navService.hasNavigated && router.location.path === path) navService.goBack();
    await flash("Settings Updated!", FLASH_MS);
  };

  return (
    <>
      <h2>Use these tools to set schoolwide defaults for important class settings.</h2>
      <ToolForm isQuiet button="Bulk Edit Settings" isReady={schoolId.trim() !== ""} run={update}>
        <TextBox label="Org Id" value={schoolId} onChange={setSchoolId} />
        {OLDER_CHOICES.map(({ key, text, options }) => (
          <Select
            key={key}
            fullWidth
            label={text}
            options={options.with(0, KEEP)}
            value={chosen[key] ?? KEPT}
            onChange={(value) => setChosen({ ...chosen, [key]: value })}
          />
        ))}
      </ToolForm>
      <p>
        Learn more about these settings in our{" "}
        <Link href={HELP_CENTER_URLS.schoolSettings} target="_blank">
          Class Settings FAQ
        </Link>
        .
      </p>
    </>
  );
}
