import styles from "./secondary_list_item_icon.module.css";

/** The branch that ties a search result to the one above it. */
export function SecondaryListItemIcon({ isLastSecondaryResult }: { isLastSecondaryResult?: boolean }) {
  return <div aria-hidden className={isLastSecondaryResult ? styles.last : styles.branch} />;
}
