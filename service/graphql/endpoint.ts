import { getOperationAST, GraphQLError, type ExecutionResult } from "graphql";
import { createHandler } from "graphql-http/lib/use/fetch";
import type { Hono } from "hono";
import type { KeptAnswers } from "../http/kept_answers";
import { limitBody } from "../http/limit_body";
import type { Session } from "../rights";
import { mayHoldMessages } from "../people/rights";
import { takeTurn } from "../pauses";
import type { Service } from "../service";
import { actFor, findSession } from "../sessions";
import { LIMITED } from "./limits";
import { isDone, makeSchema, type GraphqlContext, type GraphqlPart } from "./schema";
import { LARGEST_MESSAGE, openSockets, type Sockets } from "./sockets";

const GRAPHQL_PATH = "/kv2_gql";
export const SOCKET_PATH = "/ws";

/** Queries and mutations over HTTP, subscriptions over the socket: one schema, and no answer without a valid token. */
export function addGraphql(app: Hono, service: Service, parts: GraphqlPart[], answers: KeptAnswers): Sockets {
  const { schema, rootValue } = makeSchema(parts);
  const contextFor = (session: Session): GraphqlContext => ({
    service,
    db: service.db,
    // Whoever holds a device of a class must not read what only the person whose name they picked may.
    session: mayHoldMessages(service.db, session)
      ? session
      : ({ ...session, personId: undefined } as Session),
  });

  app.post(GRAPHQL_PATH, limitBody(LARGEST_MESSAGE), async (context) => {
    const token = context.req.header("authorization")?.replace(/^Bearer\s*/, "");
    const studentId = context.req.header("classCodeStudentId");
    const session = token ? actFor(service, findSession(service, token), studentId) : null;
    // The page then asks whether its token is still valid, and signs out if it isn't.
    if (!session) return context.text("Please sign in.", 403);
    let isChange = false;
    const body = await context.req.text();
    const owner = session.personId ?? (session.kind === "class" ? session.classId : "");
    const { status, text } = await answers.once(context, {
      asker: owner,
      run: async () => {
        const handle = createHandler({
          schema,
          rootValue,
          ...LIMITED,
          context: { ...contextFor(session) },
          // Whether a query is sound takes longest to find out.
          onSubscribe: takeTurn,
          onOperation(_request, { document, operationName }) {
            isChange = getOperationAST(document, operationName)?.operation === "mutation";
          },
        });
        const { url, headers } = context.req.raw;
        const response = await handle(new Request(url, { method: "POST", headers, body }));
        return { status: response.status, text: await response.text() };
      },
      isDone: (answer) =>
        isChange && answer.status === 200 && isDone(JSON.parse(answer.text) as ExecutionResult),
    });
    return new Response(text, { status, headers: { "content-type": "application/json; charset=utf-8" } });
  });

  // Pages send nothing else there.
  const execute = () => ({ errors: [new GraphQLError("Only subscriptions go over the socket.")] });
  return openSockets(
    service,
    { schema, roots: { subscription: rootValue }, ...LIMITED, execute },
    contextFor,
  );
}
