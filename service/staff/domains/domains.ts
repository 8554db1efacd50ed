import type { DomainRecord, Infographic } from "../../../src/core/records/domains";
import { validateEmail } from "../../../src/core/shared/validate_email";
import type { ApiRequest } from "../../http/api";
import { gone, refused, ServiceError } from "../../http/errors";
import type { PersonSession, Session } from "../../rights";
import { isStaff } from "../../people/rights";
import { countFailures, noteFailure } from "../../slow_down";
import { findInfographic, makeSchoolInfographic, shareUrl } from "./infographic";
import { IS_IN_DOMAIN, usageOf } from "./usage";

const MOST_LISTED = 100;
const MOST_ADDRESSES = 20;
/** Within a quarter of an hour. */
const MOST_MAILINGS = 5;

/** People also paste a whole address, or one of a web page. */
function requestedDomain({ parameters }: ApiRequest<Session>, name = "domain"): string {
  const typed = parameters.text(name).trim().toLowerCase();
  return typed.replace(/^.*@|^https?:\/\/(www\.)?/, "").split("/")[0]!;
}

/** How Kivora is used there is for everybody who is signed in, who uses it for staff alone. */
export function lookUpDomain(request: ApiRequest<Session>): DomainRecord {
  const { db, session } = request;
  const domain = requestedDomain(request);
  const domain_stats = { domain, ...usageOf(db, { domain }) };
  if (!isStaff(db, session.personId)) return { domain_stats };
  const idsOf = (sql: string) =>
    db.column(`SELECT DISTINCT ${sql} AND ${IS_IN_DOMAIN} ORDER BY 1 LIMIT ${MOST_LISTED}`, {
      domain,
    });
  const administers = (role: string) =>
    idsOf(`scope_id AS id FROM person JOIN person_role USING (person_id) WHERE role = '${role}'`);
  const teaches = "class JOIN class_teacher USING (class_id) JOIN person USING (person_id)";
  return {
    domain_stats,
    districts: administers("district_admin"),
    orgs: [
      ...new Set([
        ...administers("org_admin"),
        ...idsOf(`org_id AS id FROM ${teaches} WHERE org_id IS NOT NULL`),
      ]),
    ],
    classes: idsOf(`class_id AS id FROM ${teaches} WHERE 1`),
    people: idsOf("person_id AS id FROM person WHERE 1"),
  };
}

export function domainInfographic(request: ApiRequest<Session>): Promise<Infographic> {
  const domain = requestedDomain(request);
  return makeSchoolInfographic(request, { domain }, request.parameters.typed("title_str") || domain);
}

/**
 * Only pictures of ours, and without the title that somebody gave them: whoever writes to strangers in Kivora's name
 * doesn't choose what they read.
 */
export function mailInfographic({ service, parameters, session }: ApiRequest<PersonSession>): true {
  const addresses = [...new Set(parameters.list("email_addresses").map((address) => address.trim()))];
  const found = findInfographic(service, parameters.text("infographic_url"));
  if (!found) throw gone("This infographic no longer exists.");
  if (!addresses.length) throw refused("Please enter an email address.");
  const wrong = addresses.find((address) => !validateEmail(address));
  if (wrong) throw refused("This is no email address.", wrong);
  if (addresses.length > MOST_ADDRESSES) throw refused(`Please enter at most ${MOST_ADDRESSES} addresses.`);
  // Whoever is signed in may send them, to anybody.
  const subject = `infographics of ${session.personId}`;
  if (countFailures(service, subject) >= MOST_MAILINGS) {
    throw new ServiceError(
      429,
      "These are many mails.",
      "Please wait a quarter of an hour before you go on.",
    );
  }
  noteFailure(service, subject);
  for (const to of addresses) {
    service.outbox.send({
      to,
      subject: "Your infographic from Kivora",
      link: shareUrl(service, found.name),
      text: "Here is your copy of what a school or district does with Kivora.",
    });
  }
  return true;
}
