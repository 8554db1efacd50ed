import { observer } from "mobx-react-lite";
import { useEffect, useRef } from "react";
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

/** A folder that is being described. */
export interface FolderInput {
  folderName: string;
  folderColor: string;
}

export const newFolder = (): EditedRecord<FolderInput> =>
  new EditedRecord<FolderInput>({ folderName: "", folderColor: folderColors.red });

interface FolderEditorProps {
  inputData: EditedRecord<FolderInput>;
  /** Enter in the name's field. */
  onSubmit?: () => void;
}

/** The name and the colour of a folder. */
export const FolderEditor = observer(function FolderEditor({ inputData, onSubmit }: FolderEditorProps) {
  const name = useRef<HTMLDivElement>(null);
  const { folderName, folderColor } = inputData.edited;
  useEffect(() => name.current!.querySelector("input")!.select(), [inputData]);
  return (
    <Form className={styles.editor} onSubmit={() => onSubmit?.()}>
      <div ref={name}>
        <TextField
          fullWidth
          label="Folder Name:"
          placeholder="E.g. Reading Comprehension"
          maxLength={200}
          value={folderName}
          onChange={({ target }) => inputData.change({ folderName: target.value })}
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
              checked={folderColor === color}
              onChange={() => inputData.change({ folderColor: color })}
            />
            {folderColor === color && <Check size={24} className={styles.chosen} />}
          </label>
        ))}
      </fieldset>
    </Form>
  );
});
