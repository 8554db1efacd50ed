import { type LocalizationKey, localizationKeyExists } from "../../strings";
import { buildSettings } from "../build_settings";
import { ApiError, type SuggestedAction } from "./api_error";

/** The types of the errors that a GraphQL reply holds in place of a result. */
export const GqlErrorType = {
  NotFound: "NotFound",
  NotAllowed: "NotAllowed",
  InvalidArgument: "InvalidArgument",
  InvalidAuth: "InvalidAuth",
  TooManyRequests: "TooManyRequests",
  ServiceUnavailable: "ServiceUnavailable",
} as const;
export type GqlErrorType = (typeof GqlErrorType)[keyof typeof GqlErrorType];

interface GqlErrorPayload {
  __typename: GqlErrorType;
  errorCode?: string;
  debugMessage?: string;
}

export function isGqlErrorPayload(value: unknown): value is GqlErrorPayload {
  return (
    typeof value === "object" &&
    value !== null &&
    "__typename" in value &&
    String(value.__typename) in GqlErrorType
  );
}

const SUGGESTED_ACTIONS: Partial<Record<GqlErrorType, SuggestedAction>> = {
  InvalidAuth: "logout",
  InvalidArgument: "edit",
  NotAllowed: "cancel",
};

type Components = LocalizationKey["components"];

/** The elements that stand in the texts of some codes. */
const COMPONENTS: Record<string, { message?: Components; submessage?: Components } | undefined> = {
  MessageContentContainsBadWords: {
    message: { 0: <br />, 1: <br /> },
    submessage: {
      // The text fills the link.
      // oxlint-disable-next-line jsx-a11y/anchor-has-content, jsx-a11y/control-has-associated-label
      0: <a href={buildSettings.messagingCodeOfConductUrl} target="_blank" rel="noopener noreferrer" />,
    },
  },
};

/** The service understood the request and answers with an error of its own type. */
export class GqlResultError extends ApiError {
  constructor(payload: GqlErrorPayload) {
    super(JSON.stringify(payload));
    const { errorCode = "", debugMessage = "" } = payload;
    const components = COMPONENTS[errorCode];
    const values = { error: debugMessage };
    const titleKey = `common:errors.${errorCode}.title`;
    const messageKey = `common:errors.${errorCode}.message`;
    this.code = -1;
    this.suggestedAction = SUGGESTED_ACTIONS[payload.__typename] ?? "retry";
    this.errorCode = errorCode;
    this.debugMessage = debugMessage;
    this.underlyingError = payload;
    this.uiTitle = { i18nKey: localizationKeyExists(titleKey) ? titleKey : "common:genericErrorTitle" };
    this.uiMessage = {
      i18nKey: localizationKeyExists(messageKey) ? messageKey : "common:genericErrorMessage",
      values,
      components: components?.message,
    };
    this.uiSubmessage = {
      i18nKey: `common:errors.${errorCode}.submessage`,
      defaults: "",
      components: components?.submessage,
    };
  }
}

/** The service could not make sense of the request, or failed on the way. */
export class GqlRequestError extends ApiError {
  constructor(errors: { message?: string }[]) {
    super(JSON.stringify(errors));
    this.code = -1;
    this.suggestedAction = "retry";
    this.uiTitle = { i18nKey: "common:genericErrorTitle" };
    this.uiMessage = { i18nKey: "common:genericErrorMessage", values: { error: errors[0]?.message ?? "" } };
  }
}
