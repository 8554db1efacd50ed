import { buildSettings } from "../../core/build_settings";
import { Alert } from "../../design/core/alert";
import { Link } from "../../design/core/link";
import styles from "./site_error.module.css";

/** In place of a blog that can't be shown. */
export function SiteError({ text }: { text: string }) {
  return (
    <main className={styles.page}>
      <span aria-hidden className={styles.face}>
        😢
      </span>
      <Alert severity="error">{text}</Alert>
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
