/*
 * Lists the resource cards of a collection and lets them be added, edited, deleted and dragged.
 * Every one of these builds a complete new list and gives it to saveResources, and the array from
 * the model is not altered here. Cards are told apart by their position, which also says which one
 * is open in the form. While the form is open, the buttons to add, edit and delete are disabled.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { moveEntry, SortableRows } from "../../console/elements/sortable_rows";
import { Button } from "../../design/core/button";
import { IconButton } from "../../design/core/icon_button";
import { TextField } from "../../design/core/text_field";
import { ask, tell } from "../../design/dialogs/ask";
import { Delete } from "../../design/icons/delete";
import { Drawing } from "../../design/icons/drawing";
import type { CollectionEditor, Resource } from "./collection_editor";
import styles from "./collections.module.css";

/**
 * Sets the order of the texts on a card and of the inputs in the form, and says which ones must be
 * filled. A field missing here would be neither shown nor required.
 */
const FIELDS = ["title", "description", "thumbnail", "cta", "url"] as const;
/**
 * The start of a new card. It can be shared between forms, because typing makes a copy.
 */
const EMPTY: Resource = { title: "", description: "", thumbnail: "", cta: "", url: "" };

/** Cards that lead teachers to more about using a collection. Each change is saved at once. */
export const ResourcesPage = observer(function ResourcesPage({ model }: { model: CollectionEditor }) {
  const { resources } = model;
  /** The place of the one in the form: -1 for a new one. */
  const [edited, setEdited] = useState<number>();
  const submit = async (resource: Resource) => {
    // A new card goes first and an edited one keeps its place. From A and B, -1 gives new, A, B,
    // while 1 gives A, new. The form is only drawn while edited is set, hence the assertion.
    const next = edited === -1 ? [resource, ...resources] : resources.with(edited!, resource);
    // The form stays open with what was typed unless saving succeeds.
    if (await model.saveResources(next)) setEdited(undefined);
  };
  const remove = async (place: number) => {
    const title = `Are you sure you would like to delete ${resources[place]!.title}`;
    const isSure = await ask({
      ...{ title, ok: "Confirm", tone: "DANGER" },
      testId: ":delete-collection-confirm-btn",
      cancelTestId: ":delete-collection-cancel-btn",
    });
    // Works on a copy: removing place 1 from A, B, C sends A, C and leaves the array at hand
    // whole.
    if (isSure) await model.saveResources(resources.toSpliced(place, 1));
  };
  // Serves both the new card above the list and the one that is edited in its row, so both submit
  // and cancel alike.
  const form = (resource: Resource) => (
    <ResourceForm
      resource={resource}
      isBusy={model.isBusy}
      onSubmit={submit}
      onCancel={() => setEdited(undefined)}
    />
  );
  return (
    <div className={styles.form}>
      <Button
        variant="outlined"
        color="primary"
        testId=":add-new-collection-btn"
        disabled={edited !== undefined}
        onClick={() => setEdited(-1)}
      >
        Add New
      </Button>
      {edited === -1 && form(EMPTY)}
      <SortableRows
        entries={resources}
        idOf={(resource) => String(resources.indexOf(resource))}
        labelOf={({ title }) => title}
        onMove={(from, to) => void model.saveResources(moveEntry(resources, from, to))}
      >
        {(resource, place) =>
          place === edited ? (
            form(resource)
          ) : (
            <div className={styles.entry}>
              <div>
                <dl className={styles.fields}>
                  {FIELDS.map((field) => (
                    <Field key={field} name={field} value={resource[field]} />
                  ))}
                </dl>
              </div>
              <IconButton
                aria-label={`Edit ${resource.title}`}
                disabled={edited !== undefined}
                onClick={() => setEdited(place)}
              >
                <Drawing />
              </IconButton>
              <IconButton
                color="error"
                aria-label={`Delete ${resource.title}`}
                disabled={edited !== undefined}
                onClick={() => void remove(place)}
              >
                <Delete />
              </IconButton>
            </div>
          )
        }
      </SortableRows>
    </div>
  );
});

/**
 * Gives a bare pair without a wrapper, because it stands directly in the description list of its
 * card.
 */
function Field({ name, value }: { name: string; value: string }) {
  return (
    <>
      <dt>{name}</dt>
      <dd dir="auto">{value}</dd>
    </>
  );
}

interface ResourceFormProps {
  resource: Resource;
  /**
   * Disables Submit alone. Cancel can be used while a save is running.
   */
  isBusy: boolean;
  /**
   * Called only when all the fields have text in them.
   */
  onSubmit: (resource: Resource) => Promise<void>;
  onCancel: () => void;
}

function ResourceForm({ resource, isBusy, onSubmit, onCancel }: ResourceFormProps) {
  // The resource is just the starting point. Typing replaces this state and leaves the card in the
  // list as it was.
  const [values, setValues] = useState(resource);
  const submit = () => {
    // Spaces alone don't count: a cta of "  " brings up the message and nothing is submitted. The
    // values are passed on as typed, not trimmed.
    if (FIELDS.every((field) => values[field].trim())) void onSubmit(values);
    else void tell({ title: "All fields required" });
  };
  return (
    <div className={styles.form}>
      {FIELDS.map((field) => (
        <TextField
          key={field}
          fullWidth
          label={field}
          value={values[field]}
          onChange={({ target }) => setValues({ ...values, [field]: target.value })}
        />
      ))}
      <div className={styles.buttons}>
        <Button
          variant="contained"
          color="primary"
          testId=":adding-new-collection-submit-btn"
          disabled={isBusy}
          onClick={submit}
        >
          Submit
        </Button>
        <Button variant="outlined" testId=":adding-new-collection-cancel-btn" onClick={onCancel}>
          Cancel
        </Button>
      </div>
    </div>
  );
}
