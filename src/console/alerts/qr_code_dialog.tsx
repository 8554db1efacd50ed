/*
 * Fetches the address of a post's QR code when the dialog mounts, and shows a spinner until it
 * arrives. The address then feeds three things: the picture in the dialog, `openUnasked` at once,
 * and `openPicture`, which both the picture and the print button call. Unlike the PDF dialog, this
 * one stays open after a click, since the picture can also be saved from it.
 */
import { useEffect, useState } from "react";
import { get } from "../../core/api/request";
import { openUnasked, openURLInNewWindow } from "../../core/utils/open_url";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { useText } from "../../strings";
import { orTell } from "./or_tell";
import { PrintoutHeader } from "./printout_header";
import styles from "./printouts.module.css";

/** The code that leads to a post, to save or print. */
export default function QrCodeDialog({ dialog, itemId }: { dialog: OpenDialog; itemId: string }) {
  const t = useText();
  const [picture, setPicture] = useState<string>();

  useEffect(() => {
    const visit = new AbortController();
    const load = async () => {
      const params = { item_id: itemId };
      const reply = await orTell(
        get<{ s3_url: string }>("/api/item/qr_code", params, { signal: visit.signal }),
      );
      // An empty reply ends here, before `picture` is set, so the dialog closes rather than spin
      // on.
      if (!reply) return dialog.dismiss();
      setPicture(reply.s3_url);
      openUnasked(reply.s3_url);
    };
    void load();
    // Aborts the request when the dialog unmounts or `itemId` changes, as its reply would belong
    // to a post no longer on show.
    return () => visit.abort();
  }, [dialog, itemId]);

  // Both callers are drawn only when `picture` is set, which is what makes the `!` hold.
  const openPicture = () => openURLInNewWindow(picture!);
  return (
    <>
      <PrintoutHeader title="Item QR Code" dialog={dialog} />
      <DialogContent className={styles.file}>
        {picture ? (
          <>
            <ButtonBase onClick={openPicture}>
              <img src={picture} alt="Item QR Code" className={styles.qrCode} />
            </ButtonBase>
            <p>
              To download your QR code, right click the image above and select "Save Image As...". Or to{" "}
              <Button size="small" color="primary" onClick={openPicture} className={styles.inlineButton}>
                print
              </Button>
              , and chose File -&gt; Print (please disable pop-up blockers first).
            </p>
          </>
        ) : (
          <CircularProgress aria-label={t("common:loadingEllipses")} />
        )}
      </DialogContent>
    </>
  );
}
