import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { ModalHeader } from "../../console/elements/modal_header";
import { Show } from "../../console/elements/show";
import { accountStore } from "../../core/account/account_store";
import { get, type RequestOptions } from "../../core/api/request";
import type { ClassInfo, StudentRecord } from "../../core/records/class_info";
import { useLoaded } from "../../core/store/use_loaded";
import { Avatar } from "../../design/core/avatar";
import { CircularProgress } from "../../design/core/circular_progress";
import { DialogContent } from "../../design/core/dialog";
import { List, ListItem, ListItemText } from "../../design/core/list";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { keepTop, takeInNewcomers } from "./newcomers";
import styles from "./student_picker.module.css";

interface StudentPickerProps {
  dialog: OpenDialog<StudentRecord>;
  classId: string;
  /** Only these are offered, such as those to whom an activity is assigned. */
  studentIdList?: readonly string[];
  /** Keeps the picker open; its caller closes it. */
  onSelectHandler?: (student: StudentRecord) => Promise<unknown>;
}

async function studentsOf(class_id: string, options?: RequestOptions): Promise<readonly StudentRecord[]> {
  const { students } = await get<ClassInfo>("/api/class/info_v2", { class_id }, options);
  return students?.objects ?? [];
}

/** A class shares the device: the student who wants to work picks their name. Teachers pick for whom they act. */
export default observer(function StudentPicker({
  dialog,
  classId,
  studentIdList,
  onSelectHandler,
}: StudentPickerProps) {
  const students = useLoaded(() => studentsOf(classId));
  /** Somebody has pressed their name, and may still say that they are somebody else. */
  const [hasPicked, setHasPicked] = useState(false);
  const [isSelected, setIsSelected] = useState(false);
  const content = useRef<HTMLDivElement>(null);

  // Where only some are offered, whoever comes later isn't among them.
  const mayGrow = !hasPicked && !studentIdList;
  useEffect(() => {
    if (!mayGrow) return undefined;
    const end = new AbortController();
    const { signal } = end;
    void takeInNewcomers({
      students,
      ask: () => studentsOf(classId, { signal, movesNobody: true }),
      beforeGrowth: () => keepTop(content.current!.parentElement!),
      signal,
    });
    return () => end.abort();
  }, [students, classId, mayGrow]);

  const select = async (student: StudentRecord) => {
    if (!onSelectHandler) {
      dialog.close(student);
      return;
    }
    setHasPicked(true);
    // Who decides otherwise may pick again.
    await onSelectHandler(student).then(
      () => setIsSelected(true),
      () => setHasPicked(false),
    );
  };

  return (
    <>
      <ModalHeader title={accountStore.isInstructor() ? "Select Student" : "Click Your Name"} />
      <DialogContent ref={content} className={styles.content}>
        {isSelected ? (
          <CircularProgress />
        ) : (
          <Show loaded={students} empty={<p>There are currently no students in this class</p>}>
            {(all) => (
              <List className={styles.students}>
                {all
                  .filter(({ person_id }) => studentIdList?.includes(person_id) ?? true)
                  .map((student) => (
                    <ListItem key={student.person_id} onClick={() => void select(student)}>
                      <Avatar src={student.profile_photo_url} size={48} />
                      <ListItemText isWhole className={styles.name} primary={student.display_name} />
                    </ListItem>
                  ))}
              </List>
            )}
          </Show>
        )}
      </DialogContent>
    </>
  );
});
