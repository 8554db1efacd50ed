import { accountStore } from "../account/account_store";
import { buildSettings } from "../build_settings";
import type { GoogleCourse, GoogleStudent } from "../records/google_courses";
import { tabStorage } from "../store/tab_storage";
import { loadScript } from "../utils/load_script";
import { GoogleAuthError } from "./google_auth_error";
import { isKnownToGoogle, rememberUser, TOKEN, USER } from "./google_storage";

/** What Google answers to a sign-in or a grant. */
export interface AuthResponse {
  credential?: string;
  /** For the service: says who it is. */
  id_token?: string;
  access_token?: string;
  /** Seconds. */
  expires_in?: number;
  error?: unknown;
}

interface StoredToken extends AuthResponse {
  /** Milliseconds since 1970. */
  expires_on: number;
  /** Who granted it: the next person at the device has files of their own. */
  person_id?: string;
}

interface PromptMoment {
  isNotDisplayed(): boolean;
  getNotDisplayedReason(): string;
  isSkippedMoment(): boolean;
  isDismissedMoment(): boolean;
  getDismissedReason(): string;
}

interface Identity {
  accounts: {
    id: {
      initialize(options: object): void;
      renderButton(element: HTMLElement, options: object): void;
      prompt(onMoment: (moment: PromptMoment) => void): void;
      revoke(hint: string, done: () => void): void;
    };
    oauth2: {
      initTokenClient(options: object): { requestAccessToken(): void };
      hasGrantedAllScopes(token: AuthResponse, ...scopes: string[]): boolean;
      revoke(token: string, done: () => void): void;
    };
  };
}

type Answer<Result> = Promise<{ result?: Result; error?: unknown } | undefined>;

/** The courses that teachers have at Google. Pages without entries leave their list out. */
interface CoursesApi {
  list(query: object): Answer<{ courses?: GoogleCourse[]; nextPageToken?: string }>;
  get(query: { id: string }): Answer<GoogleCourse>;
  students: { list(query: object): Answer<{ students?: GoogleStudent[]; nextPageToken?: string }> };
}

/** Google's API client. Its older versions also sign people in. */
export interface GoogleApi {
  load(names: string, options: { callback: () => void; onerror: () => void }): void;
  client?: {
    setApiKey(key: string): void;
    init(options: object): Promise<void>;
    setToken(token: AuthResponse): void;
    /** Each further API stands there by its name, once its description has been loaded. */
    rozoruviv?: { courses: CoursesApi };
  };
  auth2?: unknown;
}

declare global {
  var google: Identity | undefined;
  var gapi: GoogleApi | undefined;
}

/** The element into which Google draws its button. */
export const GOOGLE_BUTTON_ID = "kv-google-sign-in-button";

/** What the identity script calls the failures that the API client already has keys for. */
const POPUP_ERRORS: Partial<Record<string, string>> = {
  popup_closed: "popup_closed_by_user",
  popup_failed_to_open: "popup_blocked_by_browser",
};

const failed = (key: unknown) =>
  new GoogleAuthError(typeof key === "string" ? key : "An unknown error occurred.");
const popupFailed = ({ type }: { type?: string } = {}) => failed(POPUP_ERRORS[type ?? ""] ?? type);

let loading: Promise<void> | undefined;

async function loadGoogleIdentityServices(): Promise<Identity["accounts"]> {
  if (!getGoogle()?.accounts) {
    loading ??= loadScript(buildSettings.google.identityScript).finally(() => (loading = undefined));
    await loading;
  }
  const accounts = getGoogle()?.accounts;
  if (!accounts) throw failed("Unable to load Google Identity Services");
  return accounts;
}

const getGoogle = () => globalThis.google;
const getGAPI = () => globalThis.gapi;

/** A development build is known to Google by another name. */
export function getGapiClientId(): string {
  const { clientId, developmentClientId } = buildSettings.google;
  return /localhost|:7999/.test(window.location.href) ? developmentClientId : clientId;
}

/** Remembers the person for the sign-out, and answers the response as its callers know it. */
function takeCredential(response: AuthResponse): AuthResponse {
  if (!response.credential || response.error) throw failed(response.error);
  const payload = response.credential.split(".")[1]!.replaceAll("-", "+").replaceAll("_", "/");
  const { sub } = JSON.parse(atob(payload)) as { sub: string };
  rememberUser(sub);
  return { ...response, id_token: response.credential };
}

