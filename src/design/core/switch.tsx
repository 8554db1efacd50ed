import { ChoiceInput, type ChoiceProps } from "./checkbox";
import styles from "./checkbox.module.css";

/** Takes effect at once; use a `Checkbox` where a button confirms the choice. */
export function Switch(props: ChoiceProps) {
  // eslint-disable-next-line jsx-a11y/role-has-required-aria-props -- the check box itself tells whether it is on
  return <ChoiceInput {...props} type="checkbox" role="switch" look={styles.switch} />;
}
