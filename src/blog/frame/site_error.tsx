/*
 * Turns a failed request for a blog into a full page with the words for the error, and a button to
 * try again unless the error says that the blog is gone.
 */
import { errorWords } from "../../console/alerts/or_tell";
import { TryAgain } from "../../console/elements/try_again";
import type { ApiError } from "../../core/api/api_error";
import { buildSettings } from "../../core/build_settings";
import { Alert } from "../../design/core/alert";
import { Link } from "../../design/core/link";
import styles from "./site_error.module.css";

/** In place of a blog that can't be shown. One that is gone won't come, however often somebody asks. */
export function SiteError({ error, onTryAgain }: { error: ApiError; onTryAgain: () => unknown }) {
  // The message is preferred; the title stands in when the message is missing or empty.
  const { error_title, error_message } = errorWords(error);
  return (
    <main className={styles.page}>
      <span aria-hidden className={styles.face}>
        😢
      </span>
      <Alert severity="error">{error_message || error_title}</Alert>
      {!error.isGone && <TryAgain onClick={onTryAgain} />}
      <p>
        You can check out{" "}
        <Link href={buildSettings.webSiteUrl} target="_blank">
          Kivora
        </Link>{" "}
        at this moment.
      </p>
    </main>
  );
}
