import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll } from "vitest";
import type { ErrorDict } from "./http/errors";
import { startServer, type RunningService } from "./server";
import { startSession } from "./sessions";

type Params = Record<string, string | number | boolean | object | null | undefined>;

/** A running service with demo data of its own, for the tests of one file. */
export async function startTestService() {
  const dataFolder = await mkdtemp(join(tmpdir(), "kivora-service-"));
  const running = await startServer({ port: 0, dataFolder });
  afterAll(async () => {
    await running.stop();
    await rm(dataFolder, { recursive: true, force: true });
  });
  return {
    ...running,
    visitor: new Caller(running),
    /** Somebody who is signed in, on a device of their own. */
    as: (personId: string, method = "password") =>
      new Caller(running, startSession(running.service, { personId, method })),
    /** A device of the class, on which a student may have picked their name. */
    asClass: (classId: string, studentId?: string) =>
      new Caller(running, startSession(running.service, { classId, method: "class_code" }), studentId),
  };
}

export interface Reply<Response = Record<string, any>> {
  /** "OK", the code of a refusal with words, or the HTTP status of one without. */
  outcome: "OK" | number;
  response: Response;
  error?: ErrorDict;
}

export class Caller {
  constructor(
    private readonly running: RunningService,
    readonly token?: string,
    private readonly studentId?: string,
  ) {}

  get<Response = Record<string, any>>(path: string, params: Params = {}): Promise<Reply<Response>> {
    return this.#ask(`${path}?${this.#encode(params)}`, { method: "GET" });
  }

  /** Parameters as form text, as most screens send them. */
  post<Response = Record<string, any>>(path: string, params: Params = {}): Promise<Reply<Response>> {
    return this.#ask(path, { method: "POST", body: this.#encode(params) });
  }

  fetch(path: string, init: RequestInit = {}): Promise<globalThis.Response> {
    const headers = new Headers(init.headers);
    if (this.token) headers.set("authorization", `Bearer ${this.token}`);
    if (this.studentId) headers.set("classCodeStudentId", this.studentId);
    return fetch(new URL(path, this.running.url), { ...init, headers });
  }

  async #ask<Response>(path: string, init: RequestInit): Promise<Reply<Response>> {
    const reply = await this.fetch(path, init);
    const text = await reply.text();
    const envelope = (text.startsWith("{") ? JSON.parse(text) : {}) as {
      status?: string;
      response: Response;
      error_dict?: ErrorDict;
    };
    const { status, response, error_dict: error } = envelope;
    return { outcome: status === "OK" ? "OK" : (error?.error_code ?? reply.status), response, error };
  }

  #encode(params: Params): URLSearchParams {
    const encoded = new URLSearchParams(this.studentId ? { user_id: this.studentId } : {});
    for (const [name, value] of Object.entries(params)) {
      if (value !== undefined && value !== null) {
        encoded.set(name, typeof value === "object" ? JSON.stringify(value) : String(value));
      }
    }
    return encoded;
  }
}
