import { createContext, useContext, type ReactElement, type ReactNode } from "react";
import { ButtonBase, type ButtonBaseProps } from "./button_base";
import styles from "./menu.module.css";
import { joinClasses } from "./join_classes";

/** How the menu around an entry draws it. */
interface Surface {
  /** On phones. */
  isSheet?: boolean;
  autoFocus?: boolean;
  /** Makes the button part of a menu that one walks through with the arrow keys. */
  asEntry?: (button: ReactElement, disabled?: boolean) => ReactNode;
}

export const MenuSurface = createContext<Surface>({});

export interface MenuItemProps extends ButtonBaseProps {
  /** Says where one is, or what is chosen. */
  selected?: boolean;
  /** Red, for what can't be undone. */
  color?: "error" | "inherit";
}

export function MenuItem({ selected, color, className, ...props }: MenuItemProps) {
  const { isSheet, autoFocus, asEntry } = useContext(MenuSurface);
  const button = (
    <ButtonBase
      autoFocus={autoFocus}
      aria-current={selected || undefined}
      {...props}
      className={joinClasses(
        styles.item,
        isSheet && styles.large,
        selected && styles.selected,
        color === "error" && styles.error,
        className,
      )}
    />
  );
  return asEntry ? asEntry(button, props.disabled) : button;
}

/** A line between groups of entries. */
export function MenuDivider() {
  return useContext(MenuSurface).isSheet ? null : <hr className={styles.divider} />;
}
