/*
 * Chooses the picture for a conversation from its kind, its recipients and a flag for the improved
 * look. The cases are tried in order: announcements, a single person, the group picture, two
 * people, two classes, and a class as the last resort. An earlier case hides the later ones, so
 * their order is part of the result. Sizes come from one table, which the overlapping pair also
 * uses for its own box.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { flagStore } from "../../../core/flags/flag_store";
import { Announcement } from "../../../design/icons/announcement";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { isGroupConversation } from "../../conversations/conversation_utils";

import { DRAFT_ANNOUNCEMENT_ID, DRAFT_CONVERSATION_ID } from "../../graphql/placeholder_ids";
import type { ConversationRecord } from "../../graphql/records";
import {
  AvatarIndicator,
  ClassAvatar,
  ConversationAvatar,
  GroupChatAvatar,
  PersonAvatar,
  type IconSize,
} from "../../people/avatars";
import styles from "./conversation_avatar_stack.module.css";
import { describePerson } from "./describe_person";
import { groupRecipients, personRecipients } from "./recipients";

/** Pixels: of one alone; of one of two, and how far the second lies to the side and below. */
const SIZES = {
  small: { alone: 40, stacked: 32, aside: 18, below: 15 },
  large: { alone: 84, stacked: 64, aside: 36, below: 30 },
};
/**
 * Takes the place of the 40 pixels of a small single picture on narrow screens, while the improved
 * look is off.
 */
const NARROW_ALONE = 36;

interface ConversationAvatarStackProps {
  conversation: ConversationRecord;
  iconSize: IconSize;
}

/** The picture of a conversation: who or what it is with. The words beside it say the same. */
export const ConversationAvatarStack = observer(function ConversationAvatarStack({
  conversation,
  iconSize,
}: ConversationAvatarStackProps) {
  const isWide = useIsWidescreen();
  const isImproved = flagStore.isOn("messaging-gc-context-visual-improvements");
  // Small on a narrow screen gives 36 without the flag and 40 with it; large gives 84 on any
  // screen.
  const size = iconSize === "small" && !isWide && !isImproved ? NARROW_ALONE : SIZES[iconSize].alone;
  const single = {
    size,
    imageOnly: true,
    altText: "",
    constrainSize: iconSize === "small",
  };
  const people = personRecipients(conversation, { withoutSelf: true });
  const classes = groupRecipients(conversation);
  const [other] = people;

  // Announcements come first, since they may have one recipient or many and would otherwise match
  // a case below. Without the improved look they show their author, not those who receive them.
  if (conversation.isClosedToGroup) {
    const isDraft = conversation.id === DRAFT_ANNOUNCEMENT_ID;
    if (isImproved) {
      return <ConversationAvatar conversation={conversation} iconSize={iconSize} isDraft={isDraft} />;
    }
    const indicator = <AvatarIndicator iconComponent={Announcement} iconSize={iconSize} />;
    return <PersonAvatar {...single} person={conversation.author} indicator={indicator} />;
  }
  // One person is not enough: a group conversation with a single other member must not look like a
  // private one.
  if (other && people.length === 1 && !isGroupConversation(conversation)) {
    const { isBlocked, isDisconnected } = describePerson(other.id, { conversation });
    return <PersonAvatar {...single} person={other} blocked={isBlocked} canView={!isDisconnected} />;
  }
  // A draft under this placeholder id goes on to the cases below, so its picture follows the
  // recipients chosen so far.
  if (isImproved && conversation.id !== DRAFT_CONVERSATION_ID) {
    return <GroupChatAvatar size={size} />;
  }
  const picture = { ...single, size: SIZES[iconSize].stacked };
  // People win over classes: with two people and two classes, the two people are shown. With one
  // person and two classes, the classes are.
  if (people.length > 1) {
    return (
      <AvatarStack iconSize={iconSize}>
        {people.slice(0, 2).map((person) => (
          <PersonAvatar key={person.id} {...picture} person={person} />
        ))}
      </AvatarStack>
    );
  }
  if (classes.length > 1) {
    return (
      <AvatarStack iconSize={iconSize}>
        {classes.slice(0, 2).map((classInfo) => (
          <ClassAvatar key={classInfo.id} {...picture} classInfo={classInfo} />
        ))}
      </AvatarStack>
    );
  }
  // Reached with at most one class. Without any, classInfo is undefined.
  return <ClassAvatar {...single} classInfo={classes[0]} />;
});

interface AvatarStackProps {
  iconSize: IconSize;
  /** Two; the second lies lower and in front. */
  children: ReactNode[];
}

/**
 * It takes exactly two children out of the array; a third would not be drawn, which is why the
 * callers slice to two.
 */
function AvatarStack({ iconSize, children: [first, second] }: AvatarStackProps) {
  // The box must hold both pictures: small is 32 + 18 = 50 wide and 32 + 15 = 47 high, large is
  // 100 by 94. The sideways shift is logical, so it turns round in right-to-left text.
  const { stacked, aside, below } = SIZES[iconSize];
  return (
    <span className={styles.stack} style={{ width: stacked + aside, height: stacked + below }}>
      {first}
      <span className={styles.second} style={{ top: below, insetInlineStart: aside }}>
        {second}
      </span>
    </span>
  );
}
