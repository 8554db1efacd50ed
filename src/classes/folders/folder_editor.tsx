/*
 * Edits the name and colour of a folder in an EditedRecord that the caller owns. Each keystroke
 * and each colour goes into the record by change, and the observing form redraws from its edited
 * values; saving is left to the caller.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
import type { FolderInput } from "../../core/records/class_info";
import { EditedRecord } from "../../core/store/edited_record";
import { Form } from "../../design/core/form";
import { TextField } from "../../design/core/text_field";
import { Check } from "../../design/icons/check";
import { t, type TextKey } from "../../strings";
import styles from "./folder_editor.module.css";

/** The colours of folders, by their names in the texts. */
const folderColors = {
  red: "#cf1022",
  orange: "#fb8b28",
  yellow: "#f5df53",
  green: "#82de37",
  darkGreen: "#198324",
  navyBlue: "#053fc3",
  blue: "#3faafc",
  cyan: "#46e3da",
  peach: "#feb5b5",
  pink: "#fb3bd7",
  lightPurple: "#d77efc",
  darkPurple: "#5c117b",
  brown: "#7c4f10",
  grey: "#c8c8c8",
  black: "#000000",
} as const;

/**
 * Each call makes a record of its own, so two new folders don't share their edits. It starts with
 * an empty name and red, so a colour is chosen from the outset.
 */
export const newFolder = (): EditedRecord<FolderInput> =>
  new EditedRecord<FolderInput>({ tag_name: "", tag_color_value: folderColors.red });

interface FolderEditorProps {
  inputData: EditedRecord<FolderInput>;
  /** Enter in the name's field. */
  onSubmit?: () => void;
}

/** The name and the colour of a folder. */
export const FolderEditor = observer(function FolderEditor({ inputData, onSubmit }: FolderEditorProps) {
  const name = useRef<HTMLDivElement>(null);
  // The colour is compared as an exact string: a value outside the table, or "#CF1022" in
  // capitals, leaves no swatch marked until one is picked.
  const { tag_name, tag_color_value } = inputData.edited;
  // Selects the whole name so that typing replaces it. This happens on mounting and when another
  // record comes, not while typing, since change keeps the same inputData. The ref sits on the div
  // around the field, hence the search for the input.
  useEffect(() => name.current!.querySelector("input")!.select(), [inputData]);
  return (
    <Form className={styles.editor} onSubmit={() => onSubmit?.()}>
      <div ref={name}>
        <TextField
          fullWidth
          label="Folder Name:"
          placeholder="E.g. Reading Comprehension"
          maxLength={200}
          value={tag_name}
          onChange={({ target }) => inputData.change({ tag_name: target.value })}
        />
      </div>
      <fieldset aria-label="Select Color" className={styles.colors}>
        <legend className={styles.legend}>Select a Color:</legend>
        {Object.entries(folderColors).map(([key, color]) => (
          <label
            key={key}
            title={t(`colors:${key}` as TextKey)}
            className={styles.swatch}
            style={{ background: color }}
          >
            <input
              type="radio"
              name="folderColor"
              value={color}
              aria-label={t(`colors:${key}` as TextKey)}
              checked={tag_color_value === color}
              onChange={() => inputData.change({ tag_color_value: color })}
            />
            {tag_color_value === color && <Check size={24} className={styles.chosen} />}
          </label>
        ))}
      </fieldset>
    </Form>
  );
});
