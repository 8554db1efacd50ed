/*
 * Offers the places that files can come from in a bottom drawer, and hands the choice to a
 * FileSheet. That sheet lives as long as the component, and this observer redraws from its state:
 * whether Drive's picker is up, whether a choice is under way, and whether files are being
 * processed. The remaining props travel to the sheet as its user, renewed after each render.
 */
import { observer } from "mobx-react-lite";
import { useLayoutEffect, useState } from "react";
import { isAndroidWebviewApp } from "../../core/environment/environment";
import { CircularProgress } from "../../design/core/circular_progress";
import { Drawer } from "../../design/core/drawer";
import { List, ListItem, ListItemText } from "../../design/core/list";
import { Folder } from "../../design/icons/folder";
import { GoogleDrive } from "../../design/icons/google_drive";
import { Camera } from "../../design/icons/camera";
import { Delay } from "../../design/kit/delay";
import { Modal } from "../../design/overlays/modal";
import { useText } from "../../strings";
import { isGoogleDriveAvailable } from "../drive/google_picker";
import { FileSheet, type FileSheetUser } from "./file_sheet";
import styles from "./file_upload_modal.module.css";

interface FileUploadModalProps extends FileSheetUser {
  open: boolean;
  onClose: () => void;
  includeGoogleDrive?: boolean;
}

/** Rises from below and offers where to take the files of a new post from. */
export default observer(function FileUploadModal({
  open,
  onClose,
  includeGoogleDrive = false,
  ...user
}: FileUploadModalProps) {
  const t = useText();
  // The function form makes one sheet on the first render and keeps it. A new sheet on each render
  // would lose the state of a choice in progress.
  const [sheet] = useState(() => new FileSheet(user));
  // Without a dependency list this runs after each render, because the rest props form a new
  // object every time. The sheet outlives renders, so without it the sheet would go on calling the
  // callbacks of the first one.
  useLayoutEffect(() => {
    sheet.user = user;
  });
  const values = { photoCount: sheet.maxPhotos };
  // Drive's entry is `false` when it isn't asked for or isn't available, and the list below skips
  // it: two rows are drawn then, otherwise three.
  const sources = [
    {
      icon: <Camera />,
      title: t("fileUpload:photoLibrary.title"),
      description: t("fileUpload:photoLibrary.description", values),
      open: () => sheet.choose("library"),
    },
    includeGoogleDrive &&
      isGoogleDriveAvailable() && {
        icon: <GoogleDrive />,
        title: t("fileUpload:googleDrive.title"),
        description: t("fileUpload:googleDrive.description", values),
        open: () => sheet.chooseFromDrive(),
      },
    {
      icon: <Folder />,
      title: t("fileUpload:filePicker.title"),
      description: t(
        isAndroidWebviewApp()
          ? "fileUpload:filePicker.description"
          : "fileUpload:filePicker.descriptionWithLocation",
        values,
      ),
      open: () => sheet.choose("browse"),
    },
  ];
  // The drawer steps aside while Drive's picker is shown, though `open` stays true, and it ignores
  // attempts to close it while a choice is busy. The processing notice stands outside the drawer,
  // so it doesn't depend on `open`.
  return (
    <>
      <Drawer
        open={open && !sheet.isDrivePickerShown}
        anchor="bottom"
        aria-label="Upload"
        paperClassName={styles.sheet}
        onClose={() => !sheet.choosing.isBusy && onClose()}
      >
        <List>
          {sources.map(
            (source) =>
              source && (
                <ListItem
                  key={source.title}
                  className={styles.source}
                  aria-disabled={sheet.choosing.isBusy}
                  onClick={() => void source.open()}
                >
                  {source.icon}
                  <ListItemText primary={source.title} secondary={source.description} />
                </ListItem>
              ),
          )}
        </List>
      </Drawer>
      {sheet.isProcessing && (
        <Delay delay={1000}>
          <Modal aria-label={t("common:processingEllipses")}>
            <output className={styles.processing}>
              <CircularProgress size={30} aria-hidden />
              {t("common:processingEllipses")}
            </output>
          </Modal>
        </Delay>
      )}
    </>
  );
});
