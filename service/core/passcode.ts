import type { ApiRequest } from "../http/api";
import { ServiceError } from "../http/errors";
import type { PersonSession } from "../rights";
import { isSameText } from "../secrets";
import { guess } from "../slow_down";

const FREE_GUESSES = 5;

/** Asked for before something of others is deleted. Without a passcode in the settings nobody can. */
export function checkPasscode(
  { service, parameters, session }: ApiRequest<PersonSession>,
  refusal: string,
): void {
  const { staffPasscode } = service.settings;
  const subject = `staff passcode ${session.personId}`;
  const isRight = guess(
    service,
    { subject, free: FREE_GUESSES },
    () => staffPasscode && isSameText(parameters.text("delete_confirm"), staffPasscode),
  );
  if (!isRight) throw new ServiceError(403, refusal, "This isn't the passcode of Kivora's staff.");
}
