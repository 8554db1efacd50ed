/*
 * Renders one post in a dialog, with a title bar, a way out and up to two action buttons. The
 * caller's options decide which buttons appear and what they run, while the dialog handle closes
 * the preview. The zoom state travels up from the post's content and down again to the exit
 * button, so neither has to know of the other.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { joinClasses } from "../../design/core/join_classes";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { FeedItemContent } from "../card/feed_item_content";
import type { Post } from "../records/posts";
import styles from "./item_modal.module.css";
import type { ItemImageModalOptions } from "./item_modal_options";
import { getPostTitle } from "./post_title";

interface ItemPreviewProps {
  item: Post;
  options: ItemImageModalOptions;
  dialog: OpenDialog;
}

/** The example or the template of an activity, as students will see it. */
export default observer(function ItemPreview({ item, options, dialog }: ItemPreviewProps) {
  // An absent or empty name makes the title fall back to the one that is built from the post.
  const { name, presentFn, assignShareFn, shouldShowPresentBtn, shouldShowShareBtn, shareText } = options;
  const [isZoomed, setZoomed] = useState(false);
  // Closes the preview before the action runs, so that whatever the action opens or leads to comes
  // after it. Without an action the button merely closes.
  const closeAnd = (action?: () => void) => () => {
    dialog.close();
    action?.();
  };
  return (
    <div className={joinClasses(styles.modal, styles.preview)}>
      <ModalHeader
        title={name ? `Preview: ${name}` : getPostTitle(item)}
        endButton={
          <>
            {shouldShowPresentBtn && (
              <Button variant="outlined" testId="present-to-class-btn" onClick={closeAnd(presentFn)}>
                Present to Class
              </Button>
            )}
            {shouldShowShareBtn && (
              <Button variant="contained" testId="share-activity-btn" onClick={closeAnd(assignShareFn)}>
                {shareText}
              </Button>
            )}
          </>
        }
      >
        <ExitButton
          data-testid="dismiss-btn"
          disableCloseModalGesture={isZoomed}
          onClick={() => dialog.close()}
        />
      </ModalHeader>
      <DialogContent className={styles.body}>
        <div className={styles.post}>
          <FeedItemContent item={item} onSetContentZoomed={setZoomed} />
        </div>
      </DialogContent>
    </div>
  );
});
