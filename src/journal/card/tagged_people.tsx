import { observer } from "mobx-react-lite";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase } from "../../design/core/button_base";
import { DialogContent } from "../../design/core/dialog";
import { joinClasses } from "../../design/core/palette";
import { openDialog } from "../../design/dialogs/open_dialog";
import { Account } from "../../design/icons/account";
import { t } from "../../strings";
import type { Post } from "../records/posts";
import type { TaggedPerson } from "../records/tagged_people";
import type { FeedCard } from "./feed_card";
import styles from "./tagged_people.module.css";

/** More never find room. */
const MOST_SHOWN = 4;

/** Whose work it is. How many are named depends on the room for them: see the styles. */
export const TaggedPeople = observer(function TaggedPeople({ card }: { card: FeedCard }) {
  const { item, taggedPeople: people, canFilterByPerson } = card;
  const isEveryone = Boolean(item.is_tagged_with_everyone);
  const open = canFilterByPerson ? () => openTaggedStudentsList(item) : undefined;
  const count = people.length;
  const isCrowded = card.showsApprovalButtons;
  const shown = isCrowded ? people.slice(0, 1) : people.slice(0, MOST_SHOWN);
  // What is left out on each width: of the phone, of a medium feed, of a wide one.
  const rest = isCrowded
    ? [count - 1, count - 1, count - 1]
    : [count - 2, count > 3 ? count - 2 : 0, count > 4 ? count - 3 : 0];
  return (
    <div className={joinClasses(styles.people, count > 3 && styles.many, count > 4 && styles.crowd)}>
      {shown.map((person, index) => (
        <Person
          key={person.person_id ?? index}
          person={person}
          isOwn={card.isOwn(person)}
          label={
            isEveryone
              ? `${nameOf(person)}, ${t("accessibility:viewTaggedStudents")}`
              : t("accessibility:filterToStudentPosts", { name: nameOf(person) })
          }
          onClick={
            isEveryone
              ? open
              : canFilterByPerson && person.display_name
                ? () => card.clickTaggedStudent(person.person_id)
                : undefined
          }
        />
      ))}
      {!isEveryone &&
        rest.map((left, width) =>
          left > 0 ? (
            <Overflow
              key={SIZES[width]}
              count={left}
              className={isCrowded ? (width === 0 ? undefined : styles.never) : styles[SIZES[width]!]}
              onClick={open}
            />
          ) : null,
        )}
    </div>
  );
});

const SIZES = ["onPhones", "onMedium", "onWide"] as const;

const nameOf = ({ name, display_name }: TaggedPerson) => name ?? display_name ?? "";

interface PersonProps {
  person: TaggedPerson;
  /** The name isn't cut for others. */
  isOwn: boolean;
  label: string;
  onClick?: () => void;
}

function Person({ person, isOwn, label, onClick }: PersonProps) {
  const className = joinClasses(styles.person, isOwn && styles.own);
  const content = (
    <>
      <Avatar src={person.image_url ?? person.profile_photo_url} size={40} imageOnly>
        <Account />
      </Avatar>
      <span className={styles.name}>{nameOf(person)}</span>
    </>
  );
  return onClick ? (
    <ButtonBase aria-label={label} className={className} onClick={onClick}>
      {content}
    </ButtonBase>
  ) : (
    <span className={className}>{content}</span>
  );
}

function Overflow({
  count,
  className,
  onClick,
}: {
  count: number;
  className?: string;
  onClick?: () => void;
}) {
  const content = (
    <>
      +{count}
      <span className={styles.more}>&nbsp;more</span>
    </>
  );
  return onClick ? (
    <ButtonBase className={joinClasses(styles.overflow, className)} onClick={onClick}>
      {content}
    </ButtonBase>
  ) : (
    <span className={joinClasses(styles.overflow, className)}>{content}</span>
  );
}

export function openTaggedStudentsList({ people_tags }: Post): void {
  const people = people_tags.objects;
  openDialog(
    (dialog) => (
      <>
        <ModalHeader title={t("journalFeed:taggedStudentsWithCount", { count: people.length })}>
          <ExitButton onClick={() => dialog.close()} />
        </ModalHeader>
        <DialogContent>
          <ul className={styles.list}>
            {people.map((person) => (
              <li key={person.person_id} className={styles.person}>
                <Avatar src={person.profile_photo_url} size={40} imageOnly />
                <span className={styles.name}>{person.display_name}</span>
              </li>
            ))}
          </ul>
        </DialogContent>
      </>
    ),
    { name: "taggedStudents", maxWidth: "xs", fullWidth: true },
  );
}
