import { readFileSync } from "node:fs";
import type { Context } from "hono";
import type { Service } from "../service";
import type { Subsystem } from "../subsystem";

/** Seconds. A page that tries again later than this has been told that it failed long ago. */
const KEPT_FOR = 24 * 3600;

export const keptAnswers: Subsystem = {
  schema: readFileSync(new URL("schema.sql", import.meta.url), "utf8"),
};

/**
 * One deed, one effect. A page whose answer was lost sends the same request again, with the same `Idempotency-Key`: it
 * gets the answer of the first one, which may still be at work. What was refused or has failed is tried anew.
 */
export class KeptAnswers {
  readonly #running = new Map<string, Promise<void>>();

  constructor(private readonly service: Service) {}

  /** Refusals are thrown, or `isDone` knows them. */
  async once<Answer>(
    context: Context,
    run: () => Answer | Promise<Answer>,
    isDone: (answer: Answer) => boolean = () => true,
  ): Promise<Answer> {
    const deed = this.#nameOf(context);
    if (!deed) return run();
    while (this.#running.has(deed)) await this.#running.get(deed);
    const kept = this.#find(deed);
    if (kept !== undefined) return JSON.parse(kept) as Answer;
    let end = () => {};
    this.#running.set(deed, new Promise((resolve) => (end = resolve)));
    try {
      const answer = await run();
      if (isDone(answer)) this.#keep(deed, JSON.stringify(answer ?? null));
      return answer;
    } finally {
      this.#running.delete(deed);
      end();
    }
  }

  /** Whoever doesn't hold the token gets nothing for the key. The address says what a file is for. */
  #nameOf({ req }: Context): string | undefined {
    const key = req.header("idempotency-key");
    const { pathname, searchParams } = new URL(req.url);
    // Each try of a visitor brings a new proof that a person sends it.
    searchParams.delete("g_recaptcha_response");
    const parts = [req.header("authorization"), pathname, searchParams, key];
    return key && this.service.secrets.sign(parts.join("\n"));
  }

  #find(deed: string): string | undefined {
    const { db, secrets, now } = this.service;
    const row = db.get<{ answer: string }>(
      "SELECT answer FROM kept_answer WHERE deed = @deed AND create_date > @since",
      { deed, since: now() - KEPT_FOR },
    );
    return row && secrets.unseal(row.answer);
  }

  /** Sealed, since sign-ins answer tokens. */
  #keep(deed: string, answer: string): void {
    const { db, secrets, now } = this.service;
    try {
      db.run("DELETE FROM kept_answer WHERE create_date <= @since", { since: now() - KEPT_FOR });
      db.put("kept_answer", { deed, answer: secrets.seal(answer), create_date: now() });
    } catch (error) {
      // The deed is done all the same.
      console.error("An answer could not be kept:", error);
    }
  }
}
