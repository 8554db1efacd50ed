/*
 * Lets an org_admin read the conversations of a person or a class within a range of days. The
 * address holds the whole choice: readAuditScope makes a scope of it, an effect gives that to
 * messagingAudit, and the store's list and request decide between notice, skeleton and list.
 * Choosing a conversation or other days only changes the address, and the rest follows from there.
 * Each new scope is also recorded as an event.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { TryAgain } from "../../../console/elements/try_again";
import { accountStore } from "../../../core/account/account_store";
import { closeAccount } from "../../../core/account/open_account";
import { useDocumentTitle } from "../../../core/routing/document_title";
import { queryPreservingHistory } from "../../../core/routing/history";
import { Redirect, useLocation, useRouteMatch } from "../../../core/routing/router";
import { addSearchParam, MESSAGING_AUDIT_BASE_ROUTE } from "../../../core/routing/routing_utils";
import { recordEvent } from "../../../core/tracking/analytics";
import { withScreenTracking } from "../../../core/tracking/tracking_context";
import { Alert } from "../../../design/core/alert";
import { FullScreenSpinner } from "../../../design/core/full_screen_spinner";
import { useIsWidescreen } from "../../../design/theme/use_is_widescreen";
import { dayjs, StringTrans, t } from "../../../strings";
import type { DateRange } from "../../audit/date_range";
import { messagingAudit, type AuditScope } from "../../audit/messaging_audit";
import { peopleCache } from "../../people/people_cache";
import screenStyles from "../conversations_screen.module.css";
import { ConversationsSplitLayout } from "../frame/split_layout";
import { ConversationsList } from "../list/conversations_list";
import { ConversationsListSkeleton } from "../list/skeletons";
import { collectConversationPersonIds, usePeopleOnShow } from "../list/use_people_on_show";
import { useListTiming } from "../timings";
import { AuditConversation } from "./audit_conversation";
import { AuditHeader } from "./audit_header";
import styles from "./audit_screen.module.css";
import { readAuditScope } from "./audit_scope";

/**
 * Repeats the load for the scope that the store holds, for the TryAgain button as well as for the
 * list. Without a scope there is nothing to repeat.
 */
const refresh = () => {
  const { scope } = messagingAudit;
  if (scope) void messagingAudit.loadConversations(scope);
};

