/*
 * Lets a user pick one of several buttons. The chosen value belongs to the caller: ButtonSelect
 * hands it down with `onChange` through a context, and each option compares it with its own value
 * and reports a press. Nothing changes on screen until the caller passes the new value back.
 */
import { Children, createContext, isValidElement, use, type ReactNode } from "react";
import { Pressable, type PressableProps, type PressEvent } from "../kit/pressable";
import type { TestID } from "../layout/test_id";
import { View, type ViewProps } from "../layout/view";

type Value = string | number | symbol;

interface ButtonSelectProps<Choice extends Value> extends Omit<ViewProps, "onChange"> {
  value: Choice;
  onChange: (value: Choice, event: PressEvent) => void;
  testID: TestID;
  /** `ButtonSelectOption`s. */
  children?: ReactNode;
}

interface ButtonSelectOptionProps extends Omit<PressableProps, "onPress"> {
  value: Value;
}

/**
 * `never` as the parameter lets an `onChange` for any narrower Choice fit in here. With the
 * default, an option outside a ButtonSelect can be pressed without effect.
 */
const Selection = createContext<{ value: Value; onChange: (value: never, event: PressEvent) => void }>({
  value: "",
  onChange: () => undefined,
});

/** One choice of several, side by side. */
export function ButtonSelect<Choice extends Value>({
  value,
  onChange,
  style,
  children,
  ...props
}: ButtonSelectProps<Choice>) {
  // Only development builds pay for this check; it logs and still renders the children.
  if (import.meta.env.DEV) checkOptions(children);
  return (
    <Selection value={{ value, onChange }}>
      <View accessibilityRole="listbox" {...props} style={[{ flexDirection: "row" }, style]}>
        {children}
      </View>
    </Selection>
  );
}

export function ButtonSelectOption({ value, style, activeStyle, ...props }: ButtonSelectOptionProps) {
  const selection = use(Selection);
  // Strict equality: an option with 1 is not selected by "1".
  const isSelected = selection.value === value;
  // `onPress` comes after the spread props, so it can't be replaced, while role and
  // `aria-selected` can. Pressing the selected option calls `onChange` again.
  return (
    <Pressable
      accessibilityRole="option"
      aria-selected={isSelected}
      {...props}
      style={[style, isSelected && activeStyle]}
      activeStyle={activeStyle}
      onPress={(event) => selection.onChange(value as never, event)}
    />
  );
}

function checkOptions(children: ReactNode): void {
  // `toArray` drops null and booleans, so conditional options pass. It doesn't open fragments, so
  // those are reported.
  for (const child of Children.toArray(children)) {
    if (!isValidElement<{ value?: unknown }>(child) || child.type !== ButtonSelectOption) {
      const type = isValidElement(child) ? child.type : typeof child;
      // A component gives its function name, a `<div>` gives "div" and bare text gives "string".
      const name = typeof type === "function" ? type.name : String(type);
      console.error(
        `Invalid child supplied to ButtonSelect. ButtonSelect must have an array of ButtonSelectOptions as children, but got an element of ${name}`,
      );
    } else if (child.props.value === undefined) {
      console.error(
        "Invalid ButtonSelectOption supplied to ButtonSelect. A ButtonSelectOption must have a `value` prop.",
      );
    }
  }
}
