/*
 * Draws one text field, an `input` or with `multiline` a `textarea`, from a single set of
 * attributes. A change reaches `onChange` first, then `onChangeText` with just the string.
 */
import type { ChangeEvent, KeyboardEvent, Ref } from "react";
import { joinClasses } from "../core/join_classes";
import { useElementProps, type KitProps } from "../layout/kit_props";
import styles from "./text_input.module.css";

type Field = HTMLInputElement | HTMLTextAreaElement;

export interface TextInputProps extends Omit<KitProps<"textarea">, "ref" | "onChange" | "onKeyPress"> {
  ref?: Ref<HTMLTextAreaElement>;
  multiline?: boolean;
  onChangeText?: (text: string) => void;
  onChange?: (event: ChangeEvent<Field>) => void;
  onKeyPress?: (event: KeyboardEvent<Field>) => void;
}

/** A bare field: screens give it its edges. */
export function TextInput({
  multiline,
  onChangeText,
  onChange,
  onKeyPress,
  className,
  ref,
  ...props
}: TextInputProps) {
  // `dir` stands before the spread, so a caller's own `dir` replaces "auto". `className` and
  // `onChange` stand after it, so the field's own class is kept and both change callbacks run.
  const attributes = {
    dir: "auto",
    onKeyDown: onKeyPress,
    ...useElementProps<"textarea">(props),
    className: joinClasses(styles.field, className),
    onChange: (event: ChangeEvent<Field>) => {
      onChange?.(event);
      onChangeText?.(event.target.value);
    },
  };
  if (multiline) return <textarea {...attributes} ref={ref} />;
  return <input {...(attributes as object)} ref={ref as Ref<unknown> as Ref<HTMLInputElement>} />;
}
