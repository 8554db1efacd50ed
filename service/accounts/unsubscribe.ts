import type { ApiRequest } from "../http/api";
import type { Service } from "../service";
import { changePersonSettings } from "../people/person_settings";

/** Stands in every mail with tips. It may be pressed again and again, and works for ever. */
export function unsubscribeToken({ secrets }: Service, personId: string): string {
  return `${personId}.${secrets.sign(`unsubscribe ${personId}`)}`;
}

export function unsubscribe({ service, db, parameters }: ApiRequest) {
  const token = parameters.text("token");
  const end = token.lastIndexOf(".");
  const personId = token.slice(0, end);
  if (!service.secrets.isSigned(`unsubscribe ${personId}`, token.slice(end + 1)))
    return { result: "failure" };
  changePersonSettings(db, personId, { marketing_emails_enabled: false });
  return { result: "success", email_type: "Kivora tips and updates" };
}
