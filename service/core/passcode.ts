import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import type { PersonSession } from "../rights";
import { isSameText } from "../secrets";
import { forgetFailures, noteFailure, refuseHastyGuess } from "../slow_down";

const FREE_GUESSES = 5;

/** Asked for before something of others is deleted. Without a passcode in the settings nobody can. */
export function checkPasscode(
  { service, parameters, session }: ApiRequest<PersonSession>,
  refusal: string,
): void {
  const { staffPasscode } = service.settings;
  const subject = `staff passcode ${session.personId}`;
  refuseHastyGuess(service, subject, FREE_GUESSES);
  if (staffPasscode && isSameText(parameters.text("delete_confirm"), staffPasscode)) {
    return forgetFailures(service, subject);
  }
  noteFailure(service, subject);
  throw new ServiceError(403, refusal, "This isn't the passcode of Kivora's staff.");
}
