import { useEffect, useLayoutEffect, useRef, useState } from "react";
import { TextInput, type TextInputProps } from "./text_input";

const SMALLEST = 90;
/** The sheet that holds it has risen by then; on phones the keyboard would push it aside. */
const FOCUS_DELAY = 100;

interface CaptionInputProps extends Omit<TextInputProps, "value" | "multiline"> {
  textcaption?: string | null;
  /** It grows with its text up to this height. */
  maxheight?: number;
}

export function CaptionInput({
  textcaption,
  maxheight = 400,
  autoFocus = true,
  spellCheck = true,
  maxLength = 5000,
  style,
  ...props
}: CaptionInputProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  const [height, setHeight] = useState(SMALLEST);
  const text = textcaption ?? "";

  useLayoutEffect(() => {
    const element = field.current!;
    // Only a field without a height of its own tells how high its text is.
    const { height: own } = element.style;
    element.style.height = "0";
    const content = element.scrollHeight;
    element.style.height = own;
    if (content >= SMALLEST && content <= maxheight) setHeight(content);
  }, [text, maxheight]);

  useEffect(() => {
    if (!autoFocus) return;
    const timer = setTimeout(() => {
      const element = field.current!;
      element.focus();
      element.setSelectionRange(element.value.length, element.value.length);
    }, FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, [autoFocus]);

  return (
    <TextInput
      {...props}
      ref={field}
      multiline
      value={text}
      spellCheck={spellCheck}
      maxLength={maxLength}
      style={[{ height }, style]}
    />
  );
}
