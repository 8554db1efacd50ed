import type { HttpBindings } from "@hono/node-server";
import { getConnInfo } from "@hono/node-server/conninfo";
import type { Context, Hono } from "hono";
import { getCookie } from "hono/cookie";
import type { Access, Session } from "../rights";
import { pauseAfter, takeTurn } from "../pauses";
import type { Service } from "../service";
import { actFor, findSession, type Device } from "../sessions";
import { invalidSession, isRefusal, NoAccess, NotFound, refused, ServiceError, tooMuch } from "./errors";
import { readFormText } from "./form_text";
import { isRecord, readJson } from "./json_values";
import { KeptAnswers } from "./kept_answers";
import { Parameters } from "./parameters";
import { readBody } from "./read_body";
import { refusalPage } from "./refusal_page";
import { replyWith } from "./reply_in_pieces";

export interface ApiRequest<Who = Session | null> {
  service: Service;
  db: Service["db"];
  parameters: Parameters;
  /** Who asks, as the token says; never what the request claims. */
  session: Who;
  context: Context;
}

type Handler<Who> = (request: ApiRequest<Who>) => unknown;

/** Bytes of parameters: rosters and pictures as text are large, a visitor has nothing large to say. */
const MOST_PARAMETERS = { session: 10_000_000, visitor: 1_000_000 };

/** Each subsystem declares its addresses here: what a handler returns becomes `response` of the envelope. */
export class Api {
  /** Everything declared, for the test that compares it with what the page calls. */
  readonly paths = new Set<string>();
  /** Each says what a scanned code stands for, if it is one of its subsystem's. */
  readonly scanners: ((request: ApiRequest, code: string) => object | undefined)[] = [];

  constructor(
    /** For addresses outside of /api/: files, pages of the outside services. */
    readonly app: Hono,
    private readonly service: Service,
    readonly answers = new KeptAnswers(service),
  ) {}

  get<Who>(path: `/api/${string}`, access: Access<Who>, handler: Handler<Who>): void {
    this.paths.add(path);
    this.app.get(path, (context) => this.#reply(context, access, handler));
  }

  /** A GET that does something, such as sending a mail. */
  getOnce<Who>(path: `/api/${string}`, access: Access<Who>, handler: Handler<Who>): void {
    this.get(path, access, this.#once(handler));
  }

  /** A page that got no answer sends the same again, or asks for its fate: it is done once. */
  post<Who>(path: `/api/${string}`, access: Access<Who>, handler: Handler<Who>): void {
    this.#post(path, access, this.#once(handler));
  }

  /** What has become of something that a page has sent. */
  tellFates(path: `/api/${string}`, access: Access<Session | null>): void {
    this.#post(path, access, (request) => {
      const mayStillCome = request.parameters.flag("may_still_come");
      return this.answers.tell(request.context, { asker: askerOf(request), mayStillCome });
    });
  }

  #post<Who>(path: `/api/${string}`, access: Access<Who>, handler: Handler<Who>): void {
    this.paths.add(path);
    this.app.post(path, (context) => this.#reply(context, access, handler));
  }

