import { useState } from "react";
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
import { moveEntry, SortableList } from "../../design/inputs/sortable_list";
import { t } from "../../strings";
import { editCollection } from "../library_requests";
import styles from "./editorial.module.css";

type Resource = NonNullable<ActivityCollection["implementation_resources"]>["resources"][number];

const FIELDS = ["title", "description", "thumbnail", "cta", "url"] as const satisfies (keyof Resource)[];
const EMPTY: Resource = { title: "", description: "", thumbnail: "", cta: "", url: "" };

interface CollectionResourcesDialogProps {
  /** Closes with the collection as it is then. */
  dialog: OpenDialog<ActivityCollection>;
  collection: ActivityCollection;
}

/** Cards that point teachers to what helps them with a collection. Every change is saved at once. */
export default function CollectionResourcesDialog({ dialog, ...given }: CollectionResourcesDialogProps) {
  const [collection, setCollection] = useState(given.collection);
  const resources = collection.implementation_resources?.resources ?? [];
  /** -1 stands for a new one. */
  const [editedIndex, setEditedIndex] = useState<number>();
  const isAdding = editedIndex === -1;

  const save = async (next: Resource[]): Promise<boolean> => {
    const { prompt_collection_id, name, description, theme } = collection;
    const saved = await orTell(
      editCollection(prompt_collection_id, {
        name,
        description,
        themeId: theme?.theme_id,
        implementationResources: { resources: next },
      }),
    );
    if (!saved) return false;
    setCollection(saved);
    void tell({ title: t("common:changesSaved") });
    return true;
  };

  const submit = async (resource: Resource) => {
    const next = isAdding
      ? [resource, ...resources]
      : resources.map((old, index) => (index === editedIndex ? resource : old));
    if (await save(next)) setEditedIndex(undefined);
  };

  const remove = async (resource: Resource) => {
    const isSure = await ask({
      title: `Are you sure you would like to delete ${resource.title}`,
      ok: "Confirm",
      testId: ":delete-collection-confirm-btn",
      cancelTestId: ":delete-collection-cancel-btn",
    });
    if (isSure) await save(resources.filter((other) => other !== resource));
  };

  return (
    <>
      <ModalHeader
        title="Implementation Resources"
        endButton={<CheckButton disabled={isAdding} onClick={() => dialog.close(collection)} />}
      />
      <DialogContent className={styles.fields}>
        <Button
          variant="outlined"
          testId=":add-new-collection-btn"
          disabled={editedIndex !== undefined}
          onClick={() => setEditedIndex(-1)}
        >
          Add New
        </Button>
        {isAdding && (
          <ResourceForm
            resource={EMPTY}
            testId="adding-new-collection"
            onSubmit={submit}
            onCancel={() => setEditedIndex(undefined)}
          />
        )}
        <SortableList
          entries={resources}
          idOf={(resource) => `${resources.indexOf(resource)} ${resource.url}`}
          onMove={(from, to) => void save(moveEntry(resources, from, to))}
        >
          {(resource, index) =>
            index === editedIndex ? (
              <ResourceForm
                resource={resource}
                testId="add-new"
                onSubmit={submit}
                onCancel={() => setEditedIndex(undefined)}
              />
            ) : (
              <>
                <dl className={styles.name}>
                  {FIELDS.map((field) => (
                    <div key={field}>
                      <dt>{field}</dt>
                      <dd dir="auto">{resource[field]}</dd>
                    </div>
                  ))}
                </dl>
                <IconButton
                  aria-label="Edit"
                  disabled={editedIndex !== undefined}
                  onClick={() => setEditedIndex(index)}
                >
                  <Drawing size={20} />
                </IconButton>
                <IconButton aria-label="Delete" onClick={() => void remove(resource)}>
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
  resource: Resource;
  testId: string;
  onSubmit: (resource: Resource) => Promise<void>;
  onCancel: () => void;
}

function ResourceForm({ resource, testId, onSubmit, onCancel }: ResourceFormProps) {
  const [edited, setEdited] = useState(resource);
  const submit = async () => {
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
      <Button type="submit" variant="contained" color="primary" testId={`:${testId}-submit-btn`}>
        Submit
      </Button>
      <Button variant="outlined" testId={`:${testId}-cancel-btn`} onClick={onCancel}>
        Cancel
      </Button>
    </CheckedForm>
  );
}
