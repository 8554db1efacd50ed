import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { MAX_TEXT_LENGTH } from "../../core/records/creation_limits";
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
  const [height, setHeight] = useState(SMALLEST);

  useLayoutEffect(() => {
    const element = field.current!;
    // Only a field without a height of its own tells how high its text is.
    const { height: own } = element.style;
    element.style.height = "0";
    const content = element.scrollHeight;
    element.style.height = own;
    if (content >= SMALLEST && content <= maxHeight) setHeight(content);
  }, [text, maxHeight]);

  useEffect(() => {
    const timer = setTimeout(() => {
      const element = field.current!;
      element.focus();
      element.setSelectionRange(element.value.length, element.value.length);
    }, FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, []);

  return (
    <textarea
      ref={field}
      data-testid=":add-text-caption"
      placeholder="Add a caption..."
      dir="auto"
      spellCheck
      maxLength={MAX_TEXT_LENGTH}
      value={text}
      onChange={(event) => onChange(event.target.value)}
      className={styles.text}
      style={{ height, fontSize }}
    />
  );
}
