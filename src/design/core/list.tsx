import type { ComponentProps, ReactNode } from "react";
import { ButtonBase, type ButtonBaseProps } from "./button_base";
import styles from "./list.module.css";
import { joinClasses } from "./join_classes";

export function List({ className, ...props }: ComponentProps<"ul">) {
  return <ul {...props} className={joinClasses(styles.list, className)} />;
}

interface ListItemProps extends ButtonBaseProps {
  /** What is current: it has the pencil stroke beside it. */
  selected?: boolean;
  /** Stands at the end, and is pressed by itself. */
  secondaryAction?: ReactNode;
}

/** With something to do or somewhere to go it is a button, else only a line of the list. */
export function ListItem({ selected, secondaryAction, className, children, ...props }: ListItemProps) {
  const classes = joinClasses(styles.item, selected && styles.selected, className);
  const isButton = props.onClick || props.href || props.to;
  return (
    <li className={styles.row}>
      {isButton ? (
        <ButtonBase
          {...props}
          aria-current={selected || undefined}
          className={joinClasses(styles.button, classes)}
        >
          {children}
        </ButtonBase>
      ) : (
        <div className={classes} style={props.style} data-testid={props.testId}>
          {children}
        </div>
      )}
      {secondaryAction && <div className={styles.secondaryAction}>{secondaryAction}</div>}
    </li>
  );
}

interface ListItemTextProps {
  primary: ReactNode;
  secondary?: ReactNode;
  /** Never cuts the name: for those who look for their own, or their child's. */
  isWhole?: boolean;
  /** Cuts off the second line too where it is too long. */
  noWrap?: boolean;
  className?: string;
}

/** A name and what there is to say about it: for rows of every kind. */
export function ListItemText({ primary, secondary, isWhole, noWrap, className }: ListItemTextProps) {
  return (
    <span className={joinClasses(styles.text, className)}>
      <span className={joinClasses(styles.primary, !isWhole && styles.line)} dir="auto">
        {primary}
      </span>
      {secondary && <span className={joinClasses(styles.secondary, noWrap && styles.line)}>{secondary}</span>}
    </span>
  );
}

/** Names a part of the list. */
export function ListSubheader({ className, ...props }: ComponentProps<"li">) {
  return <li {...props} className={joinClasses(styles.subheader, className)} />;
}
