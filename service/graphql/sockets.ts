import { randomUUID } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import { GraphQLError } from "graphql";
import { makeServer, type ServerOptions } from "graphql-ws";
import { WebSocketServer, type WebSocket } from "ws";
import { inBackground } from "../background";
import { withBudget } from "../budget";
import { takeTurn } from "../pauses";
import type { Session } from "../rights";
import type { Service } from "../service";
import { actFor, findSession, isStillOpen, SESSION_ENDED } from "../sessions";

const FORBIDDEN = 4403;
/** Milliseconds between the service's own checks that a socket is still there. */
const HEARTBEAT = 30_000;
/** Bytes of one request. */
export const LARGEST_MESSAGE = 1_000_000;

/** Every message is made ready for each subscription of each tab. A page has eight of them. */
const MOST_SUBSCRIPTIONS = 30;
const MOST_TABS = 50;

interface Connection {
  socket: WebSocket;
  session?: Session;
  /** Whether whoever began to listen may still do so: a sign-in ends, and a student leaves the class of the device. */
  isTheirs?(): boolean;
}

export interface Sockets {
  /** Takes over a connection that asked for the socket's address. */
  connect(request: IncomingMessage, stream: Duplex, head: Buffer): void;
  close(): void;
}

/** What pages subscribe to. A socket ends with the session that opened it. */
export function openSockets(
  service: Service,
  options: ServerOptions<Record<string, unknown>, Connection>,
  contextFor: (session: Session) => object,
): Sockets {
  const server = makeServer<Record<string, unknown>, Connection>({
    ...options,
    onConnect: ({ connectionParams, extra }) => {
      const { authToken, classCodeStudentId } = connectionParams ?? {};
      const session = typeof authToken === "string" ? findSession(service, authToken) : null;
      if (!session) return false;
      const tabs = [...connections].filter((other) => other.session?.sessionId === session.sessionId);
      if (tabs.length >= MOST_TABS) return false;
      const identify = () => actFor(service, session, String(classCodeStudentId))!;
      const { personId } = (extra.session = identify());
      extra.isTheirs = () => isStillOpen(service, authToken as string) && identify().personId === personId;
      return true;
    },
    onNext: ({ extra }) => {
      // The page then asks whether it is still signed in, and listens as who it is now.
      if (!extra.isTheirs!()) extra.socket.close(FORBIDDEN, "Signed out");
    },
    onSubscribe: ({ subscriptions }) =>
      Object.keys(subscriptions).length > MOST_SUBSCRIPTIONS
        ? [new GraphQLError("This page listens to too much at once.")]
        : undefined,
    context: ({ extra }) => ({ ...contextFor(extra.session!) }),
  });

  const sockets = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE });
  const connections = new Set<Connection>();
  sockets.on("connection", (socket) => {
    const connection: Connection = { socket };
    const name = randomUUID();
    connections.add(connection);
    const heartbeat = setInterval(() => socket.ping(), HEARTBEAT);
    socket.on("error", () => socket.terminate());
    const closed = server.opened(
      {
        // The page asks for no subprotocol, but speaks this one.
        protocol: "graphql-transport-ws",
        // Whoever reads slowly gets the next answer later: many large ones would fill the memory.
        send: (text) => new Promise((sent) => socket.send(text, () => sent())),
        close: (code, reason) => socket.close(code, reason),
        onMessage: (read) =>
          socket.on("message", (data) => {
            const answer = async () => {
              await takeTurn();
              await read(String(data as Buffer));
            };
            withBudget(name, answer).catch((error: unknown) => {
              console.error("A socket's message failed:", error);
              // The page connects again; an orderly close with an error code would end its subscriptions.
              socket.terminate();
            });
          }),
      },
      connection,
    );
    socket.once("close", (code, reason) => {
      clearInterval(heartbeat);
      connections.delete(connection);
      inBackground(service, "Ending the subscriptions of a socket", () => closed(code, String(reason)));
    });
  });

  service.events.on(SESSION_ENDED, (sessionId: string) => {
    for (const { socket, session } of connections) {
      if (session?.sessionId === sessionId) socket.close(FORBIDDEN, "Signed out");
    }
  });

  return {
    connect: (request, stream, head) =>
      sockets.handleUpgrade(request, stream, head, (socket) => sockets.emit("connection", socket, request)),
    close() {
      for (const { socket } of connections) socket.terminate();
      sockets.close();
    },
  };
}
