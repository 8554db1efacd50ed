/*
 * Draws a card with the title of a link above its address, leaving out a line that is empty or
 * missing. The title of a deleted page gets a style of its own.
 */
import { joinClasses } from "../../design/core/join_classes";
import type { StyleProp } from "../../design/layout/style_sheet";
import { View } from "../../design/layout/view";
import { DELETED_PAGE } from "../links/kivora_link";
import styles from "./object_buttons.module.css";

interface LinkDetailsCardProps {
  /** Its place and width. */
  calculatedStyles: StyleProp;
  /**
   * Left out, it becomes an empty object and the card has no lines; null isn't covered by that
   * default and would throw.
   */
  linkDetails?: { title?: string; url?: string };
  /** Where it doesn't lie in its button. */
  onPress?: () => void;
}

/** Tells where a link leads. */
export function LinkDetailsCard({
  calculatedStyles,
  linkDetails: { title, url } = {},
  onPress,
}: LinkDetailsCardProps) {
  return (
    <View className={styles.card} style={calculatedStyles} onClick={onPress}>
      {title && (
        <div className={joinClasses(styles.cardTitle, title === DELETED_PAGE && styles.deleted)}>{title}</div>
      )}
      {url && <div className={styles.cardAddress}>{url}</div>}
    </View>
  );
}
