import type { ClassJoinCode, ClassShortCode } from "../../src/core/records/class_students";
import type { ClassInfo } from "../../src/core/records/class_info";
import {
  SIGN_IN_ERRORS,
  type SignedInClass,
  type SignedInPerson,
  type SignInDemand,
} from "../../src/core/records/sign_in";
import { findHomeCode } from "../people/home_codes";
import { deviceOf, type ApiRequest } from "../http/api";
import { gone, ServiceError } from "../http/errors";
import type { PersonSession } from "../rights";
import { findClassCode, shownCode, type ClassCode } from "../people/class_codes";
import { addStudent } from "../people/membership";
import { presentClass } from "../people/present_class";
import { runningClass } from "../people/requested_class";
import { classRow } from "../people/rows";
import { signsInByCode } from "../people/rights";
import type { Service } from "../service";
import { findSession, startSession } from "../sessions";
import { countFailures, guess, noteFailure } from "../slow_down";
import { isInLaunch } from "./launches";
import { isRecaptchaToken, useRecaptchaToken } from "./recaptcha";
import { signInPerson } from "./signed_in";

/** Wrong codes from one address after which each further guess costs a reCAPTCHA. A whole class mistypes together. */
const FREE_TYPED_CODES = 10;
/** Wrong join codes after which one has to wait: the page has no reCAPTCHA there. */
const FREE_JOIN_CODES = 20;

/** The box for codes takes three kinds: of the class, of a student at home, and for joining with an account. */
export function signInWithTypedCode(request: ApiRequest): SignedInClass | SignedInPerson | SignInDemand {
  const { service, parameters, context } = request;
  const subject = `class codes from ${deviceOf(context).address}`;
  const recaptcha = parameters.optionalText("g_recaptcha_response");
  if (countFailures(service, subject) >= FREE_TYPED_CODES && !isRecaptchaToken(service, recaptcha)) {
    return { recaptcha_required: true };
  }
  useRecaptchaToken(recaptcha);
  const typed = parameters.text("class_code");
  const studentAtHome = findHomeCode(service, typed);
  if (studentAtHome) {
    const { person_id, code_hash } = studentAtHome;
    return signInPerson(request, person_id, "home_learning", { homeCode: code_hash });
  }
  const code = findClassCode(service, typed, ["text", "join"]);
  if (!code) {
    noteFailure(service, subject);
    throw unknownCode();
  }
  if (code.kind === "join") {
    throw new ServiceError(
      SIGN_IN_ERRORS.joinCodeInClassCodeBox,
      "This code joins you to a class",
      "Please sign in or create an account first.",
    );
  }
  return signInClass(request, code);
}

/** Scanned codes are too long to be guessed. */
export function signInWithScannedCode(request: ApiRequest): SignedInClass {
  const { service, parameters } = request;
  const code = findClassCode(service, parameters.text("qr_code"), ["qr"]);
  if (!code) throw unknownCode();
  return signInClass(request, code);
}

/** Once students have accounts of their own, an old poster doesn't open them. */
function signInClass(
  request: ApiRequest,
  { class_id: classId, giver_id: giverId }: ClassCode,
): SignedInClass {
  const { service, db, context } = request;
  if (!signsInByCode(db, classId)) throw unknownCode();
  const class_token = startSession(service, {
    classId,
    giverId,
    method: "class_code",
    isLti: isInLaunch(request),
    device: deviceOf(context),
  });
  const session = findSession(service, class_token);
  return { class: presentClass(service, classRow(db, classId)!, session), class_token };
}

/** A student with an account of their own becomes a member of the class. */
export function joinClass({ service, db, parameters, session }: ApiRequest<PersonSession>): {
  class: ClassInfo;
} {
  const { class_id } = findJoinCode(service, parameters.text("join_code"), session.personId);
  addStudent(service, class_id, session.personId);
  return { class: presentClass(service, classRow(db, class_id)!, session) };
}

/** `guesser` is the person or address that has to wait after too many wrong codes. */
export function findJoinCode(service: Service, typed: string, guesser: string): ClassCode {
  const subject = `join codes from ${guesser}`;
  const code = guess(service, { subject, free: FREE_JOIN_CODES, isOneOfMany: true }, () =>
    findClassCode(service, typed, ["join"]),
  );
  if (!code) throw unknownCode();
  return code;
}

function unknownCode(): ServiceError {
  return gone("This code doesn't work", "Please check it, or ask your teacher for a new one.");
}

/** The code that a teacher shows to the class, with the seconds it still lives. */
export function shownClassCode(request: ApiRequest<PersonSession>): ClassShortCode {
  const { service, session } = request;
  const { class_id } = runningClass(request);
  const { code, expire_date } = shownCode(service, "text", class_id, session.personId);
  const seconds = expire_date ? Math.floor(expire_date - service.now()) : 3600;
  return {
    short_code: code,
    short_code_length_text: "1 hour",
    short_code_age: seconds,
    expiration_time: seconds,
  };
}

export function shownJoinCode(request: ApiRequest<PersonSession>): ClassJoinCode {
  const { service, session } = request;
  const { class_id } = runningClass(request);
  const { code, expire_date } = shownCode(service, "join", class_id, session.personId);
  return {
    join_code: code,
    join_code_length_text: "7 days",
    join_code_end_date: Math.floor(expire_date ?? service.now() + 7 * 24 * 3600),
  };
}
