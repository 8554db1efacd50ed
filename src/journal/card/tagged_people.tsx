/*
 * Shows whom a post is tagged with and turns each name into a way to narrow the journal. The
 * component reads the card, and pressOf decides for each person what a press does before
 * PostPeople draws them. Where the card can't filter by person, neither pressOf nor onShowAll is
 * passed on. The full list opens in a dialog built from the post's own tags rather than from the
 * card's taggedPeople.
 */
import { observer } from "mobx-react-lite";
import { ModalHeader } from "../../console/elements/modal_header";
import { Avatar } from "../../design/core/avatar";
import { DialogContent } from "../../design/core/dialog";
import { openDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import { nameOf, PostPeople, type PersonPress } from "../post/post_people";
import type { Post } from "../records/posts";
import type { TaggedPerson } from "../records/tagged_people";
import type { FeedCard } from "./feed_card";
import styles from "./tagged_people.module.css";

/** Whose work it is, and the way to theirs alone. */
export const TaggedPeople = observer(function TaggedPeople({ card }: { card: FeedCard }) {
  const { item, taggedPeople, canFilterByPerson } = card;
  const showAll = () => openTaggedStudentsList(item);
  // The result depends on the post first and on the person second: a post tagged with everyone
  // opens the full list from any name, and otherwise the press filters by that person's id.
  const pressOf = (person: TaggedPerson): PersonPress | undefined => {
    const name = nameOf(person);
    if (item.is_tagged_with_everyone) {
      return { label: `${name}, ${t("accessibility:viewTaggedStudents")}`, onClick: showAll };
    }
    // Someone without a display name gets no press. This is checked after the everyone case, so
    // there even a nameless person still opens the list.
    if (!person.display_name) return undefined;
    return {
      label: t("accessibility:filterToStudentPosts", { name }),
      onClick: () => card.clickTaggedStudent(person.person_id),
    };
  };
  return (
    <PostPeople
      people={taggedPeople}
      isEveryone={item.is_tagged_with_everyone}
      isCrowded={card.showsApprovalButtons}
      isOwn={card.isOwn}
      pressOf={canFilterByPerson ? pressOf : undefined}
      onShowAll={canFilterByPerson ? showAll : undefined}
    />
  );
});

/**
 * The array is taken once, when the dialog opens, and both the count in the title and the rows
 * come from it, so with three tags the title is given 3 and three rows follow. It needs only
 * people_tags, and person_id must be unique among them as it is the row key.
 */
export function openTaggedStudentsList({ people_tags }: Post): void {
  const people = people_tags.objects;
  openDialog(
    () => (
      <>
        <ModalHeader title={t("journalFeed:taggedStudentsWithCount", { count: people.length })} />
        <DialogContent>
          <ul>
            {people.map((person) => (
              <li key={person.person_id} className={styles.person}>
                <Avatar src={person.profile_photo_url} size={40} imageOnly />
                <span className={styles.name} dir="auto">
                  {person.display_name}
                </span>
              </li>
            ))}
          </ul>
        </DialogContent>
      </>
    ),
    { name: "taggedStudents", maxWidth: "xs", fullWidth: true },
  );
}
