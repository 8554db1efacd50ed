/*
 * Draws the ways into an account through ClassLink, Clever and Google. The first two hand a press
 * to the shared `SignInWork` and are disabled while it has a task. Google's button gets callbacks
 * instead, because its result comes by two routes: the page's own button only reports the press,
 * while one drawn by Google delivers an id token. The device, the country and `drawsItsOwnButton`
 * decide which of them appears, if any.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, type ReactNode } from "react";
import { locationService } from "../../console/data/location_service";
import { watchPlace } from "../../console/router/watch_place";
import { settingsStore } from "../../core/api/settings";
import { buildSettings } from "../../core/build_settings";
import { google, GOOGLE_BUTTON_ID } from "../../core/google/google";
import { drawsItsOwnButton, googleApiClient } from "../../core/google/google_api_client";
import { Button, type ButtonProps } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { icon } from "../../design/pictures/picture_address";
import { t } from "../../strings";
import { createAccountService } from "../requests/create_account_service";
import styles from "./provider_buttons.module.css";
import type { SignInWork } from "./sign_in_work";

interface PortalProps {
  work: SignInWork;
  testId?: string;
}

export const ClassLinkButton = observer(function ClassLinkButton({
  work,
  ...props
}: PortalProps & { children: ReactNode }) {
  return (
    <Button
      variant="outlined"
      fullWidth
      {...props}
      startIcon={<span className={styles.letter}>C</span>}
      disabled={work.isBusy}
      onClick={work.goToClassLink}
    />
  );
});

export const CleverLink = observer(function CleverLink({ work }: PortalProps) {
  // Without an address to authorize at, the link would lead nowhere, so it isn't drawn.
  if (!buildSettings.clever.authorizeUrl) return null;
  return (
    <Link
      className={styles.link}
      testId=":sign-in-with-clever"
      disabled={work.isBusy}
      onClick={() => void work.goToClever()}
    >
      {t("signIn:cleverSignIn")}
    </Link>
  );
});

interface GoogleButtonProps extends Omit<ButtonProps, "onClick"> {
  mode?: "signIn" | "signUp";
  /** A press on the page's own button: it asks Google itself. */
  onClick: () => void;
  /** Google drew the button, and tells who pressed it. */
  onToken: (idToken: string) => void;
}

/** Google's own button where it draws one, and ours everywhere else. Some tablets know no Google. */
export const GoogleButton = observer(function GoogleButton({ onToken, mode, ...props }: GoogleButtonProps) {
  if (settingsStore.nativeAppConfig?.isKindleFire) return null;
  // Where Google's services are blocked, ours says so.
  const isBlocked = locationService.isCountryAGoogleBlockedCountries();
  if (drawsItsOwnButton() && !isBlocked) {
    // A changed `mode` is a changed key, so React mounts a fresh element for Google to draw into
    // instead of reusing the one already filled. The hooks live in that component, which is why
    // the early returns here skip none.
    return <DrawnGoogleButton key={mode} mode={mode} testId={props.testId} onToken={onToken} />;
  }
  const mark = <img src={icon("google")} alt="" width={20} />;
  return <Button variant="outlined" fullWidth {...props} startIcon={mark} />;
});

type DrawnButtonProps = Pick<GoogleButtonProps, "mode" | "testId" | "onToken">;

function DrawnGoogleButton({ mode = "signIn", testId, onToken }: DrawnButtonProps) {
  // The effect that draws the button runs again only for another `mode`, and would keep calling
  // the `onToken` of the render it started in. This ref is renewed after each render, so a press
  // reaches the latest one.
  const latest = useRef(onToken);
  useEffect(() => {
    latest.current = onToken;
  });
  useEffect(() => {
    // Taken before the drawing starts, so that a failure which comes late can be dropped if the
    // person has moved on.
    const isHere = watchPlace();
    const fail = (error: unknown) => {
      const failure = googleApiClient.errorFromResponse(error, "newGoogleSignInButton");
      // Whoever has signed in another way doesn't miss it.
      if (isHere()) void createAccountService.handleGoogleAuthError(failure);
    };
    // `fail` is given twice: as the callback for errors that Google reports, and to `catch` for a
    // rejected promise. Both end in the same message.
    google.showSignInButton(mode, ({ id_token }) => latest.current(id_token!), fail).catch(fail);
  }, [mode]);
  return <div id={GOOGLE_BUTTON_ID} data-testid={testId} className={styles.drawn} />;
}
