/*
 * Shows one post to whoever follows its link, without the class around it. The controller's post
 * supplies the value, the error and the way to load again, and the screen draws a placeholder, a
 * failure page or the post from them. The window's title comes from the same value.
 */
import { observer } from "mobx-react-lite";
import { LoadFailure } from "../../console/elements/show";
import { defineScreen } from "../../console/screen";
import { ScreenreaderHeader } from "../../design/text/screenreader_header";
import { formatDate } from "../../strings/dates";
import { EndedLink, FormPage } from "../../accounts";
import { FeedItemContent } from "../card/feed_item_content";
import { MissingPost } from "../post/missing_post";
import { getItemModalTitle } from "../records/item_helpers";
import type { Post } from "../records/posts";
import { ShareItemV2Controller } from "./share_item_controller";
import styles from "./share_item_screen.module.css";

export default defineScreen(
  ShareItemV2Controller,
  observer(function ShareItemScreen({ controller }) {
    // With neither value nor error the post is still on its way. An error that suggests "retry"
    // gets a button that calls load again; any other is told as an ended link, without one.
    const { value: item, error, load } = controller.post;
    return (
      <div className={styles.page}>
        {!item && !error && <MissingPost />}
        {error && (
          <FormPage>
            {error.suggestedAction === "retry" ? (
              <LoadFailure error={error} onTryAgain={load} />
            ) : (
              <EndedLink title="This post can’t be shown.">
                It may have been taken back, or the link may be incomplete.
              </EndedLink>
            )}
          </FormPage>
        )}
        {item && <SharedPost item={item} />}
      </div>
    );
  }),
  {
    // Until the post has come there is no type to name, so the title is undefined.
    frame: ({ post: { value: item } }) => ({
      fillsWindow: true,
      windowTitle: item ? getItemModalTitle(item.primary_item_type) : undefined,
    }),
  },
);

/** The work and its words. Who made it, and what others say to it, stays in the class. */
function SharedPost({ item }: { item: Post }) {
  // create_date counts seconds and JavaScript's dates count milliseconds, hence the factor: 86400
  // becomes 86400000, one day after the epoch began.
  return (
    <article className={styles.post}>
      <ScreenreaderHeader variant="h1" text={getItemModalTitle(item.primary_item_type)} />
      <FeedItemContent item={item} />
      <time className={styles.date}>{formatDate(item.create_date * 1000, "LL")}</time>
    </article>
  );
}
