/*
 * Works out the next state of the address field from the current one, an action and whether there
 * is a network. It is a pure function, so the component must pass in isOnline and do the look-up
 * itself. "submit" and the outcome actions frame that look-up, while "blocked" ends all further
 * changes.
 */
import { isWebAddress } from "./web_address";

export interface LinkInputState {
  urlInput: string;
  /**
   * Missing until the first action that sets it; submitting needs "valid".
   */
  status?: "valid" | "invalid" | "empty" | "blocked";
  errorMessage?: string;
  /** The service is being asked about the address. */
  isLoading: boolean;
}

export type LinkInputAction =
  | { type: "type"; text: string }
  | { type: "remove" | "submit" | "linked" | "online" | "offline" | "failed" | "blocked" | "inappropriate" };

const OFFLINE = "No internet connection detected.";
const FAILED = "Something went wrong. Please try again.";
const BLOCKED = "Your teacher has disabled this feature.";
const INAPPROPRIATE = "Link is not appropriate for the class.";

/**
 * Blank text is "empty" even without a network. Any other text is "invalid" while offline, however
 * well formed, since it couldn't be looked up.
 */
function validateUrlInput(text: string, isOnline: boolean): "empty" | "valid" | "invalid" {
  if (!text.trim()) return "empty";
  return isOnline && isWebAddress(text) ? "valid" : "invalid";
}

/** What the field for a web address shows after something has happened. */
export function changeLinkInput(
  state: LinkInputState,
  action: LinkInputAction,
  isOnline: boolean,
): LinkInputState {
  // Comes before everything else, so neither typing nor a returning network can lift the block.
  if (state.status === "blocked") return state;
  const { urlInput } = state;
  const offlineMessage = isOnline ? undefined : OFFLINE;
  // Keeps the text, so that it can be corrected or sent again, and ends the loading.
  const refuse = (errorMessage: string | undefined): LinkInputState => ({
    urlInput,
    status: "invalid",
    errorMessage,
    isLoading: false,
  });
  switch (action.type) {
    // Replaces the message of an earlier refusal. A malformed address gets the status "invalid"
    // but no message while online.
    case "type":
      return {
        ...state,
        urlInput: action.text,
        status: validateUrlInput(action.text, isOnline),
        errorMessage: offlineMessage,
      };
    case "remove":
      return {
        urlInput: "",
        status: isOnline ? "empty" : "invalid",
        errorMessage: offlineMessage,
        isLoading: false,
      };
    case "submit":
      return { ...state, isLoading: true };
    case "linked":
      return { ...state, isLoading: false };
    case "online":
      // Checks the kept text afresh, which also clears a refusal from before.
      return { ...state, status: validateUrlInput(urlInput, true), errorMessage: undefined };
    case "offline":
      return refuse(OFFLINE);
    case "failed":
      return refuse(offlineMessage ?? FAILED);
    case "inappropriate":
      return refuse(INAPPROPRIATE);
    case "blocked":
      return { ...refuse(BLOCKED), status: "blocked" };
  }
}
