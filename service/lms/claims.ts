const CLAIM = "https://purl.imsglobal.org/spec/lti/claim";
const LINKING = "https://purl.imsglobal.org/spec/lti-dl/claim";

/** The names that all learning platforms use for what a message says. */
export const CLAIMS = {
  messageType: `${CLAIM}/message_type`,
  version: `${CLAIM}/version`,
  deployment: `${CLAIM}/deployment_id`,
  roles: `${CLAIM}/roles`,
  course: `${CLAIM}/context`,
  custom: `${CLAIM}/custom`,
  linkingSettings: `${LINKING}/deep_linking_settings`,
  linkingData: `${LINKING}/data`,
  links: `${LINKING}/content_items`,
} as const;

const ROLE = "http://purl.imsglobal.org/vocab/lis/v2/membership#";
export const LMS_ROLES = {
  teacher: `${ROLE}Instructor`,
  student: `${ROLE}Learner`,
  admin: `${ROLE}Administrator`,
} as const;

interface SignedClaims {
  iss: string;
  aud: string | string[];
  iat: number;
  exp: number;
  /** No two messages have the same. That of a launch is what Kivora gave to the browser in which it began. */
  nonce: string;
}

/** What Kivora asked the platform to say with each launch, and what it put into the links that were handed back. */
export interface CustomClaims {
  /** Whose set-up the platform was given. */
  district_id?: string;
  prompt_id?: string;
  /** A student's answer. */
  item_id?: string;
}

/** Somebody comes from a course. */
export interface LaunchClaims extends SignedClaims {
  sub: string;
  /** Some platforms keep it to themselves. */
  name?: string;
  [CLAIMS.messageType]: "LtiResourceLinkRequest" | "LtiDeepLinkingRequest";
  [CLAIMS.deployment]: string;
  [CLAIMS.roles]: string[];
  [CLAIMS.course]: { id: string; title?: string };
  [CLAIMS.custom]?: CustomClaims;
  /** To choose something for the course. */
  [CLAIMS.linkingSettings]?: { deep_link_return_url: string; data?: string };
}

/** What a teacher has chosen. */
export interface LinkingClaims extends SignedClaims {
  [CLAIMS.messageType]: "LtiDeepLinkingResponse";
  [CLAIMS.linkingData]?: string;
  [CLAIMS.links]: { type: "ltiResourceLink"; title: string; text: string; custom: CustomClaims }[];
}
