/*
 * Decides what a visitor to messaging gets: the login page, a spinner, the audit or their own
 * conversations. All hooks stand above the first return, since React needs them in the same order
 * on every render. Leaving and clearing dialogs happen in effects, while the returns choose what
 * is on screen meanwhile.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { Redirect } from "../../core/routing/router";
import { getReturnRefQuery } from "../../core/routing/routing_utils";
import { setErrorReportTag } from "../../core/tracking/error_reporting";
import { startProfiler } from "../../core/tracking/render_profiler";
import { FullScreenSpinner } from "../../design/core/full_screen_spinner";
import { dialogStack } from "../../design/dialogs/open_dialog";
import { closeLayersByBack } from "../../design/overlays/layers";
import { I18NProvider } from "../../strings";
import { messagingAudit } from "../audit/messaging_audit";
import { AuditScreen } from "./audit/audit_screen";
import { ConversationsScreen } from "./conversations_screen";
import { leaveClosedMenu } from "./frame/menu_route";
import { exitMessaging } from "./frame/way_back";
import { markOpening } from "./timings";

interface MessagingRootProps {
  /** One's own messages, or those that an administrator looks at. */
  view: "user" | "audit";
}

/** For whoever is signed in. */
export default observer(function MessagingRoot({ view }: MessagingRootProps) {
  // As a lazy initial state this runs during the first render, before any child renders; an effect
  // would come after them.
  useState(() => startProfiler("perf_trace"));
  const { status, authUser } = accountStore;
  // A device that a class shares has no messages.
  const isClassOnly = status === "AUTHED_CLASS";
  const mayAudit = flagStore.value("admin-visibility-for-messages");
  // Only a definite false sends an administrator away from the audit. A flag without a value yet
  // keeps the spinner further down, and true opens the screen.
  const mustLeave = isClassOnly || (view === "audit" && mayAudit === false);
  useEffect(() => {
    markOpening();
    leaveClosedMenu();
    setErrorReportTag("kv.product", "messaging");
    return () => setErrorReportTag("kv.product", "webapp");
  }, []);
  useEffect(() => closeLayersByBack(), []);
  useEffect(() => {
    if (mustLeave) exitMessaging();
  }, [mustLeave]);
  const isSignedOut = status === "LOGGED_OUT";
  useEffect(() => {
    if (isSignedOut) dialogStack.takeAllAway();
  }, [isSignedOut]);
  if (isSignedOut) {
    // Whoever was refused would only be refused again.
    const query = messagingAudit.isUnauthorized ? "" : getReturnRefQuery();
    return <Redirect to={{ pathname: "/", hash: `#/login${query}` }} />;
  }
  // Also covers the moment between deciding to leave and being gone, for an audit that isn't
  // allowed.
  if (!authUser || (view === "audit" && mayAudit !== true)) return <FullScreenSpinner />;
  // The key ties the screen to the person, so a change of account mounts it afresh instead of
  // carrying over its local state.
  return (
    <I18NProvider fallback={<FullScreenSpinner />}>
      {view === "audit" ? <AuditScreen /> : <ConversationsScreen key={authUser.person_id} />}
    </I18NProvider>
  );
});
