import type { Context, Hono } from "hono";
import type { Access, Session } from "../rights";
import { findSession } from "../sessions";
import type { Service } from "../service";
import { invalidSession, NoAccess, ServiceError } from "./errors";
import { Parameters } from "./parameters";

export interface ApiRequest<Who = Session | null> {
  service: Service;
  db: Service["db"];
  parameters: Parameters;
  /** Who asks, as the token says; never what the request claims. */
  session: Who;
  context: Context;
}

type Handler<Who> = (request: ApiRequest<Who>) => unknown;

const LARGEST_PARAMETERS = 2_000_000;

/** Each subsystem declares its addresses here: what a handler returns becomes `response` of the envelope. */
export class Api {
  constructor(
    private readonly app: Hono,
    private readonly service: Service,
  ) {}

  get<Who>(path: `/api/${string}`, access: Access<Who>, handler: Handler<Who>): void {
    this.app.get(path, (context) => this.#answer(context, access, handler));
  }

  post<Who>(path: `/api/${string}`, access: Access<Who>, handler: Handler<Who>): void {
    this.app.post(path, (context) => this.#answer(context, access, handler));
  }

  async #answer<Who>(context: Context, access: Access<Who>, handler: Handler<Who>): Promise<Response> {
    try {
      const token = context.req.header("authorization")?.replace(/^Bearer /, "");
      const session = token ? findSession(this.service, token) : null;
      if (token && !session && !access.admitsVisitors) throw invalidSession();
      const response = await handler({
        service: this.service,
        db: this.service.db,
        parameters: await readParameters(context),
        session: access(session),
        context,
      });
      if (response instanceof Response) return response;
      return context.json({ status: "OK", response: response ?? {} });
    } catch (error) {
      if (error instanceof ServiceError)
        return context.json({ status: "ERROR", error_dict: error.errorDict });
      if (error instanceof NoAccess) return context.json({ status: "ERROR" }, 403);
      throw error;
    }
  }
}

/** Bodies that are neither form text nor JSON (zips, media) are left to the handler. */
async function readParameters(context: Context): Promise<Parameters> {
  const values: [string, unknown][] = [...new URL(context.req.url).searchParams];
  const type = context.req.header("content-type") ?? "";
  if (context.req.method === "POST" && (!type || /json|x-www-form-urlencoded|text\/plain/.test(type))) {
    const text = await context.req.text();
    if (text.length > LARGEST_PARAMETERS) throw new ServiceError(413, "That is too much at once.");
    if (/^\s*\{/.test(text)) {
      try {
        values.push(...Object.entries(JSON.parse(text) as Record<string, unknown>));
      } catch {
        throw new ServiceError(400, "The request could not be read.");
      }
    } else {
      values.push(...new URLSearchParams(text));
    }
  }
  return new Parameters(values);
}
