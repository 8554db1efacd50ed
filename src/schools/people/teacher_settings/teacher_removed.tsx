/*
 * Tells what happened to a removed teacher's classes and lets the user archive those they were
 * made the teacher of. The lists come from the shared settings data, where earlier steps leave
 * them. Archiving asks first, then calls the service, and takes the class off the list only on
 * success. Once the list is empty, a button to close the settings takes its place.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { TeacherSettings } from "../../../console/account/teacher_settings";
import { orTell } from "../../../console/alerts/or_tell";
import { ActionRow } from "../../../console/elements/settings_rows";
import { post } from "../../../core/api/request";
import type { OrphanedClass } from "../../../core/records/school_people";
import { sortedByName } from "../../../core/shared/name_order";
import { Button } from "../../../design/core/button";
import { ask, flash } from "../../../design/dialogs/ask";
import styles from "../people.module.css";

/** The last step of a teacher's settings at a school: what became of their classes. */
export const TeacherRemoved = observer(function TeacherRemoved({ settings }: { settings: TeacherSettings }) {
  // Holds the class whose request is under way, or undefined. While it is set every archive button
  // is disabled, but only that class's own shows as busy.
  const [archivingId, setArchivingId] = useState<string>();
  const { userInfo, accountSettingsData } = settings;
  const { updatedClasses, classesAdminIsTeacherOn: orphans } = accountSettingsData;
  const archive = async ({ class_id }: OrphanedClass) => {
    const isSure = await ask({
      title: "Archive Class?",
      message: "Are you sure you want to archive this class? You can always restore an archived class later.",
      ok: "Archive Class",
      tone: "NEUTRAL",
    });
    // The question comes before the busy mark, so declining leaves nothing to undo.
    if (!isSure) return;
    setArchivingId(class_id);
    const isDone = await orTell(post("/api/class/archive", { class_id }));
    // Cleared before the result is looked at, so the buttons work again after a failure too and
    // the class can be tried once more.
    setArchivingId(undefined);
    if (!isDone) return;
    // A new list replaces the old one, and the observer draws it again. With classes A and B,
    // archiving A leaves B; archiving B then leaves an empty list, and the OK button appears.
    accountSettingsData.classesAdminIsTeacherOn = orphans.filter((row) => row.class_id !== class_id);
    await flash("Class archived.", 1000);
  };
  return (
    <div className={styles.form}>
      <h3>
        {userInfo.display_name} was removed from{" "}
        {updatedClasses.length === 1 ? "1 class" : `${updatedClasses.length} classes`} and is no longer
        associated with your school.
      </h3>
      {orphans.length ? (
        <>
          <p>
            We require at least one teacher per class. As a result, you have been added as a teacher on the
            following classes.
          </p>
          <p>
            You can add a new teacher to the the class by clicking into the Class Settings menu for that class
            and going to manage teachers. You can also just archive the class.
          </p>
          <ul>
            {sortedByName(orphans).map((row) => (
              <ActionRow
                key={row.class_id}
                actions={
                  <Button
                    variant="outlined"
                    color="error"
                    disabled={archivingId !== undefined}
                    isBusy={archivingId === row.class_id}
                    aria-label={`Archive Class: ${row.name}`}
                    onClick={() => void archive(row)}
                  >
                    Archive Class
                  </Button>
                }
              >
                <span dir="auto">{row.name}</span>
                <small># recent items: {row.recent_item_count}</small>
              </ActionRow>
            ))}
          </ul>
        </>
      ) : (
        <Button variant="contained" onClick={settings.close}>
          OK
        </Button>
      )}
    </div>
  );
});
