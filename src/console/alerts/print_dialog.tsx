/*
 * Asks the service for a PDF as soon as the dialog mounts, with a spinner on show until the reply
 * brings the file's URL. That URL goes into state, which swaps the spinner for a button, and to
 * `openUnasked` at once. The button opens the same file again on a click and closes the dialog.
 */
import { useEffect, useState } from "react";
import { post } from "../../core/api/request";
import { openUnasked, openURLInNewWindow } from "../../core/utils/open_url";
import { Button } from "../../design/core/button";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { useText } from "../../strings";
import { orTell } from "./or_tell";
import { PrintoutHeader } from "./printout_header";
import styles from "./printouts.module.css";

interface PrintDialogProps {
  dialog: OpenDialog;
  /** A post or an activity. */
  kind: "item" | "prompt";
  id: string;
}

export default function PrintDialog({ dialog, kind, id }: PrintDialogProps) {
  const t = useText("printAlert");
  const [file, setFile] = useState<string>();

  useEffect(() => {
    const visit = new AbortController();
    const print = async () => {
      // `kind` picks both the parameter and the path: "item" with id "5" sends `item_id` "5" to
      // `/api/item/to_pdf`.
      const params = { [`${kind}_id`]: id };
      const reply = await orTell(
        post<{ url: string }>(`/api/${kind}/to_pdf`, params, { signal: visit.signal }),
      );
      // Without a reply there is no URL, so the dialog goes away instead of showing the spinner
      // for ever.
      if (!reply) return dialog.dismiss();
      setFile(reply.url);
      openUnasked(reply.url);
    };
    void print();
    return () => visit.abort();
  }, [dialog, kind, id]);

  const openFile = () => {
    // `file` is set here, because the button that calls this is drawn only once there is one.
    openURLInNewWindow(file!);
    dialog.close();
  };
  return (
    <>
      <PrintoutHeader
        title={t("printAlert:header", { headerSuffix: t(`printAlert:${kind}`) })}
        dialog={dialog}
      />
      <DialogContent className={styles.file}>
        {file ? (
          <Button variant="contained" fullWidth onClick={openFile} autoFocus>
            {t("printAlert:message")}
          </Button>
        ) : (
          <CircularProgress aria-label={t("common:loadingEllipses")} />
        )}
      </DialogContent>
    </>
  );
}
