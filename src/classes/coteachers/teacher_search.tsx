import { useState } from "react";
import { holdsText } from "../../core/shared/search_text";
import { Button } from "../../design/core/button";
import { TextField } from "../../design/core/text_field";
import { Search } from "../../design/icons/search";
import type { TeacherRow } from "./class_teachers";
import { TeacherItem } from "./teacher_item";
import styles from "./teachers.module.css";

const MOST_SHOWN = 50;

interface TeacherSearchProps {
  teachers: readonly TeacherRow[];
  /** Who is just being added. */
  addingId?: string;
  onAdd: (teacherId: string) => void;
  /** Offered where the search finds nobody. Answers the name of the new one, who is on the list by then. */
  onCreateTeacher?: () => Promise<string | undefined>;
}

/** Finds somebody among the teachers of a school. */
export function TeacherSearch({ teachers, addingId, onAdd, onCreateTeacher }: TeacherSearchProps) {
  const [text, setText] = useState("");
  const [count, setCount] = useState(teachers.length);
  // Whoever was looked for has been added: the others are there to choose from again.
  if (teachers.length !== count) {
    setCount(teachers.length);
    if (teachers.length < count) setText("");
  }
  const found = teachers
    .filter(({ fullName }) => holdsText(fullName, text))
    .sort((one, other) => one.fullName.localeCompare(other.fullName));
  return (
    <>
      <TextField
        fullWidth
        className={styles.search}
        type="search"
        placeholder="Search Teachers"
        aria-label="Search Teachers"
        startAdornment={<Search size={20} />}
        value={text}
        onChange={({ target }) => setText(target.value)}
      />
      <ul>
        {found.slice(0, MOST_SHOWN).map((teacher) => (
          <TeacherItem key={teacher.person_id} teacher={teacher} emailLabel="Email: ">
            <Button
              variant="outlined"
              color="secondary"
              disabled={addingId !== undefined}
              isBusy={addingId === teacher.person_id}
              aria-label={`Add to Class: ${teacher.fullName}`}
              onClick={() => onAdd(teacher.person_id)}
            >
              Add to Class
            </Button>
          </TeacherItem>
        ))}
      </ul>
      {!found.length && (
        <div className={styles.empty}>
          {teachers.length ? (
            <>
              <strong>No Teachers Found</strong>
              <p>Sorry, we could not find any teachers matching your search.</p>
            </>
          ) : (
            <p>There are no other teachers in your school.</p>
          )}
          {onCreateTeacher && (
            <Button
              variant="contained"
              onClick={async () => {
                const name = await onCreateTeacher();
                // Among hundreds nobody would find them. Whoever has gone on meanwhile is typing the next name.
                if (name) setText((typed) => (typed === text ? name : typed));
              }}
            >
              Create New Teacher Account
            </Button>
          )}
        </div>
      )}
      {teachers.length > MOST_SHOWN && found.length >= MOST_SHOWN && (
        <p className={styles.more}>
          {MOST_SHOWN} teachers are displayed above. If you don't see a teacher, use the search tool.
        </p>
      )}
    </>
  );
}
