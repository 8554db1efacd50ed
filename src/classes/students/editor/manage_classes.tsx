/*
 * Shows a student's classes on two tabs, the current ones and the others that can be added. A
 * ClassMembership built from the editor feeds both lists. A change goes to the server first; once
 * accepted, it is written to the editor's student and then to the shared class data, so the dialog
 * and the lists behind it agree.
 */
import { runInAction, toJS } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { Show } from "../../../console/elements/show";
import { post } from "../../../core/api/request";
import { Tab, Tabs } from "../../../design/core/tabs";
import { ask } from "../../../design/dialogs/ask";
import { findText, isolated, t } from "../../../strings";
import { ClassMembership } from "../../class_membership/class_membership";
import { CurrentClasses, OtherClasses } from "../../class_membership/class_lists";
import styles from "./editor_pages.module.css";
import type { StudentEditor } from "./student_editor";

/** For administrators: which classes of the school the student attends. */
export const ManageClasses = observer(function ManageClasses({ editor }: { editor: StudentEditor }) {
  const [tab, setTab] = useState<"currentClasses" | "addToClasses">("currentClasses");
  // Built once, on the first render, and kept while this component stays mounted. A different
  // editor passed in later would not reach it.
  const [choice] = useState(() => choiceFor(editor));
  const nameGrade = (grade: string) => findText(`gradeLevels:gradeLevel${grade}`);
  return (
    <div className={styles.classes}>
      <Tabs value={tab} onChange={setTab}>
        <Tab value="currentClasses" label={t("studentEditor:currentClasses")} />
        <Tab value="addToClasses" label={t("studentEditor:addToClasses")} />
      </Tabs>
      <Show loaded={choice.school}>
        {() =>
          tab === "addToClasses" ? (
            <OtherClasses choice={choice} nameGrade={nameGrade} />
          ) : choice.current.length ? (
            <CurrentClasses choice={choice} nameGrade={nameGrade} />
          ) : (
            <p>{t("studentEditor:studentNotInClassesMessage")}</p>
          )
        }
      </Show>
    </div>
  );
});

/**
 * The school must be known by now, since orgId is passed on without a check for undefined.
 */
function choiceFor({ student, schoolId }: StudentEditor): ClassMembership {
  return new ClassMembership({
    orgId: schoolId!,
    // A function, not a list, so that each call reads the ids as they stand after earlier changes.
    ids: () => student.attends_ids ?? [],
    mayLeave: ({ class_name }) =>
      ask({
        title: `Remove ${isolated(student.display_name)} from ${isolated(class_name)}?`,
        message:
          "This student and any connected parents will lose access to all of their Kivora data from this class. They get it back when you add the student to the class again.",
        ok: "Remove Student",
        tone: "DANGER",
      }),
    async change(class_id, isAdded) {
      const { person_id: student_id } = student;
      const path = isAdded ? "/api/class/add_student_v2" : "/api/class/remove_student";
      // On failure neither the student nor the class data has been touched, so there is nothing to
      // roll back.
      if (!(await orTell(post(path, { class_id, student_id })))) return false;
      runInAction(() => {
        // The class is taken out first in both cases, so adding twice leaves one entry: ["a", "b"]
        // plus "b" stays ["a", "b"], and removing "a" gives ["b"].
        const others = student.attends_ids?.filter((id) => id !== class_id) ?? [];
        student.attends_ids = isAdded ? [...others, class_id] : others;
      });
      // Runs after the update above, so the plain copy already lists the new class. toJS keeps the
      // editor's own observable out of the shared data.
      if (isAdded) classDataManager.addStudent(class_id, toJS(student));
      else classDataManager.removeStudent(class_id, student_id);
      return true;
    },
  });
}
