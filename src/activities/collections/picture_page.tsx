/*
 * Lets somebody choose a photo and hands its URL to the caller, with the button disabled until
 * there is one.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { Button } from "../../design/core/button";
import { FileUpload, Photo } from "../../media";
import { t } from "../../strings";
import styles from "./collections.module.css";

interface PicturePageProps {
  fileTypes: readonly string[];
  /** With a data URL, or nothing when the picture couldn't be read. */
  onDone: (picture?: string) => void;
}

export const PicturePage = observer(function PicturePage({ fileTypes, onDone }: PicturePageProps) {
  // Kept across renders, because FileUpload and the button work on the same Photo: one is given it
  // to fill, the other reads its url.
  const [photo] = useState(() => new Photo());
  return (
    <div className={styles.form}>
      <FileUpload photo={photo} fileTypes={fileTypes} errorFn={() => onDone()} />
      <Button variant="contained" disabled={!photo.url} onClick={() => onDone(photo.url)}>
        {t("common:savePhoto")}
      </Button>
    </div>
  );
});
