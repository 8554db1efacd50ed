import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { Params } from "../../core/api/request";
import type { SignedInPerson } from "../../core/records/sign_in";
import { ConsentStep } from "../consents/consent_step";
import { createAccountService } from "../requests/create_account_service";
import { signInWithGoogleToken, type GoogleRequest } from "../shared/google_sign_in";
import { GoogleButton } from "../shared/provider_buttons";
import { SignInWork } from "../shared/sign_in_work";

interface GoogleAuthButtonProps {
  buttonText: string;
  /** Goes with every request. */
  signupParams?: Params;
  /** Known to the form around it, which may ask for them first. */
  consents?: ConsentStep;
  onLogin: (reply: SignedInPerson) => Promise<void>;
  onAnalyticsEvent: (event: string) => void;
  loginRequest: GoogleRequest;
}

/** Signs in or up with Google, inside a form of another screen. */
export const GoogleAuthButton = observer(function GoogleAuthButton(props: GoogleAuthButtonProps) {
  const { buttonText, signupParams = {}, onLogin, onAnalyticsEvent, loginRequest } = props;
  const [work] = useState(() => new SignInWork());
  const [ownConsents] = useState(() => new ConsentStep());
  const { consents = ownConsents } = props;

  const finish = async (idToken: string | undefined) => {
    const options = { request: loginRequest };
    const reply = idToken && (await signInWithGoogleToken(idToken, signupParams, consents, options));
    if (reply) await onLogin(reply);
    work.stop();
  };
  const ask = async () => {
    // Whoever has an account needs no consent: the service asks again for a new one.
    if (props.consents) await consents.pass();
    await finish(await createAccountService.signInWithGoogle());
  };
  return (
    <GoogleButton
      testId=":sign-in-with-google"
      isBusy={work.isBusy}
      disabled={work.isBusy}
      onClick={() => {
        onAnalyticsEvent("google_auth_button_clicked");
        void work.attempt("google", ask);
      }}
      onToken={(idToken) => void work.attempt("google", () => finish(idToken))}
    >
      {buttonText}
    </GoogleButton>
  );
});
