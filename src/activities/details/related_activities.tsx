import { useState } from "react";
import { CircularProgress } from "../../design/core/circular_progress";
import { relatedFrame, safePagePath } from "../library/frame";
import { watchPageTurns } from "../library/page_turns";
import styles from "./activity_details.module.css";

/** A page of the library below the details, as high as its content. */
export function RelatedActivities({ url, goToPage }: { url: string; goToPage: (path: string) => void }) {
  const [height, setHeight] = useState<number>();
  return (
    <div className={styles.related}>
      {height === undefined && <CircularProgress className={styles.waiting} aria-label="Loading" />}
      <iframe
        id="prompt-details-related-activities-iframe"
        title="Related activities"
        ref={relatedFrame.attach}
        src={safePagePath(url)}
        style={{ height: height ?? 0 }}
        onLoad={({ currentTarget }) => {
          if (relatedFrame.window) watchPageTurns(relatedFrame.window, goToPage);
          followHeight(currentTarget.contentDocument, setHeight);
        }}
      />
    </div>
  );
}

/** A scrollbar would take room from the cards. They become lower by that, and it would stay with nothing to scroll. */
function followHeight(page: Document | null, setHeight: (height: number) => void): void {
  if (!page?.defaultView) {
    setHeight(400);
    return;
  }
  const { documentElement: root, defaultView } = page;
  root.style.overflowY = "hidden";
  const follow = () => setHeight(root.offsetHeight);
  follow();
  // That of the page itself ends with it.
  new defaultView.ResizeObserver(follow).observe(root);
}
