/*
 * Sets the same class settings for every class of one org in a single post. The form keeps an org
 * id and a map of chosen values, and draws one select for each entry of the settings table, so a
 * setting is added there and not in the markup. On submit, untouched settings are dropped, the
 * staff member types a set phrase, and only then does the request go out. After it succeeds the
 * page may go back, and a short notice follows.
 */
import { useState } from "react";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { navService } from "../../../console/navigation/nav_service";
import { router } from "../../../console/router/console_router";
import { post } from "../../../core/api/request";
import { Link } from "../../../design/core/link";
import { Select } from "../../../design/core/select";
import { flash } from "../../../design/dialogs/ask";
import { askForText } from "../../../design/dialogs/ask_for_text";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

const CONFIRMATION = "UPDATE ALL CLASSES";
const FLASH_MS = 3500;

/**
 * Marks a setting that is to stay as it is. It is a choice of the form alone: update filters it
 * out, so it never reaches the request.
 */
const KEPT = "dont_change";
const KEEP = { value: KEPT, label: "Keep As Is" };
const ON_OR_OFF = [KEEP, { value: "0", label: "Disabled" }, { value: "1", label: "Enabled" }];
const SIGN_IN_MODES = [
  KEEP,
  { value: "class_code", label: "Class Code - Shared Devices" },
  { value: "class_code_single_student", label: "Class Code - 1:1 Devices" },
  { value: "google", label: "Email / Google" },
];

/**
 * Each name is used three times: as the React key, as the key in the chosen map and as the field
 * name in the posted params. Changing one changes the request.
 */
const SETTINGS = [
  { name: "student_sign_in_mode", label: "Student Sign In Mode", options: SIGN_IN_MODES },
  {
    name: "approved_items_visible_to_class",
    label: "Students can see other students work",
    options: ON_OR_OFF,
  },
  { name: "student_likes_enabled", label: "Student Likes", options: ON_OR_OFF },
  { name: "student_comments_enabled", label: "Student Comments", options: ON_OR_OFF },
  { name: "student_editing_enabled", label: "Student Editing", options: ON_OR_OFF },
  { name: "parent_access_enabled", label: "Parent Access", options: ON_OR_OFF },
  { name: "parent_sharing_enabled", label: "Parent Sharing", options: ON_OR_OFF },
];

export function ClassSettings() {
  const [schoolId, setSchoolId] = useState("");
  // Holds only the settings whose select was touched. A missing name is drawn as "Keep As Is", so
  // the map can start empty.
  const [chosen, setChosen] = useState<Readonly<Record<string, string>>>({});

  const update = async (wait: Wait) => {
    // With student_likes_enabled at "1" and parent_access_enabled set back to "dont_change", only
    // the first pair is left, and the request carries org_id and student_likes_enabled.
    const changes = Object.entries(chosen).filter(([, value]) => value !== KEPT);
    const text = await askForText({
      message: `Warning, you are about to update the class settings for all existing classes, which may change how teachers have set up their class. Please confirm by typing "${CONFIRMATION}" in the box below.`,
      requiredText: CONFIRMATION,
    });
    if (!text) return;
    const params = { org_id: schoolId.trim(), ...Object.fromEntries(changes) };
    // Read before the wait, since the comparison after it needs the place from which the update
    // was started.
    const { path } = router.location;
    if (!(await wait(post("/api/org/edit_class_settings", params)))) return;
    // Somebody may have gone elsewhere meanwhile, or have come from outside.
    if (navService.hasNavigated && router.location.path === path) navService.goBack();
    await flash("Settings Updated!", FLASH_MS);
  };

  return (
    <>
      <h2>Use these tools to set schoolwide defaults for important class settings.</h2>
      <ToolForm isQuiet button="Bulk Edit Settings" isReady={schoolId.trim() !== ""} run={update}>
        <TextBox label="Org Id" value={schoolId} onChange={setSchoolId} />
        {SETTINGS.map(({ name, label, options }) => (
          <Select
            key={name}
            fullWidth
            label={label}
            options={options}
            value={chosen[name] ?? KEPT}
            onChange={(value) => setChosen({ ...chosen, [name]: value })}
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
