/*
 * Dresses `Paper`, plain divs and `ButtonBase` in the card's styles; each part joins the caller's
 * class to its own instead of letting it replace that.
 */
import type { ComponentProps } from "react";
import { ButtonBase, type ButtonBaseProps } from "./button_base";
import styles from "./card.module.css";
import { joinClasses } from "./join_classes";
import { Paper, type PaperProps } from "./paper";

export function Card({ className, ...props }: PaperProps) {
  return <Paper {...props} className={joinClasses(styles.card, className)} />;
}

export function CardContent({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={joinClasses(styles.content, className)} />;
}

export function CardActions({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={joinClasses(styles.actions, className)} />;
}

/** Makes what it holds one button, where there is something to do. */
export function CardActionArea({ className, ...props }: ButtonBaseProps) {
  // Only `onClick` counts here: without it the children are returned bare, and the other props,
  // `className` and `to` included, have no effect.
  if (!props.onClick) return props.children;
  return <ButtonBase {...props} className={joinClasses(styles.actionArea, className)} />;
}
