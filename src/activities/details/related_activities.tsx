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
          setHeight(currentTarget.contentDocument?.documentElement.scrollHeight ?? 400);
        }}
      />
    </div>
  );
}
