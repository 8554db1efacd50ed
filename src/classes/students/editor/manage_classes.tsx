import { runInAction, toJS } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { orTell } from "../../../console/alerts/or_tell";
import { classDataManager } from "../../../console/data/class_data_manager";
import { Waiting } from "../../../console/paged_dialog/paged_dialog";
import { post } from "../../../core/api/request";
import type { SchoolClasses } from "../../../core/records/class_students";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { Link } from "../../../design/core/link";
import { Tab, Tabs } from "../../../design/core/tabs";
import { TextField } from "../../../design/core/text_field";
import { tell } from "../../../design/dialogs/ask";
import { findText, t } from "../../../strings";
import styles from "./editor_pages.module.css";
import type { StudentEditor } from "./student_editor";

const MOST_SHOWN = 50;

type SchoolClass = SchoolClasses["classes"][number];

/** For administrators: which classes of the school the student attends. */
export const ManageClasses = observer(function ManageClasses({ editor }: { editor: StudentEditor }) {
  const [tab, setTab] = useState<"currentClasses" | "addToClasses">("currentClasses");
  const [typed, setTyped] = useState("");
  const [changing, setChanging] = useState<string>();
  const { schoolClasses, student } = editor;
  if (!schoolClasses) return <Waiting />;

  const attends = (schoolClass: SchoolClass) => student.attends_ids?.includes(schoolClass.id) ?? false;
  const change = async ({ id }: SchoolClass, path: "add_student_v2" | "remove_student") => {
    if (changing) return;
    setChanging(id);
    const params = { class_id: id, student_id: student.person_id };
    const isDone = await orTell(post(`/api/class/${path}`, params));
    setChanging(undefined);
    if (!isDone) return;
    const isAdded = path === "add_student_v2";
    runInAction(() => {
      const others = student.attends_ids?.filter((other) => other !== id) ?? [];
      student.attends_ids = isAdded ? [...others, id] : others;
    });
    if (isAdded) classDataManager.addStudent(id, toJS(student));
    else classDataManager.removeStudent(id, student.person_id);
  };

  const isCurrent = tab === "currentClasses";
  const classes = schoolClasses.classes.filter((schoolClass) => attends(schoolClass) === isCurrent);
  const found = classes.filter(({ class_name }) => class_name.toLowerCase().includes(typed.toLowerCase()));
  const shown = isCurrent ? classes : found.slice(0, MOST_SHOWN);
  return (
    <div className={styles.classes}>
      <Tabs value={tab} onChange={setTab}>
        <Tab value="currentClasses" label={t("studentEditor:currentClasses")} />
        <Tab value="addToClasses" label={t("studentEditor:addToClasses")} />
      </Tabs>
      {isCurrent && !classes.length && <p>{t("studentEditor:studentNotInClassesMessage")}</p>}
      {!isCurrent && classes.length > 0 && (
        <TextField
          fullWidth
          aria-label="Search Classes"
          placeholder="Search Classes"
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
        />
      )}
      {!isCurrent && found.length > MOST_SHOWN && <p>{t("studentEditor:displayLimitMessage")}</p>}
      <ul>
        {shown.map((schoolClass) => (
          <li key={schoolClass.id} className={styles.class}>
            <ClassWords schoolClass={schoolClass} teachers={schoolClasses.teachers_map} />
            <Button
              variant="outlined"
              color={isCurrent ? "error" : "secondary"}
              disabled={changing !== undefined}
              startIcon={changing === schoolClass.id && <CircularProgress size={18} color="inherit" />}
              onClick={() => void change(schoolClass, isCurrent ? "remove_student" : "add_student_v2")}
            >
              {t(isCurrent ? "studentEditor:removeFromClass" : "studentEditor:addToClass")}
            </Button>
          </li>
        ))}
      </ul>
    </div>
  );
});

interface ClassWordsProps {
  schoolClass: SchoolClass;
  teachers: SchoolClasses["teachers_map"];
}

function ClassWords({ schoolClass, teachers }: ClassWordsProps) {
  const names = schoolClass.teachers.flatMap((id) => {
    const teacher = teachers[id];
    if (!teacher) return [];
    const { first_name, last_name, display_name } = teacher;
    return first_name && last_name ? `${first_name} ${last_name}` : display_name;
  });
  return (
    <div>
      <strong>{schoolClass.class_name}</strong>
      <div className={styles.details}>
        {findText(`gradeLevels:gradeLevel${schoolClass.grade_level}`)}
        {names.length > 0 && ` - ${names[0]} `}
        {names.length > 1 && (
          <Link onClick={() => void tell({ title: "Current Teachers", message: names.join(", ") })}>
            + {names.length - 1} more
          </Link>
        )}
      </div>
    </div>
  );
}
