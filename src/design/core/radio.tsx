/*
 * Joins radio buttons into one choice whose value the parent holds. `RadioGroup` hands a name, the
 * value and the handler down through the context; each `Radio` compares its own value with the
 * group's and reports it when chosen. Without a group around it, a `Radio` has only its own props.
 */
import { createContext, useContext, useId, type ReactNode } from "react";
import { ChoiceInput, type ChoiceProps } from "./checkbox";
import styles from "./checkbox.module.css";
import { joinClasses } from "./join_classes";
import groupStyles from "./radio.module.css";

interface Group {
  name: string;
  value?: string;
  /**
   * Takes any string, as a context can't carry the group's type parameter; `RadioGroup` casts its
   * handler to fit.
   */
  onChange: (value: string) => void;
}

const RadioContext = createContext<Group | undefined>(undefined);

interface RadioGroupProps<Value extends string> {
  value?: Value;
  onChange: (value: Value) => void;
  /** Asks what one chooses; drawn above the choices. Without it the group needs an `aria-label`. */
  label?: ReactNode;
  row?: boolean;
  className?: string;
  "aria-label"?: string;
  /** `Radio`s with a `value` each. */
  children: ReactNode;
}

export function RadioGroup<Value extends string>({
  value,
  onChange,
  label,
  row,
  className,
  children,
  ...props
}: RadioGroupProps<Value>) {
  // The browser links radios by name, so two groups with the same one would undo each other's
  // choice.
  const name = useId();
  return (
    <RadioContext value={{ name, value, onChange: onChange as (value: string) => void }}>
      <fieldset {...props} className={joinClasses(groupStyles.group, className)}>
        {label && <legend className={groupStyles.legend}>{label}</legend>}
        <div className={row ? groupStyles.row : groupStyles.column}>{children}</div>
      </fieldset>
    </RadioContext>
  );
}

export function Radio(props: ChoiceProps) {
  const group = useContext(RadioContext);
  const own = group && {
    name: group.name,
    checked: props.value === group.value,
    onChange: () => group.onChange(String(props.value)),
  };
  // The order matters: a `Radio`'s own `onChange` or `checked` replaces the group's, while `type`
  // and `look` can't be replaced.
  return <ChoiceInput {...own} {...props} type="radio" look={styles.radio} />;
}