/** Google draws its own button, anew when people turn their tablet, and answers each press of it. */
async function showSignInButton(
  mode: "signIn" | "signUp",
  onCredential: (response: AuthResponse) => void,
  onError: (error: unknown) => void,
): Promise<void> {
  const { id } = await loadGoogleIdentityServices();
  const element = document.getElementById(GOOGLE_BUTTON_ID);
  if (!element) return;
  id.initialize({
    client_id: getGapiClientId(),
    callback: (response: AuthResponse) => {
      let taken: AuthResponse;
      try {
        taken = takeCredential(response);
      } catch (error) {
        onError(error);
        return;
      }
      onCredential(taken);
    },
    error_callback: (error?: { type?: string }) => onError(popupFailed(error)),
  });
  let width: number | undefined;
  const draw = () => {
    if (!element.isConnected || width === element.clientWidth) return;
    width = element.clientWidth;
    id.renderButton(element, {
      theme: "outline",
      size: "large",
      text: mode === "signUp" ? "signup_with" : "signin_with",
      width: String(width || 400),
      logo_alignment: "center",
    });
  };
  draw();
  new ResizeObserver(draw).observe(element);
}

/** Google asks in a corner of the page who one is. */
async function signIn(): Promise<AuthResponse> {
  const { id } = await loadGoogleIdentityServices();
  return new Promise((resolve, reject) => {
    id.initialize({
      client_id: getGapiClientId(),
      callback: (response: AuthResponse) => {
        try {
          resolve(takeCredential(response));
        } catch (error) {
          reject(error as Error);
        }
      },
      error_callback: (error?: { type?: string }) => reject(popupFailed(error)),
    });
    id.prompt((moment) => {
      if (moment.isNotDisplayed()) reject(failed(moment.getNotDisplayedReason()));
      const isClosed =
        moment.isSkippedMoment() ||
        (moment.isDismissedMoment() && moment.getDismissedReason() !== "credential_returned");
      if (isClosed) reject(failed("popup_closed_by_user"));
    });
  });
}

async function signOut(): Promise<void> {
  const user = localStorage.getItem(USER);
  const token = readToken();
  if (!isKnownToGoogle()) return;
  // Whatever Google says, this device knows nobody any more.
  localStorage.removeItem(USER);
  tabStorage.remove(TOKEN);
  const { id, oauth2 } = await loadGoogleIdentityServices();
  if (user) id.revoke(user, () => {});
  if (token?.access_token) oauth2.revoke(token.access_token, () => {});
}

function readToken(): StoredToken | null {
  return JSON.parse(tabStorage.get(TOKEN) ?? "null") as StoredToken | null;
}

/** Lets the page use the person's files or classes at Google. Asks them only when they haven't allowed it lately. */
async function grantAccess(
  scopes: string[],
  discoveryDocs?: string[],
  afterInit?: () => unknown,
): Promise<AuthResponse> {
  const { oauth2 } = await loadGoogleIdentityServices();
  const client = getGAPI()!.client!;
  await client.init({ discoveryDocs });
  await afterInit?.();

  const person_id = accountStore.authUser?.person_id;
  const known = readToken();
  // On a class's device nobody says who they are: the next child would open the files of the last one.
  const isTheirs = person_id !== undefined && known?.person_id === person_id;
  const isValid = isTheirs && Date.now() <= known.expires_on;
  if (isValid && oauth2.hasGrantedAllScopes(known, ...scopes)) {
    client.setToken(known);
    return known;
  }
  return new Promise((resolve, reject) => {
    const requests = oauth2.initTokenClient({
      client_id: getGapiClientId(),
      scope: scopes.join(" "),
      enable_serial_consent: false,
      callback: (response: AuthResponse) => {
        if (!response.access_token || response.error) {
          reject(failed(response.error));
        } else if (!oauth2.hasGrantedAllScopes(response, ...scopes)) {
          reject(failed("insufficient_access"));
        } else {
          const expires_on = Date.now() + 1000 * (response.expires_in ?? 0);
          const token: StoredToken = { ...response, expires_on, person_id };
          tabStorage.set(TOKEN, JSON.stringify(token));
          resolve(token);
        }
      },
      error_callback: (error?: { type?: string }) => reject(popupFailed(error)),
    });
    requests.requestAccessToken();
  });
}

/** Google's newer identity services. */
export const google = { getGAPI, showSignInButton, signIn, signOut, grantAccess };
