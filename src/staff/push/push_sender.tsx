import { Link } from "../../design/core/link";
import { openAudience, openSending } from "./dialogs";
import styles from "./push.module.css";

/** The two halves may be days apart: somebody carries the id of the audience across. */
export function PushSender() {
  return (
    <div className={styles.steps}>
      <section className={styles.step}>
        <h2>Step 1: Create CSV</h2>
        <p>
          Click <Link onClick={() => void openAudience()}>here</Link> to generate CSV.
        </p>
      </section>
      <section className={styles.step}>
        <h2>Step 2: Send Push</h2>
        <p>
          Tap <Link onClick={() => void openSending()}>here</Link> to send the push.
        </p>
      </section>
    </div>
  );
}
