/*
 * Draws a button with its icon ahead of the children, and hands the remaining props to
 * `ButtonBase`.
 */
import type { ReactNode } from "react";
import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import type { Icon } from "../../design/icons/create_icon";
import styles from "./post_action.module.css";

export interface PostActionProps extends Omit<ButtonBaseProps, "children"> {
  icon: Icon;
  children?: ReactNode;
}

/** One of the things below a post that one may do with it. */
export function PostAction({ icon: ActionIcon, className, children, ...props }: PostActionProps) {
  // A caller's class joins the action style instead of replacing it. Without children, an
  // accessible name must come through the props.
  return (
    <ButtonBase {...props} className={joinClasses(styles.action, className)}>
      <ActionIcon size={22} />
      {children}
    </ButtonBase>
  );
}
