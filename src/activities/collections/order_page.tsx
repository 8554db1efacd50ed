/*
 * Shows activities and section headings as one list to be dragged into order, and edits the
 * headings in a dialog of their own. The model owns the rows: dragging, saving and deleting call
 * its methods, and the list is drawn again from what it holds. The section dialog never touches
 * the model. It closes with a new Section, which the page then hands on.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { SortableRows } from "../../console/elements/sortable_rows";
import { Button } from "../../design/core/button";
import { DialogActions, DialogContent, DialogTitle } from "../../design/core/dialog";
import { IconButton } from "../../design/core/icon_button";
import { TextField } from "../../design/core/text_field";
import { openDialog, type OpenDialog } from "../../design/dialogs/open_dialog";
import { Delete } from "../../design/icons/delete";
import { Drawing } from "../../design/icons/drawing";
import { ActivityRow } from "./activity_row";
import { isActivity, type CollectionEditor, type Section } from "./collection_editor";
import styles from "./collections.module.css";

/** The activities of a collection and the headings between them, to be dragged into place. */
export const OrderPage = observer(function OrderPage({ model }: { model: CollectionEditor }) {
  // Without an argument this adds a section. With one, that section fills the form first and then
  // tells putSection which one the result is for.
  const edit = async (before?: Section) => {
    const section = await openSection(model.sections, before).result;
    // When the dialog ends without a section, the model is left as it is.
    if (section) model.putSection(section, before);
  };
  return (
    <div className={styles.form}>
      <Button variant="outlined" color="primary" onClick={() => void edit()}>
        Add Section
      </Button>
      <SortableRows
        entries={model.rows}
        idOf={(row) => (isActivity(row) ? row.prompt_id : `section:${row.section_name}`)}
        labelOf={(row) => (isActivity(row) ? row.name : row.section_name) ?? ""}
        onMove={model.move}
      >
        {(row) =>
          isActivity(row) ? (
            <ActivityRow activity={row} position={model.activities.indexOf(row) + 1} />
          ) : (
            <div className={styles.entry}>
              <div dir="auto">
                <strong>{row.section_name}</strong>
                <p>{row.section_description}</p>
              </div>
              <IconButton aria-label="Edit section" onClick={() => void edit(row)}>
                <Drawing />
              </IconButton>
              <IconButton aria-label="Delete section" onClick={() => model.removeSection(row)}>
                <Delete />
              </IconButton>
            </div>
          )
        }
      </SortableRows>
    </div>
  );
});

const openSection = (existing: readonly Section[], section?: Section) =>
  openDialog<Section>((dialog) => <SectionForm dialog={dialog} existing={existing} section={section} />, {
    ...{ name: "collectionSection", fullWidth: true, maxWidth: "sm" },
  });

interface SectionFormProps {
  dialog: OpenDialog<Section>;
  /**
   * Includes the section being edited, which the check for taken names has to skip.
   */
  existing: readonly Section[];
  section?: Section;
}

function SectionForm({ dialog, existing, section }: SectionFormProps) {
  // Both texts are copied into the form's own state, so the section itself is unchanged if the
  // teacher cancels.
  const [name, setName] = useState(section?.section_name ?? "");
  const [description, setDescription] = useState(section?.section_description ?? "");
  const [error, setError] = useState("");
  // Closes with a fresh object: the name trimmed, the description as typed, and the index of the
  // edited section, or 0 for a new one.
  const save = () => {
    const section_name = name.trim();
    // Names must differ because the list builds a heading's row id from its name. With "Intro" and
    // "Reading" there, a new " Reading " is trimmed and refused, but editing "Reading" and keeping
    // its name passes, as that object is skipped. Case counts, so "reading" would be accepted.
    const isTaken = existing.some((one) => one !== section && one.section_name === section_name);
    if (!section_name) setError("Please enter a section name");
    else if (isTaken) setError("There is a section with this name already");
    else dialog.close({ section_name, section_description: description, index: section?.index ?? 0 });
  };
  return (
    <>
      <DialogTitle>{section ? "Edit Section" : "Add Section"}</DialogTitle>
      <DialogContent className={styles.form}>
        <TextField
          autoFocus
          fullWidth
          label="Section Name"
          value={name}
          error={error !== ""}
          helperText={error}
          onChange={({ target }) => {
            setName(target.value);
            // The message was about the text before this keystroke, so it goes until the next
            // attempt to save.
            setError("");
          }}
        />
        <TextField
          multiline
          fullWidth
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
        <Button variant="contained" color="primary" onClick={save}>
          {section ? "Save" : "Add"}
        </Button>
      </DialogActions>
    </>
  );
}
