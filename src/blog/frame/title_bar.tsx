/*
 * Heads the blog with its picture, name and counts, and leads back to all posts by a click on the
 * name. Until the dashboard is there it draws nothing.
 */
import { observer } from "mobx-react-lite";
import { ButtonBase } from "../../design/core/button_base";
import { useText } from "../../strings";
import { useBlog } from "../blog";
import styles from "./title_bar.module.css";
import { VisitorButton } from "./visitor_button";

/** Whose blog it is. */
export const TitleBar = observer(function TitleBar() {
  const t = useText();
  const { dashboard, router } = useBlog();
  if (!dashboard) return null;
  const { blog, item_count } = dashboard;
  // Drawn just for http and https addresses. The quotes and escapes of JSON.stringify keep a
  // bracket or quote in the address from ending the CSS url() early.
  const picture = blog.header_image_url;
  return (
    <header className={styles.bar}>
      {picture && /^https?:/.test(picture) && (
        <div className={styles.picture} style={{ backgroundImage: `url(${JSON.stringify(picture)})` }} />
      )}
      <div className={styles.line}>
        <h1 className={styles.name}>
          <ButtonBase onClick={() => router.goTo("/")}>{blog.name}</ButtonBase>
        </h1>
        <span className={styles.counts}>
          <span>{t("blog:postSummaryCount", { count: item_count })}</span>
          <span>{t("blog:visitSummaryCount", { count: blog.num_visits })}</span>
        </span>
        <VisitorButton />
      </div>
    </header>
  );
});
