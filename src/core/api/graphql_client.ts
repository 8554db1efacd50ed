import { type Client, createClient, type ExecutionResult } from "graphql-ws";
import { observable, runInAction } from "mobx";
import { gqlPost, type GqlRequest } from "./gql_post";
import type { ApiResult } from "./rest_client";

/** For whom a connection is opened; asked anew at each. */
export interface ConnectionIdentity {
  authToken?: string;
  classCodeStudentId?: string;
}

interface Subscriber<Data> {
  next(data: Data): void;
  error?(error: unknown): void;
}

const CONNECTION_LIMIT_MS = 10_000;
const FIRST_DELAY_MS = 5_000;
const LONGEST_DELAY_MS = 60_000;

const QUERY_ATTEMPTS = 3;
const QUERY_DELAY_MS = 500;

/** Gateways in front of the service drop connections with these words, outside the protocol. */
const GATEWAY_WARNINGS: Record<string, string | undefined> = {
  "Endpoint request timed out": "Received ApiGateway 504 timeout message, ignoring",
  "Internal server error": "Received Internal server error (most likely throttled)",
};

/**
 * Queries and mutations go over HTTP, subscriptions over a socket that opens with the first of them, comes back
 * after a drop and closes with the last.
 */
export class GraphqlClient {
  /** Subscriptions go on through a drop, but what was sent meanwhile is lost: load it when this is true again. */
  @observable accessor isConnected = false;

  #client?: Client;
  #socket?: WebSocket;
  readonly #ends = new Set<() => void>();

  constructor(
    private readonly socketUrl: string,
    private readonly identify: () => ConnectionIdentity,
  ) {}

  /** Resolves to everything that the reply holds. A query that got no proper reply is sent again, a mutation never. */
  async request<Data>(request: GqlRequest): Promise<ApiResult<Data>> {
    const attempts = /^\s*mutation\b/m.test(request.query) ? 1 : QUERY_ATTEMPTS;
    for (let attempt = 1; ; attempt++) {
      const reply = await gqlPost<Data>(request, true);
      if (reply.error?.suggestedAction !== "retry" || attempt === attempts) return reply;
      await new Promise((done) => setTimeout(done, attempt * QUERY_DELAY_MS));
    }
  }

  /** Answers the function that ends the subscription. */
  subscribe<Data>(request: GqlRequest, subscriber: Subscriber<Data>): () => void {
    this.#client ??= this.#createClient();
    const unsubscribe = this.#client.subscribe<Data>(request, {
      next: ({ data, errors }: ExecutionResult<Data>) => {
        if (errors) subscriber.error?.(errors);
        else if (data) subscriber.next(data);
      },
      error: (error) => {
        this.#ends.delete(end);
        subscriber.error?.(error);
      },
      complete: () => this.#ends.delete(end),
    });
    const end = () => {
      this.#ends.delete(end);
      unsubscribe();
    };
    this.#ends.add(end);
    return end;
  }

  unsubscribeAll(): void {
    for (const end of [...this.#ends]) end();
  }

  /** Ends all subscriptions; the next one connects anew, as whoever is signed in then. */
  close(): void {
    const client = this.#client;
    this.#client = undefined;
    this.#setSocket(undefined);
    this.unsubscribeAll();
    // A connection that is just being made closes as well.
    Promise.resolve(client?.dispose()).catch(() => {});
  }

  /** Drops the socket; a new one goes on with the same subscriptions. */
  reconnect(): void {
    this.#client?.terminate();
  }

  /** Gateways close sockets on which nothing is said for a while. */
  ping(): void {
    if (this.#socket && this.#socket.readyState !== WebSocket.CONNECTING) {
      this.#socket.send(JSON.stringify({ type: "ping" }));
    }
  }

  #setSocket(socket: WebSocket | undefined): void {
    this.#socket = socket;
    runInAction(() => (this.isConnected = socket !== undefined));
  }

  #createClient(): Client {
    let retryCount = 0;
    let connectionLimit: ReturnType<typeof setTimeout>;
    // After a close, the events of the old client no longer count.
    const isCurrent = () => this.#client === client;
    const client: Client = createClient({
      url: this.socketUrl,
      webSocketImpl: createSocketClass(() => client.terminate()),
      connectionParams: () => ({ retryCount, ...this.identify() }),
      retryAttempts: Infinity,
      shouldRetry: () => true,
      retryWait: async (retries) => {
        retryCount = retries + 1;
        await new Promise((done) => setTimeout(done, getReconnectionDelay(retries)));
      },
      on: {
        connecting: () => {
          connectionLimit = setTimeout(() => client.terminate(), CONNECTION_LIMIT_MS);
        },
        connected: (socket) => {
          clearTimeout(connectionLimit);
          retryCount = 0;
          if (isCurrent()) this.#setSocket(socket as WebSocket);
        },
        closed: () => {
          clearTimeout(connectionLimit);
          if (isCurrent()) this.#setSocket(undefined);
        },
      },
    });
    return client;
  }
}

/** Longer from time to time, and by chance, so that a service that comes back isn't overrun. */
export function getReconnectionDelay(retries: number, random = Math.random()): number {
  const delay = Math.min(FIRST_DELAY_MS * 1.5 ** retries, LONGEST_DELAY_MS);
  return delay * (0.5 + random);
}

/** A socket that asks for no subprotocol, and keeps from the protocol whatever isn't part of it. */
function createSocketClass(terminate: () => void): typeof WebSocket {
  return class extends WebSocket {
    constructor(url: string | URL) {
      super(url);
      // Added before any other listener: one such message would end all subscriptions for good.
      this.addEventListener("message", (event: MessageEvent<string>) => {
        const message = parse(event.data);
        if (message?.type) return;
        event.stopImmediatePropagation();
        const warning = GATEWAY_WARNINGS[message?.message ?? ""];
        if (!warning) throw new Error(`Unknown message on the GraphQL socket: ${event.data}`);
        console.warn(warning);
        terminate();
      });
    }
  };
}

function parse(text: string): { type?: string; message?: string } | null {
  try {
    return JSON.parse(text) as { type?: string; message?: string } | null;
  } catch {
    return null;
  }
}