  #once<Who>(handler: Handler<Who>): Handler<Who> {
    return (request) =>
      this.answers.once(request.context, {
        asker: askerOf(request),
        run: () => handler(request),
        isDone: (answer) => !(answer instanceof Response),
      });
  }

  /**
   * A GET that the browser opens itself, to show or save what comes. It can't send the token, so here, and only
   * here, the cookie with the token counts. The handler returns a Response.
   */
  open<Who>(
    path: `/${"api" | "pages" | "admin/pages" | "a"}/${string}`,
    access: Access<Who>,
    handler: Handler<Who>,
  ): void {
    this.paths.add(path);
    this.app.get(path, async (context) => {
      try {
        return (await this.#handle(
          context,
          access,
          handler,
          tokenOf(context) ?? cookieTokenOf(context),
        )) as Response;
      } catch (error) {
        if (error instanceof NoAccess) {
          return context.html(refusalPage("Your account has no access to this."), 403);
        }
        if (!(error instanceof ServiceError)) throw error;
        const { error_title, error_message } = error.errorDict;
        return context.html(refusalPage(error_title, error_message), 400);
      }
    });
  }

  async #reply<Who>(context: Context, access: Access<Who>, handler: Handler<Who>): Promise<Response> {
    const reply = await this.#answer(context, access, handler);
    // Browsers read an answer only when all is sent: a large file that is refused would look like a lost connection.
    const { body, bodyUsed } = context.req.raw;
    if (!bodyUsed) await body?.pipeTo(new WritableStream()).catch(() => {});
    return reply;
  }

  async #answer<Who>(context: Context, access: Access<Who>, handler: Handler<Who>): Promise<Response> {
    try {
      const response = await this.#handle(context, access, handler, tokenOf(context));
      if (response instanceof Response) return response;
      return replyWith(context, { status: "OK", response: response ?? {} });
    } catch (error) {
      if (error instanceof ServiceError)
        return context.json({ status: "ERROR", error_dict: error.errorDict });
      if (error instanceof NoAccess) return context.json({ status: "ERROR" }, 403);
      if (error instanceof NotFound) return context.json({ status: "ERROR" }, 404);
      throw error;
    }
  }

  async #handle<Who>(
    context: Context,
    access: Access<Who>,
    handler: Handler<Who>,
    token: string | undefined,
  ): Promise<unknown> {
    const { service } = this;
    const findOut = () => (token ? findSession(service, token, deviceOf(context).address) : null);
    const isKnown = findOut() !== null;
    if (token && !isKnown && !access.admitsVisitors) throw invalidSession();
    const parameters = await readParameters(
      context,
      isKnown ? MOST_PARAMETERS.session : MOST_PARAMETERS.visitor,
    );
    const studentId = parameters.optionalText("class_user_id") ?? parameters.optionalText("user_id");
    await takeTurn();
    // Nobody would read the answer to a question. What somebody has sent is done all the same.
    if (context.req.method === "GET" && hasGone(context)) throw new NotFound();
    // Asked anew, as the sign-in may have ended while the request arrived, or while a file of it did.
    const identify = () => access(actFor(service, findOut(), studentId));
    try {
      return await handler({ service, db: service.db, parameters, session: identify(), context });
    } catch (error) {
      if (!isRefusal(error)) identify();
      throw error;
    }
  }
}

function askerOf({ context, session }: ApiRequest<unknown>): string {
  const { personId, classId } = (session ?? {}) as { personId?: string; classId?: string };
  return personId ?? classId ?? deviceOf(context).address ?? "";
}

function tokenOf(context: Context): string | undefined {
  return context.req.header("authorization")?.replace(/^Bearer\s*/, "") || undefined;
}

function cookieTokenOf(context: Context): string | undefined {
  try {
    return String(JSON.parse(getCookie(context, "authToken") ?? ""));
  } catch {
    return undefined;
  }
}

export function deviceOf(context: Context): Device {
  return {
    userAgent: context.req.header("user-agent"),
    address: getConnInfo(context).remote.address,
  };
}

const hasGone = ({ env }: Context) => Boolean((env as HttpBindings).incoming.socket.destroyed);

/** Bodies that are neither form text nor JSON (zips, media) are left to the handler. */
async function readParameters(context: Context, most: number): Promise<Parameters> {
  const values: [string, unknown][] = readFormText(Buffer.from(new URL(context.req.url).search.slice(1)));
  const type = context.req.header("content-type") ?? "";
  if (context.req.method === "POST" && (!type || /json|x-www-form-urlencoded|text\/plain/.test(type))) {
    const body = await readBody(context.req.raw, most, tooMuch);
    await pauseAfter(body.length);
    if (/^\s*\{/.test(body.toString("latin1", 0, 100))) {
      const record = readJson(new TextDecoder().decode(body));
      if (!isRecord(record)) throw refused("The request could not be read.");
      for (const entry of Object.entries(record)) values.push(entry);
    } else {
      for (const field of readFormText(body)) values.push(field);
    }
    await pauseAfter(body.length);
  }
  return new Parameters(values);
}
