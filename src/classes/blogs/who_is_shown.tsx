/*
 * Renders a fixed note on which names and icons of students the public sees, with a help link that
 * opens in a new tab.
 */
import { HELP_CENTER_URLS } from "../../console/constants/links";
import styles from "./blogs.module.css";

/** Before anything of children goes to the public. */
export function WhoIsShown() {
  return (
    <p className={styles.note}>
      Student first names and profile icons will show with their posts.{" "}
      <strong>Last names are never shown for students or parents.</strong>{" "}
      <a href={HELP_CENTER_URLS.blogPrivacy} target="_blank" rel="noopener noreferrer">
        Learn more
      </a>
    </p>
  );
}
