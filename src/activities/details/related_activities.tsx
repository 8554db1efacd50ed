import { useEffect, useRef, useState } from "react";
import { callbacksService } from "../../core/callbacks/callbacks_service";
import { CircularProgress } from "../../design/core/circular_progress";
import { safePagePath, type NativeBridge } from "../library/frame";
import { LIBRARY_REPLY } from "../library/messages";
import styles from "./activity_details.module.css";

/** A page of the library below the details, as high as its content. The console answers it as it does the library. */
export function RelatedActivities({ url }: { url: string }) {
  const frame = useRef<HTMLIFrameElement>(null);
  const [height, setHeight] = useState<number>();
  useEffect(
    () =>
      callbacksService.register(LIBRARY_REPLY, (messageId: string, value: unknown) => {
        const page = frame.current?.contentWindow as (Window & { nativeBridge?: NativeBridge }) | null;
        page?.nativeBridge?.respond(messageId, value);
      }),
    [],
  );
  return (
    <div className={styles.related}>
      {height === undefined && <CircularProgress className={styles.waiting} aria-label="Loading" />}
      <iframe
        id="prompt-details-related-activities-iframe"
        title="Related activities"
        ref={frame}
        src={safePagePath(url)}
        style={{ height: height ?? 0 }}
        onLoad={() => setHeight(frame.current?.contentDocument?.documentElement.scrollHeight ?? 400)}
      />
    </div>
  );
}
