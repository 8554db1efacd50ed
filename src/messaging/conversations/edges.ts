import type {
  ClassesEdge,
  Connection,
  ConversationRecord,
  Message,
  PeopleEdge,
  ReadEdge,
  ScheduledMessageEdge,
} from "../graphql/records";

export interface MessageEdge {
  message: Message;
}

/** What a conversation holds in pages, and by what one of it is known again. */
const EDGE_IDS = {
  peopleConnection: (edge: PeopleEdge) => edge.personId,
  readConnection: (edge: ReadEdge) => edge.personId,
  classesConnection: (edge: ClassesEdge) => edge.classId,
  scheduledMessagesConnection: (edge: ScheduledMessageEdge) => edge.scheduledMessageId,
};
export type PagedField = keyof typeof EDGE_IDS;

type Pages = Pick<ConversationRecord, PagedField>;

/** Joins what a reply says about them with what is held. */
export function joinPages(
  held: Pages,
  news: Pages,
  join: <Edge extends object>(
    held: Connection<Edge> | undefined,
    news: Connection<Edge>,
    idOf: (edge: Edge) => string,
  ) => Connection<Edge>,
): Pages {
  const fields = (Object.keys(EDGE_IDS) as PagedField[]).filter((field) => news[field]);
  // Each field's edges go with its own ids.
  const joinField = (field: PagedField) =>
    join<never>(held[field] as never, news[field] as never, EDGE_IDS[field]);
  return Object.fromEntries(fields.map((field) => [field, joinField(field)]));
}

/** A reply that knows less of something takes nothing away. */
export function overlay<Value extends object>(held: Value | undefined, news: Value): Value {
  if (!held) return news;
  const joined = { ...held } as Record<string, unknown>;
  for (const [name, value] of Object.entries(news)) {
    const last = joined[name];
    joined[name] = isRecord(value) && isRecord(last) ? { ...last, ...value } : value;
  }
  return joined as Value;
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** Takes over the first page. Those behind it stay if there still are some. */
export function renewFirstPage<Edge extends object>(
  held: Connection<Edge> | undefined,
  news: Connection<Edge>,
  idOf: (edge: Edge) => string,
): Connection<Edge> {
  if (!held) return news;
  const known = new Map(held.edges.map((edge) => [idOf(edge), edge]));
  const edges = news.edges.map((edge) => {
    const id = idOf(edge);
    const last = known.get(id);
    known.delete(id);
    return overlay(last, edge);
  });
  if (!news.pageInfo?.hasNextPage || held.edges.length <= edges.length) return { ...news, edges };
  return { ...held, edges: [...edges, ...known.values()] };
}

/** Takes over the first page in place of all: people have come or gone, and may have stood on any of them. */
export function beginAnew<Edge extends object>(
  held: Connection<Edge> | undefined,
  news: Connection<Edge>,
  idOf: (edge: Edge) => string,
): Connection<Edge> {
  const known = new Map(held?.edges.map((edge) => [idOf(edge), edge]));
  return { ...news, edges: news.edges.map((edge) => overlay(known.get(idOf(edge)), edge)) };
}

/** Adds the next page. Whoever comes again stands where they are now. */
export function addPage<Edge extends object>(
  held: Connection<Edge> | undefined,
  page: Connection<Edge>,
  idOf: (edge: Edge) => string,
): Connection<Edge> {
  const known = new Map(held?.edges.map((edge) => [idOf(edge), edge]));
  const edges = page.edges.map((edge) => overlay(known.get(idOf(edge)), edge));
  for (const edge of edges) known.delete(idOf(edge));
  return { edges: [...known.values(), ...edges], pageInfo: page.pageInfo };
}

/** The ids of messages sort as text in the order in which they were sent. */
export function mergeMessages(held: readonly MessageEdge[], news: readonly MessageEdge[]): MessageEdge[] {
  const edges = new Map(held.map((edge) => [edge.message.id, edge]));
  for (const { message } of news) {
    edges.set(message.id, { message: { ...edges.get(message.id)?.message, ...message } });
  }
  return [...edges.values()].sort((one, other) => (one.message.id < other.message.id ? 1 : -1));
}
