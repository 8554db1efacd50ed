/*
 * Starts a roster sync for third party ids, sorted by kind into six text boxes under one district.
 * The boxes can be typed into or filled from the district's failed events; both ways write the
 * same ids state, which the sync then sends. Both actions need a district id and share the check
 * for it. The sync also asks for a typed phrase, and ends with a notice that the work has begun,
 * not that it is done.
 */
import { useState } from "react";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { get, post } from "../../../core/api/request";
import type { RosterObjects } from "../../../core/records/support_tools";
import { CircularProgress } from "../../../design/core/circular_progress";
import { Link } from "../../../design/core/link";
import { tell } from "../../../design/dialogs/ask";
import { askForText } from "../../../design/dialogs/ask_for_text";
import { TextBox, ToolForm, useWait, type Wait } from "../../frame/tool_form";

/** What the staff write for each other about it. */
const guide: unknown = import.meta.env.VITE_ROSTER_OBJECTS_GUIDE_URL;
/**
 * The address comes from the build's environment, where it may be unset, so anything but a string
 * falls back to the help center article.
 */
const GUIDE_URL =
  typeof guide === "string" ? guide : `${HELP_CENTER_URLS.helpCenter}/hc/en-us/articles/How-to-sync-a-roster`;

const CONFIRMATION = "SYNC OBJECTS";
const IDS = "Third Party Ids, Comma Separated";

type Box = "students" | "teachers" | "school_admins" | "families" | "classes" | "schools";

/**
 * Ties each box to two outer names: name is the key in the ids state and the field in the sync
 * request, while populatedFrom is the key in the failed events reply. They differ for
 * school_admins, filled from schooladmins, and for classes, filled from sections.
 */
const BOXES: readonly { name: Box; label: string; kind: string; populatedFrom: keyof RosterObjects }[] = [
  { name: "students", label: "Students", kind: "Student", populatedFrom: "students" },
  { name: "teachers", label: "Teachers", kind: "Teacher", populatedFrom: "teachers" },
  { name: "school_admins", label: "School Admins", kind: "School Admin", populatedFrom: "schooladmins" },
  { name: "families", label: "Families", kind: "Family", populatedFrom: "families" },
  { name: "classes", label: "Classes", kind: "Class/Section", populatedFrom: "sections" },
  { name: "schools", label: "Schools", kind: "School", populatedFrom: "schools" },
];

/**
 * Gives every box a string from the start. The whole record is spread into the request, so boxes
 * left blank are sent as empty strings.
 */
const EMPTY: Record<Box, string> = {
  students: "",
  teachers: "",
  school_admins: "",
  families: "",
  classes: "",
  schools: "",
};

export function SyncObjects() {
  const [districtId, setDistrictId] = useState("");
  const [ids, setIds] = useState(EMPTY);
  // A wait of its own for filling the boxes. Its isBusy disables just that link and shows the
  // small spinner, apart from the wait that the form hands to sync.
  const { isBusy, wait: waitForFailed } = useWait();

  // Resolves to false only after the message has been shown, so callers can simply return. The
  // purpose completes its sentence: "in order to sync third party objects".
  const requireDistrict = async (purpose: string) => {
    if (districtId.trim()) return true;
    await tell({
      title: "District ID Required",
      message: `A district ID must be inputted in order to ${purpose}`,
    });
    return false;
  };

  const populate = async () => {
    if (!(await requireDistrict("generate failed Clever events"))) return;
    const failed = await waitForFailed(
      get<RosterObjects>("/api/district/get_failed_clever_event_objects", { district_id: districtId }),
    );
    if (!failed) return;
    // Makes one pair per box: sections of ["a1", "b2"] become ["classes", "a1,b2"], the same
    // comma-separated form that the staff type.
    const filled = BOXES.map(({ name, populatedFrom }) => [name, failed[populatedFrom].join(",")]);
    // Replaces all six boxes at once, so anything typed before is lost, and a kind without failed
    // ids ends up blank. The cast is needed because Object.fromEntries doesn't keep the key names
    // in its type.
    setIds(Object.fromEntries(filled) as typeof EMPTY);
  };

  const sync = async (wait: Wait) => {
    if (!(await requireDistrict("sync third party objects"))) return;
    const text = await askForText({
      message: `Warning: you are about to sync all of the kivora objects that are associated with the ids above with Clever/ClassLink. Type '${CONFIRMATION}' to proceed with the sync.`,
      requiredText: CONFIRMATION,
    });
    if (!text) return;
    const params = { district_id: districtId, ...ids };
    if (!(await wait(post("/api/admin/tool/sync_roster_object", params)))) return;
    await tell({
      title: "Object Sync Begun",
      message:
        "A sync has begun for the Clever/ClassLink objects in the text fields above. Please check your email to confirm the sync has succeeded and for any further instructions. It could take up to 10 minutes to complete.",
    });
  };

  return (
    <>
      <Link href={GUIDE_URL} target="_blank">
        READ FIRST: How To Use This Tool
      </Link>
      <ToolForm isQuiet button="Sync Third Party Objects" run={sync}>
        <TextBox label="District Id (required)" value={districtId} onChange={setDistrictId} />
        <p>
          <Link disabled={isBusy} onClick={() => void populate()}>
            Populate Clever IDs From Failed Event Sync (Clever Only)
          </Link>{" "}
          {isBusy && <CircularProgress size={18} />}
          <br />
          (this will pre-populate respective text fields with every clever id that failed to sync during this
          district&apos;s most recent event sync)
        </p>
        <p>
          Each third party id should be comma separated and placed in the text field that corresponds to its
          Kivora object type.
        </p>
        {BOXES.map(({ name, label, kind }) => (
          <TextBox
            key={name}
            isList
            label={label}
            placeholder={`${kind} ${IDS}`}
            value={ids[name]}
            onChange={(typed) => setIds({ ...ids, [name]: typed })}
          />
        ))}
      </ToolForm>
    </>
  );
}
