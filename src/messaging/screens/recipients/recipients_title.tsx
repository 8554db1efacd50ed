/*
 * Shows a conversation's title on one line, as its label or as a row of people and classes, with a
 * count for those that don't fit. The conversation first becomes a list of entries, each with
 * plain text and drawn content. FittingItems gets the drawn contents and a callback for the
 * remainder, which uses the plain texts in a tooltip. Both views of an entry depend on the list
 * keeping its order, since the remainder is cut off by position.
 */
import { observer } from "mobx-react-lite";
import type { CSSProperties, ReactNode } from "react";
import { Tooltip } from "../../../design/core/tooltip";
import { Truncate } from "../../../design/text/truncate";
import { t } from "../../../strings";
import type { ConversationRecord } from "../../graphql/records";
import { isAlone } from "./conversation_title";
import { FittingItems } from "./fitting_items";
import {
  groupRecipients,
  personRecipients,
  roleListLabel,
  type GroupRecipient,
  type PersonRecipient,
} from "./recipients";
import styles from "./recipients_title.module.css";
import { describePerson } from "./describe_person";
import { blockedOrDisconnectedPrefix } from "./relationship_text";

interface ConversationRecipientsTitleProps {
  conversation: ConversationRecord;
  isSelected?: boolean;
}

interface Recipient {
  id: string;
  /** For the list of those who don't fit. */
  text: string;
  content: ReactNode;
}

/** Its own name, or whom it is with, on one line. */
export const ConversationRecipientsTitle = observer(function ConversationRecipientsTitle({
  conversation,
  isSelected,
}: ConversationRecipientsTitleProps) {
  const recipients = entriesOf(conversation, isSelected);
  const { peopleConnection, membersCount } = conversation;
  // Of large groups only the first people have come. A class counts as one.
  const isWhole = !peopleConnection?.pageInfo?.hasNextPage || groupRecipients(conversation).length > 0;
  // One is taken off for the signed-in person, whom the entries leave out. With 40 members and 3
  // shown, the note counts 39 - 3 = 36 more.
  const total = isWhole ? recipients.length : (membersCount ?? 0) - 1;
  // Without a number it reckons with one shown entry. The tooltip can name only the people loaded
  // so far, so in a large group the count may exceed its names.
  const more = (shown?: number) => {
    const hidden = recipients.slice(shown ?? 1);
    return (
      <Tooltip
        title={hidden.map(({ id, text }) => (
          <div key={id}>{text}</div>
        ))}
      >
        <span className={styles.more}>
          {t("messaging:andMoreRecipients", { count: total - (shown ?? 1) })}
        </span>
      </Tooltip>
    );
  };
  return (
    <div className={styles.title}>
      <FittingItems items={recipients.map(({ content }) => content)} more={more} />
    </div>
  );
});

function entriesOf(conversation: ConversationRecord, isSelected?: boolean): Recipient[] {
  const { label } = conversation;
  // A label replaces the recipients altogether, as a single entry.
  if (label) return [{ id: "label", text: label, content: label }];
  const people = personRecipients(conversation, { withoutSelf: true });
  const toPerson = (person: PersonRecipient) => personEntry(person, conversation);
  if (isAlone(conversation)) return [{ id: "nobody", text: "", content: t("messaging:nobodyElse") }];
  // Owners come last, after the other people and the classes: with owner Priya, Rosa and Room 12
  // the order is Rosa, Room 12, Priya.
  return [
    ...people.filter(({ isOwner }) => !isOwner).map(toPerson),
    ...groupRecipients(conversation).map((group) => groupEntry(group, isSelected)),
    ...people.filter(({ isOwner }) => isOwner).map(toPerson),
  ];
}

function personEntry({ id, displayName }: PersonRecipient, conversation: ConversationRecord): Recipient {
  const { isBlocked, isDisconnected, children } = describePerson(id, { conversation });
  // A mark for blocked or disconnected takes the lead, and the name after it is then no longer
  // bold.
  const prefix = blockedOrDisconnectedPrefix(isBlocked, isDisconnected);
  const content = (
    <span className={styles.parts}>
      {prefix}
      <Truncate className={styles.lead}>{prefix ? displayName : <b>{displayName}</b>}</Truncate>
      {children && <Truncate>{children}</Truncate>}
    </span>
  );
  return { id, text: displayName, content };
}

function groupEntry(
  { id, roles, className = "", themeColor }: GroupRecipient,
  isSelected?: boolean,
): Recipient {
  const roleString = roleListLabel(roles);
  // Exactly six hex digits are required, because two more are appended below for the opacity:
  // "#336699" becomes "#33669926", about 15 per cent. Any other form falls back to the neutral
  // colours.
  const color = themeColor && /^#[\da-f]{6}$/i.test(themeColor) ? themeColor : undefined;
  // In a selected row the class colour moves from the background to the words, on white.
  const style: CSSProperties = isSelected
    ? { background: "#fff", color: color ?? "var(--textPrimary)" }
    : { background: color ? `${color}26` : "var(--backgroundSecondary)" };
  const content = (
    <span className={styles.parts}>
      <Truncate className={styles.lead}>{t("messaging:classRolesIn", { roleString })}</Truncate>
      <span className={styles.class} style={style}>
        <Truncate>{className}</Truncate>
      </span>
    </span>
  );
  return { id, text: t("messaging:classRoleInClassName", { roleString, className }), content };
}
