import { observable } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { Button } from "../../design/core/button";
import { FileUpload, type FileVars } from "../../media";
import { t } from "../../strings";
import styles from "./collections.module.css";

interface PicturePageProps {
  fileTypes: readonly string[];
  /** With a data URL, or nothing when the picture couldn't be read. */
  onDone: (picture?: string) => void;
}

export const PicturePage = observer(function PicturePage({ fileTypes, onDone }: PicturePageProps) {
  const [file] = useState<FileVars>(() => observable({ fileTypes, uploadData: null }));
  return (
    <div className={styles.form}>
      <FileUpload fileVars={file} errorFn={() => onDone()} />
      <Button
        variant="contained"
        color="primary"
        disabled={!file.uploadData}
        onClick={() => onDone(file.uploadData ?? undefined)}
      >
        {t("common:savePhoto")}
      </Button>
    </div>
  );
});
