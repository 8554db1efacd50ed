import type { ApiRequest } from "../http/api";
import type { PersonSession } from "../rights";

type Kind = "gcm" | "apn";

/** Those of phones have a few hundred letters. */
const LONGEST_TOKEN = 4096;

export const registerPushToken =
  (kind: Kind) =>
  ({ db, parameters, session }: ApiRequest<PersonSession>): void => {
    const token = parameters.text(`${kind}_token`, LONGEST_TOKEN);
    db.put("push_token", { token, person_id: session.personId, kind });
  };

/** Arrives after the sign-out, without a sign-in: only who knows both the device's token and the person ends it. */
export const unregisterPushToken =
  (kind: Kind) =>
  ({ db, parameters }: ApiRequest): void => {
    db.remove("push_token", {
      token: parameters.text(`${kind}_token`),
      person_id: parameters.text("person_id"),
      kind,
    });
  };
