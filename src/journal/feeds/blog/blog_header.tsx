/*
 * Heads the blog with its picture, name, counts and address, all read from the controller's
 * dashboard. Someone who may change the blog also gets a settings button on the banner, and a hint
 * while there is no picture. A press on the name first shows the address and description in a
 * question, and only a yes opens the blog in a new window.
 */
import { observer } from "mobx-react-lite";
import { openManageClassModal } from "../../../classes";
import { inNewTab, openURLInNewWindow } from "../../../core/utils/open_url";
import { ButtonBase } from "../../../design/core/button_base";
import { IconButton } from "../../../design/core/icon_button";
import { ask } from "../../../design/dialogs/ask";
import { icon } from "../../../design/pictures/picture_address";
import { t } from "../../../strings";
import type { BlogController } from "./blog_controller";
import styles from "./blog_header.module.css";

/** What the blog is called, and how it is doing. */
export const BlogHeader = observer(function BlogHeader({ controller }: { controller: BlogController }) {
  // The counts come from two places: posts from the dashboard, which the controller updates when
  // the students of the class change, and visits from the blog itself. Either reads as 0 while
  // absent.
  const { blog, item_count = 0 } = controller.dashboard;
  if (!blog) return null;
  // The picture's address goes into the style through JSON.stringify, whose quotes keep a bracket
  // in it from ending the url() early.
  const { name, url, description, header_image_url, num_visits = 0 } = blog;
  // A student can't change even the class's own blog, and nobody can change a connected one from
  // here. Without this right and without a picture the banner is left out altogether.
  const canChange = controller.isOwn && !controller.isStudent;
  const openBlog = async () => {
    const message = (
      <>
        <p>{url}</p>
        <p dir="auto">{description}</p>
      </>
    );
    if (await ask({ title: name, message, ok: "Open Blog", tone: "NEUTRAL" })) openURLInNewWindow(url!);
  };
  return (
    <header className={styles.header}>
      {(header_image_url || canChange) && (
        <div
          className={styles.banner}
          style={{ backgroundImage: header_image_url && `url(${JSON.stringify(header_image_url)})` }}
        >
          {canChange && (
            <>
              {!header_image_url && <p>Click the gear icon to customize your blog.</p>}
              <IconButton
                aria-label="Blog Settings"
                className={styles.settings}
                onClick={() => openManageClassModal("blog_appearance", controller.classId)}
              >
                <img src={icon("gear")} alt="" width={24} height={24} />
              </IconButton>
            </>
          )}
        </div>
      )}
      <div className={styles.words}>
        <h2>
          <ButtonBase onClick={() => void openBlog()}>{name}</ButtonBase>
        </h2>
        <p className={styles.counts}>
          <span>{t("blog:postSummaryCount", { count: item_count })}</span>
          <span>{t("blog:visitSummaryCount", { count: num_visits })}</span>
        </p>
        <a {...inNewTab(url)}>{url}</a>
      </div>
    </header>
  );
});
