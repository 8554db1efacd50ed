import { useEffect, useState } from "react";
import { tellError } from "../../console/alerts/or_tell";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { get } from "../../core/api/request";
import type { BlogQrCodeReply } from "../../core/records/blog";
import { Alert } from "../../design/core/alert";
import { ButtonBase } from "../../design/core/button_base";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import styles from "./qr_code_dialog.module.css";

interface QrCodeDialogProps {
  subdomain: string;
  dialog: OpenDialog;
}

/** The code by which other classes connect to the blog. */
export default function QrCodeDialog({ subdomain, dialog }: QrCodeDialogProps) {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    const leaving = new AbortController();
    const { signal } = leaving;
    get<BlogQrCodeReply>("/api/class/blog/public/qr_code", { blog_subdomain: subdomain }, { signal }).then(
      ({ qr_code_url }) => setAddress(qr_code_url),
      (error: unknown) => {
        // Whoever has closed it needn't know.
        if (signal.aborted) return;
        dialog.dismiss();
        void tellError(error);
      },
    );
    return () => leaving.abort();
  }, [subdomain, dialog]);
  return (
    <>
      <ModalHeader title="Get Connected Blog QR Code">
        <ExitButton onClick={() => dialog.close()} />
      </ModalHeader>
      <DialogContent className={styles.content}>
        {address ? (
          <ButtonBase aria-label="Open the QR code" href={address} target="_blank">
            <img src={address} alt="" className={styles.code} />
          </ButtonBase>
        ) : (
          <CircularProgress size={48} className={styles.code} />
        )}
        <Alert severity="success" icon={false}>
          <p>Share this code with other teachers who want to connect your blog!</p>
          <ol className={styles.steps}>
            <li>
              Save or{" "}
              <Link href={address} target="_blank" disabled={!address}>
                print
              </Link>{" "}
              your blog QR code
            </li>
            <li>Share your code with other teachers who use Kivora Blogs</li>
            <li>
              When other teachers scan your code using Kivora&apos;s QR reader, your blog will be added to
              their list of Connected Blogs
            </li>
          </ol>
          <Link href={HELP_CENTER_URLS.setupBlog} target="_blank">
            Learn More
          </Link>
        </Alert>
      </DialogContent>
    </>
  );
}
