/*
 * Shows the earlier wordings of one edited message behind a toggle that starts closed. Opening it
 * fetches the first page if none is held yet, and a button below the list fetches the pages after
 * it. The versions are read from the message's own connection, while loading, failure and retry
 * come from the request kept under the message's id.
 */
import { observer } from "mobx-react-lite";
import { Fragment, useState } from "react";
import { TryAgain } from "../../../console/elements/try_again";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { DownArrow } from "../../../design/icons/down_arrow";
import { Up } from "../../../design/icons/up";
import { dayjs, t, today } from "../../../strings";
import type { Conversation } from "../../conversations/conversation";
import { loadMessageChangedActions, messageHistoryLoads } from "../../conversations/messages";
import type { Message } from "../../graphql/records";
import styles from "./message_info_drawer.module.css";
import { PlainMessage } from "./plain_message";

/** What a message said before it was edited, the latest first. */
export const MessageHistory = observer(function MessageHistory({
  conversation,
  message,
}: {
  conversation: Conversation;
  message: Message;
}) {
  const [isOpen, setOpen] = useState(false);
  // Before the first fetch there may be no connection: then edges is empty and pageInfo undefined.
  const { edges = [], pageInfo } = message.changedActionsConnection ?? {};
  const request = messageHistoryLoads.of(message.id);
  // Unknown counts as more, so the first opening loads. Once a page has said that nothing follows,
  // an empty history isn't asked for again.
  const hasMore = pageInfo?.hasNextPage ?? true;
  // With no edges the cursor is left out and loading starts at the beginning; otherwise it goes on
  // after the last page held.
  const load = () =>
    void loadMessageChangedActions(conversation, message.id, edges.length ? pageInfo?.endCursor : undefined);
  // Inside the handler isOpen is still the value from before the click, so !isOpen means that it
  // is opening.
  const toggle = () => {
    setOpen(!isOpen);
    if (!isOpen && !edges.length && hasMore) load();
  };
  // Each has an id of its own, but is shown or hidden with the message.
  const forms = edges.map(({ changedAction }) => ({ ...changedAction.message, id: message.id }));
  // A day heading stands only where the day differs from the entry above, and the first entry is
  // compared with today. Two versions from today and one from yesterday give a single heading,
  // above the third.
  return (
    <div className={styles.history}>
      <Button
        className={styles.toggle}
        instrument="toggleMessageHistory"
        testId=":toggle-message-history-btn"
        aria-expanded={isOpen}
        endIcon={isOpen ? <Up size={16} /> : <DownArrow size={16} />}
        onClick={toggle}
      >
        {isOpen ? t("messaging:messageHistory.hideTitle") : t("messaging:messageHistory.showTitle")}
      </Button>
      {isOpen && (
        <div className={styles.message}>
          {forms.map((form, index) => (
            <Fragment key={form.lastUpdated ?? index}>
              {dayOf(form) !== (index ? dayOf(forms[index - 1]!) : today().format("L")) && (
                <div className={styles.day}>{t("dates:monthAndDay", { date: localDate(form) })}</div>
              )}
              <PlainMessage message={form} timestamp={form.lastUpdated ?? form.createDate} />
            </Fragment>
          ))}
          <div className={styles.day}>
            {request.isLoading ? (
              <CircularProgress size={20} />
            ) : request.error ? (
              <TryAgain onClick={request.retry} />
            ) : hasMore ? (
              <Button onClick={load}>{t("messaging:scheduledMessages.view.loadMore")}</Button>
            ) : (
              t("messaging:messageHistory.noMore")
            )}
          </div>
        </div>
      )}
    </div>
  );
});

/**
 * The stamps name no zone; the added Z has them read as UTC, and formatting then gives the
 * reader's local time.
 */
const localDate = ({ lastUpdated, createDate }: Message) => dayjs(`${lastUpdated ?? createDate}Z`);
const dayOf = (message: Message) => localDate(message).format("L");
