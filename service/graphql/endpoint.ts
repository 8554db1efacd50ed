import type { IncomingMessage } from "node:http";
import type { Duplex } from "node:stream";
import type { ExecutionResult } from "graphql";
import { createHandler } from "graphql-http/lib/use/fetch";
import { makeServer } from "graphql-ws";
import type { Hono } from "hono";
import { bodyLimit } from "hono/body-limit";
import { WebSocketServer, type WebSocket } from "ws";
import { KeptAnswers } from "../http/kept_answers";
import type { Session } from "../rights";
import { mayHoldMessages } from "../school/rights";
import type { Service } from "../service";
import { actFor, findSession, SESSION_ENDED } from "../sessions";
import { isDone, makeSchema, type GraphqlContext } from "./schema";
import { LIMITED } from "./limits";

const GRAPHQL_PATH = "/kv2_gql";
export const SOCKET_PATH = "/ws";

const FORBIDDEN = 4403;
/** Milliseconds between the service's own checks that a socket is still there. */
const HEARTBEAT = 30_000;
/** Bytes of one request. */
const LARGEST_MESSAGE = 1_000_000;

interface Connection {
  socket: WebSocket;
  session?: Session;
}

interface GraphqlEndpoint {
  /** Takes over a connection that asked for the socket's address. */
  connect(request: IncomingMessage, stream: Duplex, head: Buffer): void;
  close(): void;
}

/** Queries and mutations over HTTP, subscriptions over the socket: one schema, and no answer without a valid token. */
export function addGraphql(app: Hono, service: Service): GraphqlEndpoint {
  const { schema, rootValue } = makeSchema(service.subsystems.flatMap(({ graphql }) => graphql ?? []));
  const contextFor = (session: Session): GraphqlContext => ({
    service,
    db: service.db,
    // Whoever holds a device of a class must not read what only the person whose name they picked may.
    session: mayHoldMessages(service.db, session)
      ? session
      : ({ ...session, personId: undefined } as Session),
  });

  const answers = new KeptAnswers(service);
  const limit = bodyLimit({
    maxSize: LARGEST_MESSAGE,
    onError: (context) => context.text("That is too much at once.", 413),
  });
  app.post(GRAPHQL_PATH, limit, async (context) => {
    const token = context.req.header("authorization")?.replace(/^Bearer\s*/, "");
    const studentId = context.req.header("classCodeStudentId");
    const session = token ? actFor(service, findSession(service, token), studentId) : null;
    // The page then asks whether its token is still valid, and signs out if it isn't.
    if (!session) return context.text("Please sign in.", 403);
    const handle = createHandler({
      schema,
      rootValue,
      ...LIMITED,
      context: { ...contextFor(session) },
    });
    const { status, text } = await answers.once(
      context,
      async () => {
        const response = await handle(context.req.raw);
        return { status: response.status, text: await response.text() };
      },
      (answer) => answer.status === 200 && isDone(JSON.parse(answer.text) as ExecutionResult),
    );
    return new Response(text, { status, headers: { "content-type": "application/json; charset=utf-8" } });
  });

  const server = makeServer<Record<string, unknown>, Connection>({
    schema,
    ...LIMITED,
    roots: { query: rootValue, mutation: rootValue, subscription: rootValue },
    onConnect: ({ connectionParams, extra }) => {
      const { authToken, classCodeStudentId } = connectionParams ?? {};
      const session = typeof authToken === "string" ? findSession(service, authToken) : null;
      if (!session) return false;
      extra.session = actFor(service, session, String(classCodeStudentId)) ?? undefined;
      return true;
    },
    context: ({ extra }) => ({ ...contextFor(extra.session!) }),
  });

  const sockets = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE });
  const connections = new Set<Connection>();
  sockets.on("connection", (socket) => {
    const connection: Connection = { socket };
    connections.add(connection);
    const heartbeat = setInterval(() => socket.ping(), HEARTBEAT);
    socket.on("error", () => socket.terminate());
    const closed = server.opened(
      {
        // The page asks for no subprotocol, but speaks this one.
        protocol: "graphql-transport-ws",
        send: (text) => socket.send(text),
        close: (code, reason) => socket.close(code, reason),
        onMessage: (read) =>
          socket.on("message", (data) => {
            read(String(data as Buffer)).catch((error: unknown) => {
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
      void closed(code, String(reason));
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
