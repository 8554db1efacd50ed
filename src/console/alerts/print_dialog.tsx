import { useEffect, useState } from "react";
import { openURLInNewWindow } from "../../core/utils/open_url";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { CloseButton } from "../../design/core/close_button";
import { DialogTitle } from "../../design/core/dialog";
import { useText } from "../../strings";
import type { OpenDialog } from "../dialogs/dialog_list";
import { serverService } from "../requests/server_service";
import { utilService } from "../utils/util_service";
import styles from "./alerts.module.css";

interface PrintDialogProps {
  dialog: OpenDialog;
  kind: "item" | "prompt";
  /** Where the service makes the file, and of what. */
  url: string;
  params: Record<string, string>;
}

export default function PrintDialog({ dialog, kind, url, params }: PrintDialogProps) {
  const t = useText("printAlert");
  const [file, setFile] = useState<string>();

  useEffect(() => {
    const request = serverService.makePostRequest<{ url: string }>(
      url,
      params,
      (response) => {
        setFile(response.url);
        openURLInNewWindow(response.url);
      },
      (error) => {
        dialog.dismiss("error");
        void utilService.handleRequestError(error);
      },
    );
    return () => request.cancel();
  }, [dialog, url, params]);

  const openFile = () => {
    openURLInNewWindow(file!);
    dialog.close();
  };
  return (
    <>
      <DialogHeader
        title={t("printAlert:header", { headerSuffix: t(`printAlert:${kind}`) })}
        dialog={dialog}
      />
      <div className={styles.file}>
        {file ? (
          <Button variant="contained" color="primary" fullWidth onClick={openFile} autoFocus>
            {t("printAlert:message")}
          </Button>
        ) : (
          <CircularProgress aria-label={t("common:loadingEllipses")} />
        )}
      </div>
    </>
  );
}

export function DialogHeader({ title, dialog }: { title: string; dialog: OpenDialog }) {
  return (
    <div className={styles.header}>
      <DialogTitle>{title}</DialogTitle>
      <CloseButton aria-label="Close" onClick={() => dialog.dismiss("ok")} />
    </div>
  );
}
