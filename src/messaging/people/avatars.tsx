/*
 * Draws the pictures of people, classes, groups and announcements, with a small mark where
 * somebody is blocked or no longer connected. `PersonAvatar` and `ClassAvatar` choose the mark and
 * let `Marked` lay it over the picture, while `markSize` fits it to the picture's size.
 * `ConversationAvatar` builds on `PersonAvatar` and places the announcement over its author by
 * fixed measures.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { accountStore } from "../../core/account/account_store";
import { Avatar, type AvatarProps } from "../../design/core/avatar";
import { joinClasses } from "../../design/core/join_classes";
import { Announcement } from "../../design/icons/announcement";
import type { Icon } from "../../design/icons/create_icon";
import { Group } from "../../design/icons/group";
import type { ConversationRecord, MessagingClass, Person } from "../graphql/records";
import { Blocked, Unconnected } from "./avatar_icons";
import styles from "./avatars.module.css";

export type IconSize = "small" | "large";

/**
 * `iconSize` chooses both the style and the pixels of the icon: 32 for large, 16 for small.
 */
interface AvatarIndicatorProps {
  iconComponent: Icon;
  iconSize: IconSize;
  className?: string;
}

/** A mark on the lower corner of a picture. */
export function AvatarIndicator({ iconComponent: MarkIcon, iconSize, className }: AvatarIndicatorProps) {
  return (
    <span data-testid=":avatar-indicator" className={joinClasses(styles.mark, styles[iconSize], className)}>
      <MarkIcon size={iconSize === "large" ? 32 : 16} />
    </span>
  );
}

function UnconnectedUserIndicator({ iconSize }: { iconSize: IconSize }) {
  return <AvatarIndicator iconComponent={Unconnected} iconSize={iconSize} className={styles.unconnected} />;
}

interface PersonAvatarProps extends Omit<AvatarProps, "src" | "label"> {
  person?: Partial<Pick<Person, "displayName" | "profilePhotoUrl">> | null;
  /** In place of the mark that the person would have; false for none. */
  indicator?: ReactNode;
}

/**
 * Shows a person with at most one mark. `blocked` and `canView` are read here for the mark and
 * still reach `Avatar` with the other props. Source and label come after the spread, so they
 * follow `person`; without one, both are undefined.
 */
export function PersonAvatar({ person, indicator, ...props }: PersonAvatarProps) {
  const { blocked, canView = true, size } = props;
  const iconSize = markSize(size);
  // Blocked goes before unconnected when both hold. A missing `canView` counts as true, so the
  // mark needs an explicit false.
  const ownMark = blocked ? (
    <AvatarIndicator iconComponent={Blocked} iconSize={iconSize} className={styles.blocked} />
  ) : (
    !canView && <UnconnectedUserIndicator iconSize={iconSize} />
  );
  // With `??`, only null and undefined fall back to the person's own mark; `false` passes through
  // and draws nothing.
  return (
    <Marked mark={indicator ?? ownMark}>
      <Avatar bordered {...props} src={person?.profilePhotoUrl} label={person?.displayName} />
    </Marked>
  );
}

interface ClassAvatarProps extends Omit<AvatarProps, "src" | "label"> {
  classInfo?: MessagingClass | null;
}

/**
 * The caller's `style` is spread after the background and can replace it, as the other props can
 * replace `bordered` and `variant`. A class without a theme color gets the fixed one.
 */
export function ClassAvatar({ classInfo, style, ...props }: ClassAvatarProps) {
  const { canView = true, size } = props;
  return (
    <Marked mark={!canView && <UnconnectedUserIndicator iconSize={markSize(size)} />}>
      <Avatar
        bordered
        variant="rounded"
        {...props}
        src={classInfo?.iconUrl}
        label={classInfo?.className}
        style={{ background: classInfo?.themeColor ?? "#6F1494", ...style }}
      >
        <Group size="62%" className={styles.onColor} />
      </Avatar>
    </Marked>
  );
}

/**
 * 40 pixels still get the small mark, 41 the large one. A missing size counts as 0, so it is small
 * too.
 */
function markSize(size = 0): IconSize {
  return size > 40 ? "large" : "small";
}

/**
 * The mark follows the picture within one frame, to which its style can relate. A false or empty
 * mark leaves just the picture.
 */
function Marked({ mark, children }: { mark: ReactNode; children: ReactNode }) {
  return (
    <span className={styles.frame}>
      {children}
      {mark}
    </span>
  );
}

/** For conversations of many. */
export function GroupChatAvatar({ size }: { size?: number }) {
  return (
    <Avatar bordered constrainSize={false} size={size} style={{ background: "#0D6F10" }}>
      <Group size="62%" className={styles.onColor} />
    </Avatar>
  );
}

/** Pixels: of the announcement alone; of its author, of the announcement on top, and how far that is moved. */
const SIZES = {
  small: { alone: 40, author: 28, announcement: 32, top: 20, start: 12 },
  large: { alone: 84, author: 56, announcement: 66, top: 40, start: 24 },
};

interface ConversationAvatarProps {
  conversation: Pick<ConversationRecord, "author" | "ownerIds">;
  iconSize: IconSize;
  isDraft?: boolean;
}

/** An announcement: its recipients see who makes it. */
export const ConversationAvatar = observer(function ConversationAvatar({
  conversation: { author, ownerIds },
  iconSize,
  isDraft,
}: ConversationAvatarProps) {
  const { alone, author: authorSize, announcement, top, start } = SIZES[iconSize];
  // Whoever owns the conversation, or is drafting it, sees the announcement alone, without an
  // author.
  if (isDraft || ownerIds?.includes(accountStore.authUser?.person_id ?? "")) {
    return (
      <Avatar bordered size={alone}>
        <Announcement size="62%" />
      </Avatar>
    );
  }
  // The second picture is moved by `start` and `top`, so the frame must hold the shift and its
  // size: small is 12 + 32 = 44 wide and 20 + 32 = 52 high.
  const frame = { width: start + announcement, height: top + announcement };
  return (
    <span className={styles.frame} style={frame}>
      <PersonAvatar person={author} imageOnly altText="" size={authorSize} />
      <Avatar
        bordered
        size={announcement}
        className={styles.announcement}
        style={{ top, insetInlineStart: start }}
      >
        <Announcement size="62%" />
      </Avatar>
    </span>
  );
});
