import { readFileSync } from "node:fs";
import { refusal, type GraphqlContext, type Resolver } from "../graphql/schema";
import { subscribeTo } from "../graphql/topics";
import { DEMO } from "../school/demo";
import { personRow } from "../school/presenters";
import type { Subsystem } from "../subsystems";
import { countUnread, topicOf, type PersonalTopic } from "./conversations";
import { addMessage } from "./messages";
import { mayLookUp } from "./people";
import { presentPerson } from "./presenters";

const read = (file: string) => readFileSync(new URL(file, import.meta.url), "utf8");

export const messaging: Subsystem = {
  schema: read("schema.sql"),

  graphql: {
    types: read("schema.graphql"),
    resolvers: {
      getCount: (_args, { db, session }) => ({
        __typename: "CountPayload",
        count: session.personId ? countUnread(db, session.personId) : 0,
      }),
      person({ input: { personId } }: { input: { personId?: string } }, context: GraphqlContext) {
        const wanted = personId ?? context.session.personId;
        const row = wanted ? personRow(context.db, wanted) : undefined;
        if (!row) return refusal("NotFound", "There is no such person.");
        if (!mayLookUp(context, row.person_id)) return refusal("NotAllowed", "You have no class in common.");
        return { __typename: "PersonPayload", person: presentPerson(context, row) };
      },
      newMessages: personal("newMessages"),
      messageUpdates: personal("messageUpdates"),
      conversationUpdates: personal("conversationUpdates"),
      removeConversation: personal("removeConversation"),
      blockStatus: personal("blockStatus"),
    },
  },

  makeDemoData(service) {
    const { db, now } = service;
    const conversation_id = "conv.bean-plants";
    db.put("conversation", { conversation_id, author_id: DEMO.teacher, create_date: now() });
    for (const person_id of [DEMO.teacher, DEMO.family]) {
      db.put("conversation_person", { conversation_id, person_id, is_owner: person_id === DEMO.teacher });
    }
    addMessage(service, {
      conversationId: conversation_id,
      authorId: DEMO.teacher,
      content: "Felix’s bean has its first leaves. He measures it every morning!",
    });
    addMessage(service, {
      conversationId: conversation_id,
      authorId: DEMO.family,
      content: "He talks about nothing else at dinner. Thank you!",
    });
  },
};

/** What concerns a person is told to that person only. */
function personal(field: PersonalTopic): Resolver<{ input: { personId: string } }> {
  return ({ input: { personId } }, { service, session }) =>
    personId === session.personId ? subscribeTo(service, field, topicOf(field, personId)) : refuse(field);
}

async function* refuse(field: PersonalTopic) {
  yield { [field]: refusal("NotAllowed", "These messages are somebody else's.") };
}
