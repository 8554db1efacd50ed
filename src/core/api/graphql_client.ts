import type { Client, ExecutionResult } from "graphql-ws";
import { observable, runInAction } from "mobx";
import { scriptOnDemand } from "../utils/load_on_demand";
import type { GqlRequest } from "./gql_post";

/** For whom a connection is opened; asked anew at each. */
export interface ConnectionIdentity {
  authToken?: string;
  classCodeStudentId?: string;
}

interface Subscriber<Data> {
  next(data: Data): void;
  error?(error: unknown): void;
}

const loadSocketClient = scriptOnDemand(() => import("./graphql_socket"));

/** Subscriptions share a socket that opens with the first of them, comes back after a drop and closes with the last. */
export class GraphqlClient {
  /** Subscriptions go on through a drop, but what was sent meanwhile is lost: load it when this is true again. */
  @observable accessor isConnected = false;
  /** The service lets nobody listen with this sign-in: most likely it has ended. The client goes on trying. */
  @observable accessor isRefused = false;

  #client?: Promise<Client>;
  #socket?: WebSocket;
  readonly #ends = new Set<() => void>();

  constructor(
    private readonly socketUrl: string,
    private readonly identify: () => ConnectionIdentity,
  ) {}

  /** Answers the function that ends the subscription. */
  subscribe<Data>(request: GqlRequest, subscriber: Subscriber<Data>): () => void {
    let unsubscribe: (() => void) | undefined;
    const end = () => {
      this.#ends.delete(end);
      unsubscribe?.();
    };
    const fail = (error: unknown) => {
      this.#ends.delete(end);
      subscriber.error?.(error);
    };
    this.#ends.add(end);
    this.#client ??= this.#createClient();
    this.#client.then((client) => {
      if (!this.#ends.has(end)) return;
      unsubscribe = client.subscribe<Data>(request, {
        next: ({ data, errors }: ExecutionResult<Data>) => {
          if (errors) subscriber.error?.(errors);
          else if (data) subscriber.next(data);
        },
        error: fail,
        complete: () => this.#ends.delete(end),
      });
    }, fail);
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
    client?.then((opened) => opened.dispose()).catch(() => {});
  }

  /** Drops the socket; a new one goes on with the same subscriptions. */
  reconnect(): void {
    this.#client?.then((client) => client.terminate()).catch(() => {});
  }

  /** Gateways close sockets on which nothing is said for a while. */
  ping(): void {
    if (this.#socket && this.#socket.readyState !== WebSocket.CONNECTING) {
      this.#socket.send(JSON.stringify({ type: "ping" }));
    }
  }

  #setSocket(socket: WebSocket | undefined, isRefused = false): void {
    this.#socket = socket;
    runInAction(() => {
      this.isConnected = socket !== undefined;
      this.isRefused = isRefused;
    });
  }

  /** Nobody subscribes to anything before they have signed in, so the protocol comes in a script of its own. */
  #createClient(): Promise<Client> {
    // After a close, the events of the old client no longer count.
    const isCurrent = () => this.#client === creation;
    const creation = loadSocketClient().then(({ createSocketClient }) =>
      createSocketClient(
        this.socketUrl,
        this.identify,
        (...state) => isCurrent() && this.#setSocket(...state),
      ),
    );
    creation.catch(() => {
      if (isCurrent()) this.#client = undefined;
    });
    return creation;
  }
}
