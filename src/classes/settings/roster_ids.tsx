/*
 * Shows the ids that a class has in the Clever and ClassLink rosters, and builds the page on which
 * staff edit them as one comma separated text. A row puts the stored ids into the model's field,
 * the page changes that field, and both Enter and the back arrow lead to saveIds. This posts the
 * text if it has changed, renews the shared class record from the reply and returns to the list.
 */
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { router } from "../../console/router/console_router";
import { PageRow } from "../../console/paged_dialog/page_row";
import { accountStore } from "../../core/account/account_store";
import { post } from "../../core/api/request";
import type { ClassInfo } from "../../core/records/class_info";
import { renew } from "../../core/store/renew";
import { Button } from "../../design/core/button";
import { TextField } from "../../design/core/text_field";
import type { ClassSettings } from "./class_settings";

/** What the class is called in the rosters of its school. */
const ROSTERS = {
  clever: { label: "Clever IDs", placeholder: "Enter comma separated Clever IDs", page: "edit_clever_ids" },
  classlink: {
    label: "ClassLink IDs",
    placeholder: "Enter comma separated Classlink IDs",
    page: "edit_classlink_ids",
  },
} as const;

type Roster = keyof typeof ROSTERS;

/**
 * Joins the ids without spaces, so ["a1", "b2"] becomes "a1,b2". A class that has none gives an
 * empty string, which the row shows as "None".
 */
function idsOf(info: Partial<ClassInfo>, roster: Roster): string {
  return (info[`${roster}_ids`] ?? []).join(",").trim();
}

/** Whoever has an id comes in by the roster, so only Kivora's staff change them; the school's administrators see them. */
export const RosterRows = observer(function RosterRows({ model }: { model: ClassSettings }) {
  const isStaff = accountStore.isAdmin();
  const { info, isAdministrator } = model;
  return (Object.keys(ROSTERS) as Roster[]).map((roster) => {
    const { label, page } = ROSTERS[roster];
    if (!isStaff && !(isAdministrator && info.integration_type === roster)) return null;
    // Used twice: as the text of the row and as what the field holds when the page opens. Later
    // edits are compared with it.
    const ids = idsOf(info, roster);
    return (
      <PageRow
        key={roster}
        model={model}
        page={page}
        label={label}
        disabled={!isStaff}
        onClick={() => model.openField(page, ids)}
      >
        {ids || "None"}
      </PageRow>
    );
  });
});

/**
 * Takes the roster once, so that the body and the back step use the same one. Call it when the
 * table of pages is made and not while drawing, since each call creates a new component.
 */
export const rosterPage = (roster: Roster) => ({
  title: `Edit ${ROSTERS[roster].label}`,
  Body: observer(function RosterIds({ model }: { model: ClassSettings }) {
    const { placeholder } = ROSTERS[roster];
    const { field } = model;
    return (
      <>
        <TextField
          fullWidth
          autoFocus
          placeholder={placeholder}
          aria-label={placeholder}
          value={field.edited.text}
          onChange={({ target }) => field.change({ text: target.value })}
          onKeyDown={({ key }) => key === "Enter" && void saveIds(model, roster)}
        />
        {field.holdsWork && <Button onClick={field.undo}>Reset</Button>}
      </>
    );
  }),
  back: (model: ClassSettings) => void saveIds(model, roster),
});

/**
 * An unchanged field sends nothing and goes straight back to the list.
 */
async function saveIds(model: ClassSettings, integration_type: Roster): Promise<void> {
  const { classId, info, field } = model;
  if (field.holdsWork) {
    const { text } = field.edited;
    // A text of nothing but spaces counts as empty: "  " sends remove_third_party_ids as true,
    // "a1,b2" sends it as false. The text itself goes out untrimmed.
    const reply = await model.once(() =>
      orTell(
        post<{ class: Pick<ClassInfo, "clever_ids" | "classlink_ids"> }>("/api/class/edit_third_party_ids", {
          class_id: classId,
          integration_type,
          third_party_ids: text,
          remove_third_party_ids: !text.trim(),
          org_id: router.current?.params.orgId ?? info.org_id,
        }),
      ),
    );
    if (reply) {
      // Looked up after the wait, so it is the record held by then, which may have been replaced
      // since the page was opened.
      const held = classDataManager.get(classId);
      renew(held, reply.class, ["clever_ids", "classlink_ids", "integration_type"]);
    }
  }
  model.backToList();
}
