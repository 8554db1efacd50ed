import { startTask, taskKind } from "../../core/tasks";
import { ServiceError } from "../../http/errors";
import type { PersonSession } from "../../rights";
import type { StaffRequest } from "../rights";

/** `noteDeed` takes it like a request. */
export interface Job<Param> extends Pick<StaffRequest, "service" | "db"> {
  session: Pick<PersonSession, "personId">;
  param: Param;
}

interface JobKind<Param> {
  /** Stays the same for ever, as a job goes on when the service starts again. */
  name: string;
  /** Of the mail. */
  subject: string;
  /** Answers what the mail says. What is done already when it begins anew must stay as it is. */
  work: (job: Job<Param>) => Answer | Promise<Answer>;
}

type Answer = string | { text: string; link: string };

interface Outcome {
  text?: string;
  link?: string;
  isRefused?: boolean;
}

/**
 * Makes the function that starts work for which nobody waits. Whoever starts it gets a mail when it has ended, however
 * it went:
 *
 *     const copying = staffJob<{ from: string; to: string }>({ name: "copy_library", subject: …, work: … });
 *     copying(request, { from, to });
 */
export function staffJob<Param extends Record<string, unknown>>({ name, subject, work }: JobKind<Param>) {
  const kind = taskKind({
    name: `staff.${name}`,
    async work(service, { person_id: personId, param }): Promise<Outcome> {
      const job = { service, db: service.db, session: { personId }, param: JSON.parse(param) as Param };
      try {
        const answer = await work(job);
        return typeof answer === "string" ? { text: answer } : answer;
      } catch (error) {
        if (!(error instanceof ServiceError)) throw error;
        const { error_title, error_message } = error.errorDict;
        return { text: [error_title, error_message].filter(Boolean).join("\n"), isRefused: true };
      }
    },
    mail(_service, { result }) {
      const { text, link, isRefused } = JSON.parse(result ?? "{}") as Outcome;
      return {
        subject: text && !isRefused ? subject : `Not done: ${subject}`,
        text: text ?? "Something went wrong. Please look at what has been done, and try again.",
        link,
      };
    },
  });
  return ({ service, session }: StaffRequest, param: Param): void => {
    startTask(service, {
      personId: session.personId,
      param,
      work: kind,
      isMailed: true,
    });
  };
}
