import { navService } from "../../console/navigation/nav_service";
import { accountStore } from "../../core/account/account_store";
import { ButtonBase } from "../../design/core/button_base";
import styles from "./sharing.module.css";

interface ClassLinksProps {
  /** What stands before them. */
  words: string;
  classIds: readonly string[];
  /** Where their activities are, while they aren't to be seen yet. */
  display?: "scheduled";
  onLeave: () => void;
}

/** The classes that have got an activity: two by name, the others by their number. */
export function ClassLinks({ words, classIds, display, onLeave }: ClassLinksProps) {
  const classes = classIds
    .flatMap((id) => accountStore.teachesSummaryList.find(({ class_id }) => class_id === id) ?? [])
    .slice(0, 2);
  if (!classes.length) return null;
  const open = (classId: string) => () => {
    onLeave();
    navService.goToActivitiesFeed(classId, display);
  };
  return (
    <span className={styles.classes}>
      {words}
      {classes.map(({ class_id, name }) => (
        <ButtonBase key={class_id} className={styles.action} onClick={open(class_id)}>
          {name}
        </ButtonBase>
      ))}
      {classIds.length > 2 && `and ${classIds.length - 2} more`}
    </span>
  );
}
