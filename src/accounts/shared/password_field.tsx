/*
 * Puts a button into a password field that switches its input between hidden and readable text,
 * starting hidden.
 */
import { useState } from "react";
import { FormField, type FormFieldProps } from "../../console/elements/checked_form";
import { IconButton } from "../../design/core/icon_button";
import { Hide } from "../../design/icons/hide";
import { Show } from "../../design/icons/show";
import { t } from "../../strings";
import styles from "./password_field.module.css";

/** For the password of an account that one has, which one may look at. */
export function PasswordField(props: Omit<FormFieldProps, "type">) {
  const [isVisible, setIsVisible] = useState(false);
  const label = t(isVisible ? "signIn:hidePasswordButtonAriaLabel" : "signIn:showPasswordButtonAriaLabel");
  // `required` and `autoComplete` stand before the spread, so a caller may replace them. `type`
  // and `endAdornment` stand after it, so no caller's prop can undo the switch.
  return (
    <FormField
      required
      autoComplete="current-password"
      {...props}
      type={isVisible ? "text" : "password"}
      endAdornment={
        <IconButton className={styles.eye} aria-label={label} onClick={() => setIsVisible(!isVisible)}>
          {isVisible ? <Hide /> : <Show />}
        </IconButton>
      }
    />
  );
}
