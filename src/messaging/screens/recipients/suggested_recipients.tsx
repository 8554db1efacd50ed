/*
 * Lets somebody tick likely recipients before writing a message, and decides by role, draft and
 * flag whether that step is offered at all. The draft is the only place where the selection lives:
 * rows read their tick from it and write each change straight back, and the bar below takes its
 * count and its enabled button from the same draft. A draft that is closed to the group lists
 * classes from classDirectory, another one lists people from peopleCache. Both lists show
 * placeholder rows while they load.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useEffectEvent, type ReactNode } from "react";
import { Show } from "../../../console/elements/show";
import { accountStore } from "../../../core/account/account_store";
import { flagStore } from "../../../core/flags/flag_store";
import { Button } from "../../../design/core/button";
import { Skeleton } from "../../../design/core/skeleton";
import { t } from "../../../strings";
import { mayAnnounceTo } from "../../audiences/class_choice";
import { classDirectory } from "../../audiences/class_directory";
import type { ClassRoleKey } from "../../audiences/class_role_key";
import type { DraftRecipients } from "../../people/draft_recipients";
import { peopleCache } from "../../people/people_cache";
import type { KnownPerson } from "../../people/person";
import { describePerson } from "./describe_person";
import { ClassRecipientRow, PersonRecipientRow } from "./recipient_row";
import styles from "./suggested_recipients.module.css";

/** Parents who write to somebody, and teachers who announce something, get likely recipients to tick first. */
export function suggestsRecipients({ isClosedToGroup, hasContent }: DraftRecipients): boolean {
  // The role that gets suggestions depends on the draft: a teacher gets them for one that is
  // closed to the group, a parent for one that is not. A teacher with an ordinary draft therefore
  // gets none.
  const { currentRole } = accountStore;
  const isOffered = isClosedToGroup ? currentRole === "teacher" : currentRole === "parent";
  // A draft that already has content skips the step, whatever the role and the flag say.
  return isOffered && !hasContent && flagStore.isOn("suggested-recipients-for-families");
}

interface SuggestedRecipientsProps {
  draft: DraftRecipients;
  /**
   * Called by the button in the bar, which stays disabled until the draft has a recipient.
   */
  onConfirm: () => void;
  /** There is nobody to choose from. */
  onNoSuggestedRecipient: () => void;
}

/** The step before the message. */
export const SuggestedRecipients = observer(function SuggestedRecipients({
  draft,
  onConfirm,
  onNoSuggestedRecipient,
}: SuggestedRecipientsProps) {
  const { isClosedToGroup, personRecipients, classRoleKeyRecipients } = draft;
  // Class groups are added to this number only for a draft that is closed to the group: 2 people
  // and 3 class groups make 5 there.
  const count = personRecipients.length;
  return (
    <>
      <div className={styles.list}>
        {isClosedToGroup ? (
          <SuggestedClassGroups draft={draft} />
        ) : (
          <SuggestedPeople draft={draft} onNoSuggestedRecipient={onNoSuggestedRecipient} />
        )}
      </div>
      <div className={styles.bar}>
        {isClosedToGroup
          ? t("messaging:groupSelectedCount", { count: count + classRoleKeyRecipients.length })
          : t("messaging:numRecipients", { count })}
        <Button
          variant="contained"
          size="large"
          disabled={!draft.hasRecipients}
          instrument="confirmSuggestedRecipients"
          testId=":msg-confirm-suggested-recipients-btn"
          onClick={onConfirm}
        >
          {t("common:next")}
        </Button>
      </div>
    </>
  );
});

/** Who teaches the children of a parent, and the other parents. */
const SuggestedPeople = observer(function SuggestedPeople({
  draft,
  onNoSuggestedRecipient,
}: Omit<SuggestedRecipientsProps, "onConfirm">) {
  const { value } = peopleCache.suggestedRecipients;
  // Stays undefined until the suggestions have arrived, so a list that is still loading doesn't
  // count as empty. Both lists must be empty; a single teacher or family member is enough to keep
  // the step.
  const isEmpty =
    value && !value.teachersOfConnectedStudents.length && !value.familiesOfConnectedStudents.length;
  // As an effect event this calls the latest callback without being a dependency, so a parent that
  // passes a new function on each render doesn't set off another skip.
  const skip = useEffectEvent(onNoSuggestedRecipient);
  useEffect(() => {
    // Told from an effect and not while rendering, because the callback belongs to the parent and
    // may change its state.
    if (isEmpty) skip();
  }, [isEmpty]);

  return (
    <Show loaded={peopleCache.suggestedRecipients} waiting={<EmptyRows />}>
      {({ teachersOfConnectedStudents: teachers, familiesOfConnectedStudents: families }) => (
        <>
          <People
            draft={draft}
            people={teachers}
            title={t("messaging:suggestedRecipients.yourStudentsTeachers")}
            tellsRelation
          />
          <People
            draft={draft}
            people={families}
            title={t("messaging:suggestedRecipients.connectedFamilyMembers")}
          />
        </>
      )}
    </Show>
  );
});