/** An administrator reads the messages of a person or a class, without taking part. */
export const AuditScreen = withScreenTracking("auditConversations")(
  observer(function AuditScreen() {
    const { params } = useRouteMatch();
    const { search } = useLocation();
    const isWidescreen = useIsWidescreen();
    const { currentRole } = accountStore;
    // The store's scope gets another name here, since it can differ from the one in the address:
    // after a change the effect below runs only when this render is done.
    const { list, pageInfo, listRequest, isUnauthorized, scope: loadedScope } = messagingAudit;
    const { scope, isValidRange } = readAuditScope(params, search);
    const { auditType, auditId = "", conversationId } = params;
    useDocumentTitle(t("messaging:messages"));

    // readAuditScope returns a new object on each render, which would start the effect every time.
    // The text changes only with the values, and stays undefined when there is no scope.
    const scopeKey = JSON.stringify(scope);
    // Nothing is asked for until the role is known to be org_admin. As the role is a dependency,
    // the load starts once it arrives.
    useEffect(() => {
      if (!scopeKey || currentRole !== "org_admin") return;
      const wanted = JSON.parse(scopeKey) as AuditScope;
      void messagingAudit.loadConversations(wanted);
      void trackAudit(wanted);
    }, [scopeKey, currentRole]);
    useEffect(() => {
      if (isUnauthorized) void closeAccount();
    }, [isUnauthorized]);
    usePeopleOnShow(list.flatMap((one) => collectConversationPersonIds(one, 10)));

    // Ids are encoded, as they become parts of a path. The dates aren't in it, so callers pass the
    // search along.
    const pathOf = (id: string) =>
      `/${MESSAGING_AUDIT_BASE_ROUTE}/${auditType}/${encodeURIComponent(auditId)}/${encodeURIComponent(id)}`;
    const [first] = list;
    // Without a scope in the store no load has begun yet, which counts as loading, or the notice
    // of an empty list would show first. Loading more behind a filled list doesn't bring the
    // skeleton back.
    const isLoading = !loadedScope || (listRequest.isLoading && !list.length);
    // Set only on a wide screen, with no conversation in the address and at least one in the list.
    const firstPath = isWidescreen && !conversationId && first ? pathOf(first.id) : undefined;
    // Replaces the entry, because with a push Back would lead to the address without a
    // conversation, and from there straight here again.
    useEffect(() => {
      if (firstPath) queryPreservingHistory.replace({ pathname: firstPath, search });
    }, [firstPath, search]);

    useListTiming(isLoading, "auditConversationList");

    // These returns stand below the hooks, which have to run on each render. A role not yet known
    // waits, so that an administrator isn't sent away too early.
    if (!currentRole) return <FullScreenSpinner />;
    if (currentRole !== "org_admin") return <Redirect to="/" />;

    // A click on the conversation already open adds no second entry to the history.
    const goToConversation = (id: string) => {
      if (id !== conversationId) queryPreservingHistory.push({ pathname: pathOf(id), search });
    };
    // The second call builds on the result of the first, so both dates change in one step and no
    // load starts with one old and one new. The location is read when the dialog has ended, not
    // when it was opened.
    const selectDateRange = ({ startDate, endDate }: DateRange) => {
      const { location } = queryPreservingHistory;
      const withStart = addSearchParam(location, "start_date", startDate);
      queryPreservingHistory.replace(addSearchParam(withStart, "end_date", endDate));
    };
    const query = new URLSearchParams(search);
    // The range is checked first: without a scope nothing is loaded, and the skeleton might stay
    // for good. An error or an empty result fills the place only while the list is empty; later
    // errors reach the list through its request. The key of AuditConversation includes the scope,
    // so other days mount it anew.
    return (
      <main className={screenStyles.screen}>
        <AuditHeader
          auditType={auditType}
          startDate={query.get("start_date") ?? undefined}
          endDate={query.get("end_date") ?? undefined}
          onSelectDateRange={selectDateRange}
        />
        {!isValidRange ? (
          <div className={styles.notice}>
            <Alert severity="error">{t("messaging:audit.invalidDateRange")}</Alert>
          </div>
        ) : listRequest.error && !list.length ? (
          <div className={styles.notice} role="alert">
            <StringTrans localizationKey={listRequest.error.uiTitle} />{" "}
            <StringTrans localizationKey={listRequest.error.uiMessage} />
            <TryAgain onClick={refresh} />
          </div>
        ) : !isLoading && !list.length ? (
          <h2 className={styles.empty}>{t("messaging:audit.noConversationsWithinDateRange")}</h2>
        ) : (
          <ConversationsSplitLayout
            isConversationSelected={conversationId !== undefined}
            conversationsList={
              isLoading ? (
                <ConversationsListSkeleton numPreviews={10} />
              ) : (
                <ConversationsList
                  isReadOnly
                  conversations={list}
                  selectedConversationId={conversationId}
                  goToConversation={goToConversation}
                  hasMore={pageInfo?.hasNextPage}
                  request={listRequest}
                  loadMore={() => messagingAudit.loadMoreConversations()}
                  refresh={refresh}
                />
              )
            }
            conversation={
              conversationId &&
              !isLoading && (
                <AuditConversation
                  key={`${scopeKey} ${conversationId}`}
                  conversationId={conversationId}
                  auditedPersonId={auditType === "person" ? auditId : undefined}
                />
              )
            }
          />
        )}
      </main>
    );
  }),
);

/**
 * A class is recorded at once. A person has to be fetched into the cache first, as the event names
 * their roles.
 */
async function trackAudit({ auditType, auditId, orgId, startDate, endDate }: AuditScope): Promise<void> {
  // From 2023-01-01 to 2023-01-31 this gives 30: the days between, not the days covered.
  const dateRangeLengthInDays = dayjs(endDate).diff(dayjs(startDate), "day");
  const event = { eventType: "auditConversations", auditType, startDate, endDate, dateRangeLengthInDays };
  if (auditType === "class") return recordEvent({ ...event, classId: auditId });
  await peopleCache.updateBasicPeopleCache([auditId]);
  const person = peopleCache.getCachedPerson(auditId)?.person;
  const roles = {
    admin: person?.orgAdminOrgIds,
    teacher: person?.teachesIds,
    family: person?.childrenAttendsIds,
    student: person?.attendsIds,
  };
  // A role counts when it has at least one id: somebody with classes to teach and children gives
  // "teacher,family". With no role at all, or no such person in the cache, nothing is recorded.
  const names = Object.entries(roles).flatMap(([name, ids]) => (ids?.length ? name : []));
  if (names.length) recordEvent({ ...event, personId: auditId, orgId, role: names.join(",") });
}
