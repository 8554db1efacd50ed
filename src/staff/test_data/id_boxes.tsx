/*
 * Draws two boxes for lists of IDs, one for skills and one for folders, each under a warning that
 * the IDs must belong to the class. Neither keeps any state: the text comes in as `value` and each
 * edit goes out through `onChange`.
 */
import { TextBox } from "../tools/frame/tool_form";
import styles from "./test_data.module.css";

interface IdBoxProps {
  value: string;
  /**
   * Gets the whole text of the box, with one ID per line, not a list already split.
   */
  onChange: (value: string) => void;
}

export function SkillsBox(props: IdBoxProps) {
  return (
    <>
      <p className={styles.warning}>
        Make sure these skills are in the right class! Otherwise they will not work.
      </p>
      <TextBox
        isList
        label="Prompt Skills (optional, one per line):"
        placeholder="Skills IDs (optional, one per line)"
        {...props}
      />
    </>
  );
}

export function FoldersBox(props: IdBoxProps) {
  return (
    <>
      <p className={styles.warning}>
        Make sure these folders are in the right class! Otherwise they will not work.
      </p>
      <TextBox
        isList
        label="Prompt Folders (optional, one per line):"
        placeholder="Folder IDs (optional, one per line)"
        {...props}
      />
    </>
  );
}