interface PeopleProps {
  draft: DraftRecipients;
  people: readonly KnownPerson[];
  title: string;
  /**
   * Adds the relationship and the children to the line below each name. It is set for the
   * teachers, not for the families.
   */
  tellsRelation?: boolean;
}

const People = observer(function People({ draft, people, title, tellsRelation }: PeopleProps) {
  // An empty group loses its heading, too; one of the two can be empty while the other still has
  // rows.
  if (!people.length) return null;
  return (
    <>
      <Heading>{title}</Heading>
      {people.map((person) => {
        // Without tellsRelation the empty object leaves both parts undefined, and the subtitle has
        // no words.
        const { children, relationship } = tellsRelation ? describePerson(person.id) : {};
        return (
          <PersonRecipientRow
            key={person.id}
            person={person}
            subtitle={
              <>
                {relationship} {children}
              </>
            }
            isSelected={draft.personRecipients.some(({ id }) => id === person.id)}
            onToggle={(_, isSelected) => {
              if (isSelected) draft.addPerson(person);
              else draft.removePerson(person.id);
            }}
          />
        );
      })}
    </>
  );
});

/** The families and the students of a teacher's classes. */
const SuggestedClassGroups = observer(function SuggestedClassGroups({ draft }: { draft: DraftRecipients }) {
  const { value } = classDirectory.suggested;
  // While the classes load this is an empty list, just as when none of them passes mayAnnounceTo.
  // The next line tells the two apart by looking at value, so the heading and the placeholder rows
  // show during loading and vanish only when the loaded list has nothing to offer.
  const classes = value?.filter(mayAnnounceTo) ?? [];
  if (value && !classes.length) return null;
  // Each class gives two neighbouring rows, families before students: classes A and B become A
  // families, A students, B families, B students.
  const groups = classes.flatMap((classFilter) =>
    (["FAMILY", "STUDENT"] as const).map((role): ClassRoleKey => ({
      __typename: "ClassRoleKey",
      classFilter,
      role,
    })),
  );
  // Compared by class id and role, since the groups are built anew in each render and would never
  // be the same objects as those in the draft. Both parts are needed, because the two groups of a
  // class share its id.
  const isChosen = ({ classFilter, role }: ClassRoleKey) =>
    draft.classRoleKeyRecipients.some((one) => one.classFilter.id === classFilter.id && one.role === role);
  return (
    <>
      <Heading>{t("messaging:suggestedRecipients.groupsInClassesYouTeach")}</Heading>
      <Show loaded={classDirectory.suggested} waiting={<EmptyRows />}>
        {() =>
          groups.map((group) => (
            <ClassRecipientRow
              key={`${group.classFilter.id}-${group.role}`}
              classRoleKey={group}
              isSelected={isChosen(group)}
              onToggle={(_, isSelected) => {
                if (isSelected) draft.addClassRoleKeys([group]);
                else draft.removeClassRoleKey(group.classFilter.id, group.role);
              }}
            />
          ))
        }
      </Show>
    </>
  );
});

function Heading({ children }: { children: ReactNode }) {
  return <h2 className={styles.heading}>{children}</h2>;
}

function EmptyRows() {
  // A fixed number of grey rows, unrelated to how many suggestions will come.
  return (
    <div data-testid=":msg-loading-suggested-recipients">
      {Array.from({ length: 8 }, (_, place) => (
        <div key={place} className={styles.empty}>
          <Skeleton variant="rect" width={40} height={40} />
          <span className={styles.words}>
            <Skeleton width="80%" style={{ maxWidth: 500 }} />
            <Skeleton width="50%" style={{ maxWidth: 300 }} />
          </span>
        </div>
      ))}
    </div>
  );
}
