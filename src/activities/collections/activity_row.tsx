import type { ReactNode } from "react";
import { getAdjustedImageUrl } from "../../console/utils/pictures";
import type { Activity } from "../../core/records/activity";
import styles from "./collections.module.css";

interface ActivityRowProps {
  activity: Activity;
  /** From 1. */
  position: number;
  /** What is said about it, and what one can do with it. */
  children?: ReactNode;
}

/** An activity in a list that one puts in order. */
export function ActivityRow({ activity, position, children }: ActivityRowProps) {
  const picture = activity.preview_item?.main_image_resize_key;
  return (
    <div className={styles.entry}>
      <strong>{position}</strong>
      {picture && (
        <img src={getAdjustedImageUrl(picture, 200, 200, true)} alt="" className={styles.thumbnail} />
      )}
      <span dir="auto">{activity.name}</span>
      {children}
    </div>
  );
}
