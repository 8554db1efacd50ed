import type { CSSProperties } from "react";
import { joinClasses } from "../core/join_classes";
import { useElementProps, type KitProps } from "./kit_props";
import styles from "./view.module.css";

export interface ViewProps extends KitProps<"div"> {
  /** "box-none" leaves presses to the children, and those beside them to what lies below. */
  pointerEvents?: "none" | "box-none";
}

/** A box that lays its children out in a column. */
export function View({ pointerEvents, className, ...props }: ViewProps) {
  const classes = joinClasses(styles.view, pointerEvents && styles[pointerEvents], className);
  return <div {...useElementProps<"div">(props)} className={classes} />;
}

interface ScrollViewProps extends ViewProps {
  horizontal?: boolean;
}

/** Scrolls what doesn't fit. */
export function ScrollView({ horizontal, className, children, ...props }: ScrollViewProps) {
  const direction = horizontal ? styles.horizontal : styles.vertical;
  return (
    <View {...props} className={joinClasses(direction, className)}>
      <View className={styles.content}>{children}</View>
    </View>
  );
}

/** Room between neighbours: `<Spacer height={15} />`. */
export function Spacer(style: CSSProperties) {
  return <div className={styles.view} style={style} />;
}
