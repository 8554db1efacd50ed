/*
 * Tells the reader by which student, folder or day the feed is narrowed, and offers the way back
 * to all posts. All of it is derived from the route and from what the blog has found for it, so
 * nothing is stored here.
 */
import { observer } from "mobx-react-lite";
import { Avatar } from "../../design/core/avatar";
import { Link } from "../../design/core/link";
import { FolderSolid } from "../../design/icons/folder_solid";
import { useText } from "../../strings";
import { useBlog } from "../blog";
import { dayOf } from "./blog_filter";
import styles from "./filter_banner.module.css";

/** What the posts are narrowed to. A student or folder may have left the blog since somebody kept the address. */
export const FilterBanner = observer(function FilterBanner() {
  const t = useText();
  const { folder, route, router, student } = useBlog();
  // The test is on the path, not on what was found: with an unknown student the banner names
  // nobody, but Reset is still there.
  if (route.path === "/") return null;
  const day = dayOf(route);
  return (
    <div className={styles.banner}>
      <span>Filtering by:</span>
      {student && (
        <b className={styles.choice}>
          <Avatar src={student.profile_photo_url} size={28} imageOnly />
          <span className={styles.name}>{student.name}</span>
        </b>
      )}
      {folder && (
        <b className={styles.choice}>
          <FolderSolid size={20} color={folder.color} />
          <span className={styles.name}>{folder.name}</span>
        </b>
      )}
      {day && <b>{t("dates:mediumDate", { date: day })}</b>}
      <Link className={styles.reset} onClick={() => router.goTo("/")}>
        Reset
      </Link>
    </div>
  );
});
