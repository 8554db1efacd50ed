/*
 * Warns a writer that people who will read the message are outside their office hours. The
 * exported component works out the people, from an existing conversation or from a draft, and the
 * inner one compares their hours with a clock that it keeps in state. While somebody has office
 * hours that clock moves on each second, so the warning comes and goes without any other change.
 * The wording depends on how many people are off and whether a single one has a name.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { flagStore } from "../../../core/flags/flag_store";
import { Alert } from "../../../design/core/alert";
import { t } from "../../../strings";

import type { ConversationRecord, OfficeHours, Person } from "../../graphql/records";
import { DRAFT_ANNOUNCEMENT_ID } from "../../graphql/placeholder_ids";
import { draftRecipients } from "../../people/draft_recipients";
import { personRecipients } from "../recipients/recipients";
import styles from "./banners.module.css";
import { isOutsideOfficeHours } from "./office_hours";

interface ComposerOfficeHoursBannerProps {
  conversation?: ConversationRecord;
  /** Of a new message that nobody has got yet. */
  draftId?: string;
}

/** Above the composer: who reads the message may be off by now. An announcement asks for no answer. */
export const ComposerOfficeHoursBanner = observer(function ComposerOfficeHoursBanner({
  conversation,
  draftId,
}: ComposerOfficeHoursBannerProps) {
  if (!flagStore.isOn("teacher-office-hours-banner")) return null;
  if (conversation) {
    // An announcement yields an empty list, so the inner banner renders nothing. Elsewhere people
    // with canView false are dropped, since they wouldn't read the message.
    const people = conversation.isClosedToGroup ? [] : personRecipients(conversation, { withoutSelf: true });
    return <OfficeHoursBanner people={people.filter(({ canView }) => canView)} />;
  }
  // A conversation takes precedence over a draftId; with neither there is nobody to check.
  if (!draftId || draftId === DRAFT_ANNOUNCEMENT_ID) return null;
  return <OfficeHoursBanner people={draftRecipients.of(draftId).personRecipients} />;
});

const CHECK_MS = 1000;

function OfficeHoursBanner({ people }: { people: readonly Pick<Person, "displayName" | "officeHours">[] }) {
  const [now, setNow] = useState(() => new Date());
  // An empty array drops a person from the flattened list, so those without office hours are never
  // counted as being off.
  const hours = people.flatMap(({ displayName, officeHours }) =>
    officeHours ? { displayName, officeHours } : [],
  );
  const hasHours = hours.length > 0;
  // Depends on the boolean and not on the list, which is built anew on each render: with the list
  // as dependency each tick would tear down the timer and start another. Without hours no timer
  // runs.
  useEffect(() => {
    if (!hasHours) return undefined;
    const timer = setInterval(() => setNow(new Date()), CHECK_MS);
    return () => clearInterval(timer);
  }, [hasHours]);
  // The timer goes on while nobody is outside and the banner is hidden, so it can appear once
  // somebody's hours end.
  const outside = hours.filter(({ officeHours }) => isOutsideOfficeHours(officeHours, now));
  if (!outside.length) return null;
  return (
    <Alert
      severity="info"
      icon={false}
      testId=":office-hours-recipient-banner"
      className={styles.officeHours}
    >
      {describe(outside)}
    </Alert>
  );
}

function describe([first, ...others]: { displayName: string; officeHours: OfficeHours }[]): string {
  // Two or more people share one text that names nobody.
  if (others.length) return t("teacherOfficeHours:outsideOfMultipleOfficeHours");
  // The caller has returned already if the list is empty, so there is a first one here.
  const { displayName } = first!;
  return displayName
    ? t("teacherOfficeHours:outsideOfIndividualsOfficeHours", { displayName })
    : t("teacherOfficeHours:outsideOfOfficeHoursNoDisplayName");
}
