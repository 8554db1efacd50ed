/*
 * Draws a box for a list of skill or folder IDs, with a warning above it; the text is held by the
 * caller.
 */
import { TextBox } from "../frame/tool_form";
import styles from "./test_data.module.css";

/**
 * The keys do double duty: they are the values `of` may take, and the warning prints them as
 * words.
 */
const TEXTS = {
  skills: {
    label: "Prompt Skills (optional, one per line):",
    placeholder: "Skills IDs (optional, one per line)",
  },
  folders: {
    label: "Prompt Folders (optional, one per line):",
    placeholder: "Folder IDs (optional, one per line)",
  },
};

interface IdsBoxProps {
  of: keyof typeof TEXTS;
  value: string;
  onChange: (value: string) => void;
}

/** For what the class itself must have. */
export function IdsBox({ of: kind, ...box }: IdsBoxProps) {
  return (
    <>
      <p className={styles.warning}>
        Make sure these {kind} are in the right class! Otherwise they will not work.
      </p>
      <TextBox isList {...TEXTS[kind]} {...box} />
    </>
  );
}
