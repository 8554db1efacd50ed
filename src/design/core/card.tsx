import type { ComponentProps, ReactNode } from "react";
import { ButtonBase, type ButtonBaseProps } from "./button_base";
import styles from "./card.module.css";
import { joinClasses } from "./palette";
import { Paper, type PaperProps } from "./paper";

export function Card({ className, ...props }: PaperProps) {
  return <Paper {...props} className={joinClasses(styles.card, className)} />;
}

interface CardHeaderProps {
  avatar?: ReactNode;
  title: ReactNode;
  subheader?: ReactNode;
  /** Stands at the end. */
  action?: ReactNode;
  className?: string;
}

export function CardHeader({ avatar, title, subheader, action, className }: CardHeaderProps) {
  return (
    <div className={joinClasses(styles.header, className)}>
      {avatar}
      <div className={styles.words}>
        <div className={styles.title}>{title}</div>
        {subheader && <div className={styles.subheader}>{subheader}</div>}
      </div>
      {action}
    </div>
  );
}

export function CardContent({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={joinClasses(styles.content, className)} />;
}

export function CardActions({ className, ...props }: ComponentProps<"div">) {
  return <div {...props} className={joinClasses(styles.actions, className)} />;
}

/** Makes what it holds one button, where there is something to do. */
export function CardActionArea({ className, ...props }: ButtonBaseProps) {
  if (!props.onClick) return props.children;
  return <ButtonBase {...props} className={joinClasses(styles.actionArea, className)} />;
}
