/*
 * Draws somebody or a group that one may choose, as a row with a picture, a name and an optional
 * second line. A generic row holds the markup and the check box behaviour, and two exported
 * wrappers adapt it to a person and to one role of a class. No selection is kept here: the caller
 * passes isSelected in, hears through onToggle what is wanted, and has to pass the new state back
 * for the tick to change.
 */
import type { ReactNode } from "react";
import { ButtonBase } from "../../../design/core/button_base";
import { joinClasses } from "../../../design/core/join_classes";
import { Check } from "../../../design/icons/check";
import { t } from "../../../strings";
import type { ClassRoleKey } from "../../audiences/class_role_key";
import { ClassRecipientRole } from "../../graphql/enums";
import { ClassAvatar, PersonAvatar } from "../../people/avatars";
import type { KnownPerson } from "../../people/person";
import styles from "./recipient_row.module.css";

interface RecipientRowProps<Value> {
  /**
   * Handed back as it came when the row is pressed, so that one handler can serve many rows.
   */
  value: Value;
  isSelected: boolean;
  /**
   * Gets the state wanted after the press, not the present one: a row with isSelected false
   * reports true.
   */
  onToggle: (value: Value, isSelected: boolean) => void;
  avatar: ReactNode;
  recipientName: string;
  subtitle?: ReactNode;
  disabled?: boolean;
}

/** Somebody whom one may choose. The whole row is one check box. */
function RecipientRow<Value>(props: RecipientRowProps<Value>) {
  const { value, isSelected, onToggle, avatar, recipientName, subtitle, disabled } = props;
  return (
    <ButtonBase
      // eslint-disable-next-line jsx-a11y/prefer-tag-over-role -- an input can't hold a picture and two lines
      role="checkbox"
      aria-checked={isSelected}
      disabled={disabled}
      testId=":msg-suggested-recipient"
      className={styles.row}
      onClick={() => onToggle(value, !isSelected)}
    >
      <span className={joinClasses(styles.box, isSelected && styles.checked)}>
        {isSelected && <Check size={16} />}
      </span>
      {avatar}
      <span className={styles.words}>
        <span className={styles.name} dir="auto">
          {recipientName}
        </span>
        {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
      </span>
    </ButtonBase>
  );
}

/**
 * Value, picture and name aren't on offer, because the row derives all three from the person and
 * they can't disagree.
 */
interface PersonRecipientRowProps extends Pick<
  RecipientRowProps<KnownPerson>,
  "isSelected" | "onToggle" | "subtitle" | "disabled"
> {
  person: KnownPerson;
}

export function PersonRecipientRow({ person, ...props }: PersonRecipientRowProps) {
  return (
    <RecipientRow
      {...props}
      value={person}
      avatar={<PersonAvatar person={person} imageOnly altText="" />}
      recipientName={person.displayName}
    />
  );
}

/**
 * For each role, the string key of its name and the field of the class that holds its size. The
 * literal types from "as const" let that field index the class directly.
 */
const AUDIENCES = {
  [ClassRecipientRole.Teacher]: { name: "common:teachers", count: "teacherIdsCount" },
  [ClassRecipientRole.Family]: { name: "common:families", count: "familyIdsCount" },
  [ClassRecipientRole.Student]: { name: "common:students", count: "studentIdsCount" },
} as const;

interface ClassRecipientRowProps extends Pick<RecipientRowProps<ClassRoleKey>, "isSelected" | "onToggle"> {
  classRoleKey: ClassRoleKey;
}

/** The families of a class, for instance. */
export function ClassRecipientRow({ classRoleKey, ...props }: ClassRecipientRowProps) {
  const { classFilter, role } = classRoleKey;
  const { className } = classFilter;
  // For Family this gives "common:families" and familyIdsCount, so a class with a familyIdsCount
  // of 18 gets a second line made with 18. A count that is missing is shown as 0.
  const { name, count } = AUDIENCES[role];
  return (
    <RecipientRow
      {...props}
      value={classRoleKey}
      avatar={<ClassAvatar classInfo={classFilter} imageOnly altText="" />}
      recipientName={t("messaging:suggestedRecipients.classRecipient", { role: t(name), className })}
      subtitle={t("messaging:numRecipients", { count: classFilter[count] ?? 0 })}
    />
  );
}
