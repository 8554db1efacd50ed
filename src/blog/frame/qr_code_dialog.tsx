/*
 * Shows the QR code of a blog together with the steps for sharing it. One request brings the
 * address of the picture, which serves three times: as the image, as the link around it and as the
 * link for printing. The instructions don't wait for the reply, as just the picture is drawn
 * inside Show.
 */
import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { get } from "../../core/api/request";
import type { BlogQrCodeReply } from "../../core/records/blog";
import { useLoaded } from "../../core/store/use_loaded";
import { Alert } from "../../design/core/alert";
import { ButtonBase } from "../../design/core/button_base";
import { DialogContent } from "../../design/core/dialog";
import { Link } from "../../design/core/link";
import styles from "./qr_code_dialog.module.css";

interface QrCodeDialogProps {
  /**
   * Handed in by whoever opens the dialog. Nothing here calls useBlog, so the dialog doesn't
   * depend on being drawn where a blog is at hand.
   */
  subdomain: string;
}

/** The code by which other classes connect to the blog. */
export default observer(function QrCodeDialog({ subdomain }: QrCodeDialogProps) {
  const code = useLoaded(() =>
    get<BlogQrCodeReply>("/api/class/blog/public/qr_code", { blog_subdomain: subdomain }),
  );
  // Read apart from Show because the link for printing stands in the text that is drawn at once.
  // While there is no address that link is disabled, instead of leading nowhere.
  const address = code.value?.qr_code_url;
  return (
    <>
      <ModalHeader title="Get Connected Blog QR Code" />
      <DialogContent className={styles.content}>
        <div className={styles.code}>
          <Show loaded={code}>
            {({ qr_code_url }) => (
              <ButtonBase aria-label="Open the QR code" href={qr_code_url} target="_blank">
                <img src={qr_code_url} alt="" className={styles.picture} />
              </ButtonBase>
            )}
          </Show>
        </div>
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
});
