/*
 * Lets an editor add, change, reorder and delete the resource cards of a collection. Additions,
 * edits, moves and confirmed deletions all go through save, which shows the new list at once,
 * sends it whole and puts the old one back on failure. Adding and editing share one form, and the
 * edited state decides where it appears. The dialog closes with the collection as the last
 * successful save returned it, or with the given one if there was none.
 */
import { useEffect, useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { CheckedForm } from "../../console/elements/checked_form";
import { ModalHeader } from "../../console/elements/modal_header";
import { CheckButton } from "../../console/elements/square_buttons";
import type { ActivityCollection } from "../../core/records/activity";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { IconButton } from "../../design/core/icon_button";
import { TextField } from "../../design/core/text_field";
import { ask, tell } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Delete } from "../../design/icons/delete";
import { Drawing } from "../../design/icons/drawing";
import { moveEntry } from "../../design/inputs/sortable";
import { SortableList } from "../../design/inputs/sortable_list";
import { t } from "../../strings";
import { editCollection } from "../library_requests";
import styles from "./editorial.module.css";

type Resource = NonNullable<ActivityCollection["implementation_resources"]>["resources"][number];

/**
 * The order here is the order in the cards and in the form, and the names themselves serve as
 * labels. The checks for changes and for empty fields run over the same list, so a field left out
 * here would be neither shown nor checked.
 */
const FIELDS = ["title", "description", "thumbnail", "cta", "url"] as const satisfies (keyof Resource)[];
/** Stands for one that isn't in the list yet. */
const NEW = "new";
const EMPTY: Resource = { title: "", description: "", thumbnail: "", cta: "", url: "" };

/** Two may say the same, so each has an id of its own here. */
interface Row {
  id: string;
  resource: Resource;
}

/**
 * The id exists only in this dialog: save sends just the resources. Rows aren't rebuilt from the
 * answer, so the ids last as long as the dialog is open.
 */
const toRow = (resource: Resource): Row => ({ id: crypto.randomUUID(), resource });

interface CollectionResourcesDialogProps {
  /** Closes with the collection as it is then. */
  dialog: OpenDialog<ActivityCollection>;
  collection: ActivityCollection;
}

