import { useEffect, useRef } from "react";
import { MAX_TEXT_LENGTH } from "../../core/records/creation_limits";
import { GrowingField } from "../../design/core/growing_field";
import styles from "./caption_editor.module.css";

const SMALLEST = 90;
/** The sheet that holds it has risen by then; on phones the keyboard would push it aside. */
const FOCUS_DELAY = 100;

interface CaptionInputProps {
  text: string;
  onChange: (text: string) => void;
  fontSize?: number;
  /** It grows with its text up to this height. */
  maxHeight: number;
}

export function CaptionInput({ text, onChange, fontSize, maxHeight }: CaptionInputProps) {
  const field = useRef<HTMLTextAreaElement>(null);

  useEffect(() => {
    const timer = setTimeout(() => {
      const element = field.current!;
      element.focus();
      element.setSelectionRange(element.value.length, element.value.length);
    }, FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, []);

  return (
    <GrowingField
      ref={field}
      data-testid=":add-text-caption"
      placeholder="Add a caption..."
      dir="auto"
      spellCheck
      maxLength={MAX_TEXT_LENGTH}
      value={text}
      onChange={(event) => onChange(event.target.value)}
      className={styles.text}
      style={{ minHeight: SMALLEST, maxHeight, fontSize }}
    />
  );
}
