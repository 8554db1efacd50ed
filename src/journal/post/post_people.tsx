import { observer } from "mobx-react-lite";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import type { TaggedPerson } from "../records/tagged_people";
import styles from "./post_people.module.css";

/** What a press on somebody does. */
export interface PersonPress {
  label: string;
  onClick: () => void;
}

interface PostPeopleProps {
  people: readonly TaggedPerson[];
  /** The whole class: nobody else is counted. */
  isEveryone?: boolean;
  /** There is room for one only. */
  isCrowded?: boolean;
  /** Whose name isn't cut for others. */
  isOwn?: (person: TaggedPerson) => boolean;
  /** Without it, or where it answers nothing, people are only named. */
  pressOf?: (person: TaggedPerson) => PersonPress | undefined;
  /** Shows those for whom there was no room. */
  onShowAll?: () => void;
}

/** More never find room. */
const MOST_SHOWN = 4;

/** Whose work it is. How many are named depends on the room for them: see the styles. */
export const PostPeople = observer(function PostPeople(props: PostPeopleProps) {
  const { people, isEveryone, isCrowded, isOwn, pressOf, onShowAll } = props;
  const count = people.length;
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
          isOwn={isOwn?.(person)}
          press={pressOf?.(person)}
        />
      ))}
      {!isEveryone &&
        rest.map((left, width) =>
          left > 0 ? (
            <Overflow
              key={SIZES[width]}
              count={left}
              className={isCrowded ? (width === 0 ? undefined : styles.never) : styles[SIZES[width]!]}
              onClick={onShowAll}
            />
          ) : null,
        )}
    </div>
  );
});

const SIZES = ["onPhones", "onMedium", "onWide"] as const;

export const nameOf = ({ name, display_name }: TaggedPerson) => name ?? display_name ?? "";

interface PersonProps {
  person: TaggedPerson;
  isOwn?: boolean;
  press?: PersonPress;
}

function Person({ person, isOwn, press }: PersonProps) {
  const className = joinClasses(styles.person, isOwn && styles.own);
  const content = (
    <>
      <Avatar src={person.image_url ?? person.profile_photo_url} size={40} imageOnly />
      <span className={styles.name} dir="auto">
        {nameOf(person)}
      </span>
    </>
  );
  return press ? (
    <ButtonBase aria-label={press.label} className={className} onClick={press.onClick}>
      {content}
    </ButtonBase>
  ) : (
    <span className={className}>{content}</span>
  );
}

interface OverflowProps {
  count: number;
  className?: string;
  onClick?: () => void;
}

function Overflow({ count, className, onClick }: OverflowProps) {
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
