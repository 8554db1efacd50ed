/*
 * Lets an editor rearrange a collection's activities and section headings in one sortable list.
 * The collection is flattened into rows, each move or section change replaces the rows in state,
 * and toOrder splits them into activities and sections again for saving. A second, smaller dialog
 * asks for a section's name and description and hands them back to be merged into the rows.
 * Nothing is sent before the check button is pressed, and the dialog closes with the new order
 * only when the request has yielded a result.
 */
import { useEffect, useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import { post } from "../../core/api/request";
import type { ActivityCollection } from "../../core/records/activity";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { IconButton } from "../../design/core/icon_button";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { useWorkInDialog } from "../../design/dialogs/dialog_around";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { Delete } from "../../design/icons/delete";
import { Drawing } from "../../design/icons/drawing";
import { SortableList } from "../../design/inputs/sortable_list";
import { toOrder, toRows, withMove, withSection, type OrderRow, type Section } from "./collection_order";
import styles from "./editorial.module.css";

interface CollectionOrderDialogProps {
  /** Closes with the collection in its new order. */
  dialog: OpenDialog<ActivityCollection>;
  /** With its activities. */
  collection: ActivityCollection;
}

/**
 * The list needs a different id for each row. For sections it is built from the name, which is why
 * SectionForm refuses a name that is taken; the prefix keeps a section apart from an activity
 * whose id equals its name.
 */
const idOf = (row: OrderRow) =>
  "activity" in row ? row.activity.prompt_id : `section ${row.section.section_name}`;

/** Puts the activities of a collection in order, under headings. */
export default function CollectionOrderDialog({ dialog, collection }: CollectionOrderDialogProps) {
  const [rows, setRows] = useState(() =>
    toRows(collection.prompts?.objects ?? [], collection.editorial_sections_json?.sections ?? []),
  );
  // Keeps the array of the first render for comparison. It is compared by reference, and withMove
  // builds a new array each time, so moving a row away and back still counts as a change.
  const [first] = useState(rows);
  const saving = useOneAtATime();
  useWorkInDialog(saving.isBusy);
  // The callback closes over the current rows, so it has to be registered anew whenever they
  // change. What askWhile returns serves React as the cleanup of the former registration.
  useEffect(() => dialog.askWhile(() => rows !== first), [dialog, rows, first]);
  const names = rows.flatMap((row) => ("section" in row ? row.section.section_name : []));

  const editSection = async (edited?: Section) => {
    // The section's own name is left out, so that it can be saved with only its description
    // changed. With "Start" and "More", editing "More" leaves just "Start" as taken.
    const others = names.filter((name) => name !== edited?.section_name);
    const section = await openDialog<Section>(
      (opened) => <SectionForm dialog={opened} edited={edited} taken={others} />,
      { name: "collectionSection", fullWidth: true, maxWidth: "xs" },
    ).result;
    // withSection finds the old section by object identity, and withMove copies the sections it
    // handles. So the section passed in must come from the current rows; a stale one would match
    // nothing and the edit would be lost.
    if (section) setRows((now) => withSection(now, section, edited));
  };

  const save = async () => {
    // The index of a section isn't its row number but the place of the activity it begins with.
    // For Start, a, b, More, c the sections go out with 0 and 2.
    const { activities: ordered, sections } = toOrder(rows);
    const order = {
      prompt_collection_id: collection.prompt_collection_id,
      ordered_prompt_ids: ordered.map(({ prompt_id }) => prompt_id).join(","),
      editorial_sections_json: JSON.stringify({ sections }),
    };
    const saved = await saving.run(() => orTell(post("/api/prompt/collection/reorder", order)));
    const next = { prompts: { objects: ordered }, editorial_sections_json: { sections } };
    // The answer of the server only tells that it worked. The collection handed back is the given
    // one with the local order laid over it, and its prompts object is replaced as a whole.
    if (saved) dialog.close({ ...collection, ...next });
  };

  // Needed for the numbers in the list, which count activities and skip headings: in Start, a,
  // More, b the last row shows 2. The lookup by indexOf works because toOrder passes on the same
  // activity objects.
  const { activities } = toOrder(rows);
  return (
    <>
      <ModalHeader
        title={`Change Order For "${collection.name}"`}
        endButton={<CheckButton disabled={saving.isBusy} onClick={() => void save()} />}
      />
      <DialogContent className={styles.fields}>
        <Button variant="outlined" onClick={() => void editSection()}>
          Add Section
        </Button>
        <SortableList
          entries={rows}
          idOf={idOf}
          onMove={(from, to) => setRows((now) => withMove(now, from, to))}
        >
          {(row) =>
            "activity" in row ? (
              <>
                <strong>{activities.indexOf(row.activity) + 1}</strong>
                {row.activity.preview_item?.main_image_resize_key && (
                  <img
                    src={getAdjustedImageUrl(row.activity.preview_item.main_image_resize_key, 200, 200)}
                    alt=""
                    className={styles.thumbnail}
                  />
                )}
                <span dir="auto">{row.activity.name}</span>
              </>
            ) : (
              <>
                <span className={styles.name} dir="auto">
                  <strong>{row.section.section_name}</strong>
                  <br />
                  {row.section.section_description}
                </span>
                <IconButton aria-label="Edit section" onClick={() => void editSection(row.section)}>
                  <Drawing size={20} />
                </IconButton>
                <IconButton
                  aria-label="Delete section"
                  onClick={() => setRows((now) => now.filter((other) => other !== row))}
                >
                  <Delete size={20} />
                </IconButton>
              </>
            )
          }
        </SortableList>
      </DialogContent>
    </>
  );
}

interface SectionFormProps {
  dialog: OpenDialog<Section>;
  /**
   * Missing when a section is added; this also decides the title and the label of the button.
   */
  edited?: Section;
  /** Sections are told apart by their names. */
  taken: readonly string[];
}

function SectionForm({ dialog, edited, taken }: SectionFormProps) {
  const [name, setName] = useState(edited?.section_name ?? "");
  const [description, setDescription] = useState(edited?.section_description ?? "");
  const [error, setError] = useState("");
  // The index 0 given here is provisional. A new section does stand first, but for an edited one
  // withSection puts the old index back.
  const add = () => {
    // Trimmed before both checks, so " More " clashes with "More" and blanks alone count as no
    // name. Upper and lower case still make different names.
    const section_name = name.trim();
    if (!section_name) setError("Please enter a section name");
    else if (taken.includes(section_name)) setError("There is a section with this name already");
    else dialog.close({ section_name, section_description: description, index: 0 });
  };
  return (
    <>
      <DialogTitle>{edited ? "Edit Section" : "Add Section"}</DialogTitle>
      <DialogContent className={styles.fields}>
        <TextField
          fullWidth
          autoFocus
          label="Section Name"
          value={name}
          error={Boolean(error)}
          helperText={error}
          onChange={({ target }) => {
            setName(target.value);
            // The checks run only on the button, so an old message would otherwise stay beside a
            // name that is being corrected.
            setError("");
          }}
        />
        <TextField
          fullWidth
          multiline
          rows={5}
          label="Section Description"
          value={description}
          onChange={({ target }) => setDescription(target.value)}
        />
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" onClick={() => dialog.dismiss()}>
          Cancel
        </Button>
        <Button variant="contained" onClick={add}>
          {edited ? "Save" : "Add"}
        </Button>
      </DialogActions>
    </>
  );
}