/** Cards that point teachers to what helps them with a collection. Every change is saved at once. */
export default function CollectionResourcesDialog({ dialog, ...given }: CollectionResourcesDialogProps) {
  // The last saved state, which later saves take the name, description and theme from.
  const [collection, setCollection] = useState(given.collection);
  const [rows, setRows] = useState(() =>
    (collection.implementation_resources?.resources ?? []).map((resource) => toRow(resource)),
  );
  // The id of the row whose form is open, NEW for the form above the list, or undefined when there
  // is none. One value for both means that two forms are never open together.
  const [edited, setEdited] = useState<string>();
  const isAdding = edited === NEW;

  // Answers whether it was saved, so that submit knows if the form may close.
  const save = async (next: Row[]): Promise<boolean> => {
    // Whoever moves the next one at once begins with this order.
    setRows(next);
    // Each save sends the complete list along with these values, even when only one card was
    // moved.
    const { prompt_collection_id, name, description, theme } = collection;
    const saved = await orTell(
      editCollection(prompt_collection_id, {
        name,
        description,
        themeId: theme?.theme_id,
        implementationResources: { resources: next.map(({ resource }) => resource) },
      }),
    );
    if (!saved) {
      // This is still the list of the render that save was called from, so it undoes the setRows
      // above.
      setRows(rows);
      return false;
    }
    setCollection(saved);
    // Not awaited, so that the form closes without waiting for the message to be dismissed.
    void tell({ title: t("common:changesSaved") });
    return true;
  };

  const submit = async (resource: Resource) => {
    // A new card goes to the top. An edited one keeps its id and place: with A and B, changing B
    // gives A and the new B.
    const next = isAdding
      ? [toRow(resource), ...rows]
      : rows.map((row) => (row.id === edited ? { ...row, resource } : row));
    // After a failure the form stays open with what was typed, ready for another try.
    if (await save(next)) setEdited(undefined);
  };

  const remove = async (removed: Row) => {
    // The question comes first because a deletion is sent at once, with no later step at which the
    // whole dialog could be cancelled.
    const isSure = await ask({
      title: `Are you sure you would like to delete ${removed.resource.title}`,
      ok: "Confirm",
      testId: ":delete-collection-confirm-btn",
      cancelTestId: ":delete-collection-cancel-btn",
    });
    if (isSure) await save(rows.filter((row) => row !== removed));
  };

  return (
    <>
      <ModalHeader
        title="Implementation Resources"
        endButton={<CheckButton disabled={edited !== undefined} onClick={() => dialog.close(collection)} />}
      >
        {null}
      </ModalHeader>
      <DialogContent className={styles.fields}>
        <Button
          variant="outlined"
          testId=":add-new-collection-btn"
          disabled={edited !== undefined}
          onClick={() => setEdited(NEW)}
        >
          Add New
        </Button>
        {isAdding && (
          <ResourceForm
            dialog={dialog}
            resource={EMPTY}
            testId="adding-new-collection"
            onSubmit={submit}
            onCancel={() => setEdited(undefined)}
          />
        )}
        <SortableList
          entries={rows}
          idOf={({ id }) => id}
          onMove={(from, to) => void save(moveEntry(rows, from, to))}
        >
          {(row) =>
            row.id === edited ? (
              <ResourceForm
                dialog={dialog}
                resource={row.resource}
                testId="add-new"
                onSubmit={submit}
                onCancel={() => setEdited(undefined)}
              />
            ) : (
              <>
                <dl className={styles.name}>
                  {FIELDS.map((field) => (
                    <div key={field}>
                      <dt>{field}</dt>
                      <dd dir="auto">{row.resource[field]}</dd>
                    </div>
                  ))}
                </dl>
                <IconButton
                  aria-label="Edit"
                  disabled={edited !== undefined}
                  onClick={() => setEdited(row.id)}
                >
                  <Drawing size={20} />
                </IconButton>
                <IconButton aria-label="Delete" onClick={() => void remove(row)}>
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

interface ResourceFormProps {
  dialog: OpenDialog<ActivityCollection>;
  resource: Resource;
  testId: string;
  onSubmit: (resource: Resource) => Promise<void>;
  onCancel: () => void;
}

function ResourceForm({ dialog, resource, testId, onSubmit, onCancel }: ResourceFormProps) {
  // The resource only fills the fields at the start. When save puts a changed one into the row, or
  // takes it back, the typed text stays as it is.
  const [edited, setEdited] = useState(resource);
  // Compared by content, so text that is typed and removed again counts as unchanged. While an
  // edited card is being saved, its row already holds the new values and this is false; a rollback
  // makes it true again.
  const isChanged = FIELDS.some((field) => edited[field] !== resource[field]);
  // The form has no dialog of its own, so it registers with the one around it, whose closing would
  // take the typed text along.
  useEffect(() => dialog.askWhile(() => isChanged), [dialog, isChanged]);
  const submit = async () => {
    // Trimming is only for the check: a field of blanks counts as empty, but the text is passed on
    // as typed.
    if (FIELDS.every((field) => edited[field].trim())) await onSubmit(edited);
    else await tell({ title: "All fields required" });
  };
  return (
    <CheckedForm className={styles.resource} onSubmit={submit}>
      {FIELDS.map((field) => (
        <TextField
          key={field}
          fullWidth
          label={field}
          value={edited[field]}
          onChange={({ target }) => setEdited({ ...edited, [field]: target.value })}
        />
      ))}
      <Button type="submit" variant="contained" testId={`:${testId}-submit-btn`}>
        Submit
      </Button>
      <Button variant="outlined" testId={`:${testId}-cancel-btn`} onClick={onCancel}>
        Cancel
      </Button>
    </CheckedForm>
  );
}
