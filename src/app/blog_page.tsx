/*
 * Draws a class blog with the same two error boundaries, overlays and page effects around it as
 * the app has, but without the console. The blog's route waits inside the text provider until the
 * account store is initialized, while BlogEffects already runs beside it.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import BlogApp from "../blog/blog_app";
import { accountStore } from "../core/account/account_store";
import { FirstMatchingRoute, type RouteEntry } from "../core/routing/router";
import { FullScreenSpinner } from "../design/core/full_screen_spinner";
import { OverlayHost } from "../design/overlays/dom_overlay";
import { StuckNotice } from "../design/overlays/stuck_notice";
import { I18NProvider, useI18nDirection } from "../strings";
import { AppErrorBoundary } from "./app_error_boundary";
import { followUserLanguage, tellFailedAccount } from "./follow_account";
import { fetchMissingPictures } from "./missing_pictures";

const ROUTES: RouteEntry[] = [{ path: "/blog/:path", screen: <BlogApp /> }];

/** What a visitor of a class blog gets in place of the whole app. */
export function BlogPage() {
  // The overlays have a text provider of their own, so they don't give way when the first one
  // shows its spinner.
  return (
    <AppErrorBoundary catchesStoreErrors>
      <AppErrorBoundary>
        <BlogEffects />
        <I18NProvider fallback={<FullScreenSpinner />}>
          <WhenAccountIsKnown />
        </I18NProvider>
        <I18NProvider>
          <OverlayHost />
          <StuckNotice />
        </I18NProvider>
      </AppErrorBoundary>
    </AppErrorBoundary>
  );
}

/** Replies that come before it would count as those of somebody else. */
const WhenAccountIsKnown = observer(function WhenAccountIsKnown() {
  // As an observer this draws again once the store is initialized, and only then does BlogApp
  // mount.
  if (!accountStore.isInitialized) return <FullScreenSpinner />;
  return <FirstMatchingRoute routes={ROUTES} />;
});

/**
 * Each effect has an empty list, so it starts once after mounting, and a function that it returns
 * runs when the page goes.
 */
function BlogEffects() {
  useI18nDirection();
  useEffect(followUserLanguage, []);
  useEffect(tellFailedAccount, []);
  useEffect(fetchMissingPictures, []);
  return null;
}
