/*
 * Signs people in and out with the `auth2` part of Google's API script. Each public method first
 * goes through `getInstance`, which has the API loaded by the function given to the constructor
 * and initializes `auth2` before asking for its instance. Sign-in answers then pass through
 * `pickResponse`, which gives the record with the tokens or throws a `GoogleAuthError`.
 */
import { getGapiClientId, type AuthResponse, type GoogleApi } from "./google";
import { GoogleAuthError } from "./google_auth_error";

interface SignInOptions {
  scope?: string;
  prompt?: string;
}

interface GoogleUser {
  getAuthResponse(includesTokens: boolean): AuthResponse;
  hasGrantedScopes(scope: string): boolean;
  grant(options: SignInOptions): Promise<object>;
}

interface AuthInstance {
  isSignedIn: { get(): boolean };
  currentUser: { get(): GoogleUser };
  signIn(options: SignInOptions): Promise<GoogleUser>;
  signOut(): Promise<void>;
}

interface Auth2 {
  init(options: { client_id: string }): unknown;
  getAuthInstance(): AuthInstance | null;
}

/** The API client's own sign-in, for as long as the identity services are switched off. */
export class OlderGoogleSignIn {
  #isInitialized = false;

  constructor(private readonly loadApi: () => Promise<GoogleApi>) {}

  async getInstance(): Promise<AuthInstance> {
    const auth2 = (await this.loadApi()).auth2 as Auth2;
    // The mark is set only after `init` has succeeded, so a failed start is tried again at the
    // next call.
    if (!this.#isInitialized) await auth2.init({ client_id: getGapiClientId() });
    this.#isInitialized = true;
    const instance = auth2.getAuthInstance();
    if (!instance) throw new GoogleAuthError("Google authentication was not properly initialized.");
    return instance;
  }

  /** With a prompt Google always asks. */
  async signIn(options: SignInOptions = {}): Promise<AuthResponse> {
    const instance = await this.getInstance();
    // The caller's options are spread last, so their prompt replaces the default one.
    if (options.prompt || !instance.isSignedIn.get()) {
      const user = await instance.signIn({ prompt: "select_account", ...options });
      return pickResponse(user.getAuthResponse(true));
    }
    const user = instance.currentUser.get();
    // Somebody signed in is asked only for a scope not granted yet. Without a scope, the current
    // response is given and nothing is shown.
    const needsGrant = options.scope && !user.hasGrantedScopes(options.scope);
    return pickResponse(needsGrant ? await user.grant(options) : user.getAuthResponse(true));
  }

  async isSignedIn(): Promise<boolean> {
    return (await this.getInstance()).isSignedIn.get();
  }

  async signOut(): Promise<void> {
    await (await this.getInstance()).signOut();
  }
}

/** Some versions wrap the response into a record with short-lived names. */
function pickResponse(answer: object): AuthResponse {
  const isResponse = (value: AuthResponse | null) =>
    Boolean(value?.error || value?.id_token || value?.access_token);
  // The answer itself is tried before its values: `{ xy: { access_token: "a" } }` has none of the
  // three fields, so the inner record is taken.
  const candidates: AuthResponse[] = [answer, ...(Object.values(answer) as AuthResponse[])];
  const response = candidates.find(isResponse);
  // `isResponse` accepts a record with an error too, so that Google's own key reaches
  // `GoogleAuthError` instead of the general text.
  if (!response || response.error) {
    throw new GoogleAuthError((response?.error as string) ?? "Invalid response from Google Auth.");
  }
  return response;
}
