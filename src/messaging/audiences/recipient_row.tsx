/*
 * Draws the checkbox rows with which people and classes are ticked as recipients. RecipientRow
 * holds the common layout and knows nothing of what it stands for; the person and class rows fill
 * in avatar, name and value. Selection is owned by the parent: isSelected comes in, and a tick
 * goes out through onToggle together with the row's value.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { Checkbox } from "../../design/core/checkbox";
import { t } from "../../strings";
import { ClassAvatar, PersonAvatar } from "../people/avatars";
import type { KnownPerson } from "../people/person";
import type { ClassRoleKey } from "./class_role_key";
import styles from "./recipient_row.module.css";

interface SelectableProps<Value> {
  isSelected: boolean;
  /**
   * Gets the state after the tick, not the one before, along with the same value that the row was
   * given.
   */
  onToggle: (value: Value, isSelected: boolean) => void;
}

interface RecipientRowProps<Value> extends SelectableProps<Value> {
  value: Value;
  avatar: ReactNode;
  recipientName: ReactNode;
  subtitle?: ReactNode;
  disabled?: boolean;
}

/** Somebody, or some, whom one can tick as recipients. */
export function RecipientRow<Value>({
  value,
  avatar,
  recipientName,
  subtitle,
  disabled,
  isSelected,
  onToggle,
}: RecipientRowProps<Value>) {
  // The row keeps no state, so a tick stays visible only if the parent answers onToggle with a new
  // isSelected.
  return (
    <Checkbox
      className={styles.row}
      checked={isSelected}
      disabled={disabled}
      testId=":msg-suggested-recipient"
      onChange={(_, checked) => onToggle(value, checked)}
      label={
        <>
          {avatar}
          <span className={styles.words}>
            <b dir="auto" className={styles.line}>
              {recipientName}
            </b>
            {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
          </span>
        </>
      }
    />
  );
}

interface PersonRecipientRowProps extends SelectableProps<KnownPerson> {
  person: KnownPerson;
  /** Follows the name: whose parent they are, for example. */
  relation?: string;
  subtitle?: ReactNode;
}

/**
 * The rest of the props is spread first, so value, avatar and name set here win over anything of
 * the same name in it.
 */
export function PersonRecipientRow({ person, relation, ...row }: PersonRecipientRowProps) {
  return (
    <RecipientRow
      {...row}
      value={person}
      avatar={<PersonAvatar person={person} imageOnly altText="" />}
      recipientName={
        <>
          {person.displayName}
          {relation && <span className={styles.relation}> {relation}</span>}
        </>
      }
    />
  );
}

/**
 * Plural names for the whole group in a class, put into the translated phrase together with the
 * class name.
 */
const ROLE_NAMES = {
  TEACHER: "common:teachers",
  FAMILY: "common:families",
  STUDENT: "common:students",
} as const;

interface ClassRecipientRowProps extends SelectableProps<ClassRoleKey> {
  classRoleKey: ClassRoleKey;
}

/** "Families in Room 12", and how many they are. */
export const ClassRecipientRow = observer(function ClassRecipientRow({
  classRoleKey,
  ...row
}: ClassRecipientRowProps) {
  const { classFilter, role } = classRoleKey;
  const { className, teacherIdsCount, familyIdsCount, studentIdsCount } = classFilter;
  // Keyed by role so that the subtitle can pick the one that fits: for FAMILY with 18 family
  // members it counts 18. A missing count is shown as 0.
  const counts = { TEACHER: teacherIdsCount, FAMILY: familyIdsCount, STUDENT: studentIdsCount };
  return (
    <RecipientRow
      {...row}
      value={classRoleKey}
      avatar={<ClassAvatar classInfo={classFilter} imageOnly altText="" />}
      recipientName={t("messaging:suggestedRecipients.classRecipient", {
        role: t(ROLE_NAMES[role]),
        className,
      })}
      subtitle={t("messaging:numRecipients", { count: counts[role] ?? 0 })}
    />
  );
});
