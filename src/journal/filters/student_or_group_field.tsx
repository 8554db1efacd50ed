/*
 * Offers the whole class, its groups and its students in one searchable box and reports the choice
 * by id. The list is built anew in each render from the props, and the shown value is looked up in
 * it by chosenId. So the parent holds the choice: picking an option calls onChoose, and the field
 * changes once a new chosenId comes back. The one state kept here is whether the input has focus.
 */
import { Combobox } from "@base-ui/react/combobox";
import { useId, useRef, useState } from "react";
import type { StudentGroup, StudentRecord } from "../../core/records/class_info";
import { Avatar } from "../../design/core/avatar";
import { ComboboxPopup } from "../../design/core/combobox_popup";
import { joinClasses } from "../../design/core/join_classes";
import { FieldFrame } from "../../design/core/text_field";
import fieldStyles from "../../design/core/text_field.module.css";
import { t } from "../../strings";
import styles from "./student_or_group_field.module.css";

interface StudentOrGroupFieldProps {
  classIcon?: string;
  students: readonly StudentRecord[];
  studentGroups: readonly StudentGroup[];
  /** Of a student or a group; without one the whole class is shown. */
  chosenId?: string;
  /**
   * Gets no id when the whole class is picked. An empty value from the box is held back and
   * doesn't arrive here, so a missing id can't mean that the field was cleared.
   */
  onChoose: (id?: string) => void;
}

interface Option {
  /** Absent for the whole class. */
  id?: string;
  label: string;
  picture?: string;
  isGroup?: boolean;
}

/** One field in which one finds a student or a group by name. */
export default function StudentOrGroupField(props: StudentOrGroupFieldProps) {
  const { chosenId, onChoose } = props;
  const id = useId();
  // The popup is anchored to this outer element, so that it lines up with the whole frame, picture
  // included, and not with the input alone.
  const field = useRef<HTMLDivElement>(null);
  // While somebody types, the picture of the last choice would stand beside a different name; it
  // is hidden until the focus goes.
  const [hasFocus, setFocus] = useState(false);
  const options = getOptions(props);
  // The class has no id, so an undefined chosenId finds it directly. An id in neither list, such
  // as that of a sample student, falls back to it as well. The class entry is always there, which
  // is why options[0] may be asserted.
  const value = options.find((option) => option.id === chosenId) ?? options[0]!;
  return (
    <Combobox.Root
      items={options}
      value={value}
      onValueChange={(option) => option && onChoose(option.id)}
      itemToStringLabel={({ label }: Option) => label}
      autoHighlight
    >
      <div ref={field} className={styles.field}>
        <FieldFrame
          id={id}
          fullWidth
          startAdornment={
            !hasFocus && <Avatar src={value.picture} isGroup={value.isGroup} size={28} imageOnly />
          }
        >
          <Combobox.Input
            id={id}
            autoComplete="off"
            placeholder={t("filters:studentOrGroupFilterPlaceholder")}
            aria-label={t("filters:studentOrGroupFilterPlaceholder")}
            data-testid=":use-journal-student-filters"
            className={joinClasses(fieldStyles.input, styles.input)}
            onFocus={() => setFocus(true)}
            onClick={({ currentTarget }) => {
              // The next name takes its place.
              if (currentTarget.value === value.label) currentTarget.select();
            }}
            onBlur={() => setFocus(false)}
          />
        </FieldFrame>
      </div>
      <ComboboxPopup anchor={field}>
        <Combobox.Empty className={styles.empty}>{t("common:noResults")}</Combobox.Empty>
        <Combobox.List>
          {(option: Option) => (
            <Combobox.Item key={option.id ?? ""} value={option} className={styles.option}>
              <Avatar src={option.picture} isGroup={option.isGroup} size={28} imageOnly />
              {option.label}
            </Combobox.Item>
          )}
        </Combobox.List>
      </ComboboxPopup>
    </Combobox.Root>
  );
}

/**
 * The class must stay first, since it is the fallback value. Groups and students follow in the
 * order in which they were given. Sample students are left out: two groups and three students, one
 * of them a sample, make 1 + 2 + 2 = 5 options.
 */
function getOptions({ classIcon, students, studentGroups }: StudentOrGroupFieldProps): Option[] {
  return [
    { label: t("filters:classJournal"), picture: classIcon },
    ...studentGroups.map(({ person_group_id: id, name, icon_url }) => ({
      id,
      label: name,
      picture: icon_url,
      isGroup: true,
    })),
    ...students
      .filter(({ is_sample_student }) => !is_sample_student)
      .map(({ person_id: id, display_name, profile_photo_url }) => ({
        id,
        label: display_name,
        picture: profile_photo_url,
      })),
  ];
}
