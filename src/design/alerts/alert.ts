import type { CSSProperties, MouseEvent, ReactNode } from "react";
import type { LocalizationKey } from "../../strings";
import type { ButtonProps } from "../core/button";
import type { DialogProps } from "../core/dialog";

/** Words, elements, or a text of the string tables by its key. */
export type Displayable = ReactNode | LocalizationKey;

export interface AlertActionButton extends Omit<ButtonProps, "id" | "children" | "variant" | "onClick"> {
  /** Tells `onClose` and the analytics which one was pressed. */
  id: string;
  label: Displayable;
  /** Runs first, before the alert closes. */
  onClick?: (event: MouseEvent<HTMLElement>) => void;
}

export interface AlertOptions {
  title?: Displayable;
  /** Stands between title and message. */
  content?: ReactNode;
  message?: Displayable;
  /** A smaller text below the message, never alone. */
  subMessage?: Displayable;
  /** An OK button unless given; an empty list shows none. */
  actionButtons?: AlertActionButton[];
  actionButtonsStyles?: CSSProperties;
  maxWidth?: DialogProps["maxWidth"];
  /** Only a button closes it. */
  keepOpenOnBackdropClick?: boolean;
  /** Without an id when it was closed beside its buttons. */
  onClose?: (buttonId?: string) => void;
}
