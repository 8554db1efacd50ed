/*
 * Frames an opened post in a dialog with a close button and a menu for saving. It doesn't decide
 * whether it is open: its parent mounts it by the route, and closing means stepping back in that
 * route. Saving first makes sure that all pages are there, then hands the post to
 * downloadOrShareItem, with a notice at the start and a message if it fails.
 */
import { observer } from "mobx-react-lite";
import { useState, type ReactNode } from "react";
import { settingsStore } from "../../../core/api/settings";
import { isIOSWebviewApp } from "../../../core/environment/environment";
import type { Loaded } from "../../../core/store/loaded";
import { Dialog, DialogActions, DialogTitle } from "../../../design/core/dialog";
import { IconButton } from "../../../design/core/icon_button";
import { Menu } from "../../../design/core/menu";
import { MenuItem } from "../../../design/core/menu_item";
import { Snackbar } from "../../../design/core/snackbar";
import { Close } from "../../../design/icons/close";
import { More } from "../../../design/icons/more";
import { downloadOrShareItem, tellDownloadFailure } from "../../../journal";
import { t } from "../../../strings";
import type { Item } from "../../graphql/records";
import { stepBack } from "../frame/menu_route";
import styles from "./attachment_card.module.css";
import { toItemRecord } from "./item_record";

interface AttachmentDialogProps {
  /**
   * The short form from the message. It is enough for saving when the post has no more than one
   * page.
   */
  item: Item;
  /** With all its pages. */
  whole: Loaded<Item | null>;
  children: ReactNode;
}

/** The post as large as the window. The way back closes it. */
export const AttachmentDialog = observer(function AttachmentDialog({
  item,
  whole,
  children,
}: AttachmentDialogProps) {
  // The anchor is also the open state of the menu: null means closed.
  const [menuAnchor, setMenuAnchor] = useState<Element | null>(null);
  // Governs only the notice that a download has begun. The notice hides itself after 2.5 seconds,
  // so this may be false while the saving still goes on.
  const [isSaving, setSaving] = useState(false);
  const save = async () => {
    setMenuAnchor(null);
    // Set before the pages are fetched, so that the press is answered at once even if loading
    // takes a while.
    setSaving(true);
    // Messages know only the first page.
    const post = (item.pageIds?.length ?? 1) > 1 ? await whole.ensure() : item;
    // An endpoint that is absent or empty gives way to the page's own origin.
    const origin = settingsStore.nativeAppConfig?.tuvoApiEndpoint || window.location.origin;
    try {
      // Loading can end without a post. Throwing inside the `try` sends this the same way as a
      // failed download, with the error of the load if there is one.
      if (!post) throw whole.error ?? new Error("The post is gone.");
      await downloadOrShareItem(toItemRecord(post), origin);
    } catch (error) {
      // The notice of a started download goes first, so that it doesn't stand beside the message
      // of failure.
      setSaving(false);
      tellDownloadFailure(error);
    }
  };
  // `open` is constant, as the dialog exists only while it is shown. The close button and the
  // dialog's own onClose both call stepBack, which keeps the route and the screen in step.
  return (
    <Dialog
      open
      fullWidth
      fillsPhones
      maxWidth="lg"
      pageTitle={t("common:attachment")}
      testId=":feed-item-dialog"
      onClose={() => void stepBack()}
    >
      <div className={styles.title}>
        <IconButton
          aria-label={t("common:closeModal")}
          instrument="clickCloseButton"
          testId=":feed-item-dialog-close-btn"
          onClick={() => void stepBack()}
        >
          <Close />
        </IconButton>
        <DialogTitle className={styles.heading}>{t("messaging:messageAttachment")}</DialogTitle>
      </div>
      <div className={styles.page}>{children}</div>
      <DialogActions>
        <IconButton
          aria-label={t("moreOptionsMenu:moreOptions")}
          testId=":openMoreOptionsMenu"
          onClick={({ currentTarget }) => setMenuAnchor(currentTarget)}
        >
          <More />
        </IconButton>
      </DialogActions>
      <Menu
        id="more-options-menu"
        open={menuAnchor !== null}
        anchorEl={menuAnchor}
        disableBottomDrawer
        onClose={() => setMenuAnchor(null)}
      >
        <MenuItem aria-label={t("common:saveItem")} onClick={() => void save()}>
          {isIOSWebviewApp() ? t("moreOptionsMenu:shareOrSave") : t("moreOptionsMenu:save")}
        </MenuItem>
      </Menu>
      <Snackbar
        open={isSaving}
        autoHideDuration={2500}
        anchorOrigin={{ vertical: "bottom", horizontal: "left" }}
        message={t("common:downloadStarted")}
        onClose={() => setSaving(false)}
      />
    </Dialog>
  );
});
