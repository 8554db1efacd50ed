/*
 * Answers the GraphQL query dynamoBrowser, which shows a record of the relational tables as a node
 * in a graph. The resolver lets staff through, then browse loads the record, edgesOf reads its
 * neighbours and related counts where one can go next. RELATIONS drives both of these: a row is an
 * edge that can be walked from either end, and an index in the query means walking it backwards.
 * The pk, sk and index of a reference can be sent as the next query.
 */
import {
  FIRST_INDEX,
  type GraphNode,
  type GraphQuery,
  type StoredRecord,
} from "../../../src/core/records/browsers";
import type { Database } from "../../database/database";
import { Refusal, type GraphqlPart } from "../../graphql/schema";
import { isStaff } from "../../people/rights";
import { KINDS } from "./kinds";
import { storedRecord } from "./stored_record";

/** How records belong together: each row of a table leads from one to another. */
interface Relation {
  table: string;
  from: string;
  to: string;
  /**
   * These are shown beside the two ids without passing through the lists in KINDS, so a column
   * named here is readable by staff at once.
   */
  columns?: readonly string[];
}

/**
 * The names serve as sort keys. Since a beginning is enough, names that begin alike answer
 * together: "item" brings items, item_people, item_tags and item_skills.
 */
const RELATIONS: Record<string, Relation> = {
  schools: { table: "org", from: "district_id", to: "org_id" },
  classes: { table: "class", from: "org_id", to: "class_id" },
  members: {
    table: "class_member",
    from: "class_id",
    to: "person_id",
    columns: ["role", "join_date", "leave_date"],
  },
  roles: { table: "person_role", from: "scope_id", to: "person_id", columns: ["role"] },
  families: { table: "family", from: "parent_id", to: "child_id", columns: ["approved", "create_date"] },
  groups: { table: "student_group", from: "class_id", to: "person_group_id" },
  group_members: { table: "student_group_member", from: "person_group_id", to: "person_id" },
  items: { table: "item", from: "class_id", to: "item_id" },
  tags: { table: "class_tag", from: "class_id", to: "tag_id" },
  blogs: { table: "blog", from: "class_id", to: "blog_id" },
  connected_blogs: { table: "connected_blog", from: "class_id", to: "blog_id" },
  prompts: { table: "activity", from: "class_id", to: "prompt_id" },
  item_people: { table: "item_person", from: "item_id", to: "person_id" },
  item_tags: { table: "item_tag", from: "item_id", to: "tag_id" },
  item_skills: { table: "item_skill", from: "item_id", to: "skill_id", columns: ["score"] },
  comments: { table: "item_comment", from: "item_id", to: "comment_id" },
  collected_prompts: { table: "collected_activity", from: "prompt_collection_id", to: "prompt_id" },
  participants: {
    table: "conversation_person",
    from: "conversation_id",
    to: "person_id",
    columns: ["is_owner", "can_view"],
  },
  messages: { table: "message", from: "conversation_id", to: "message_id" },
};

/** Of one relation. A query that names it gets more. */
const SOME_EDGES = 20;
const MOST_EDGES = 500;

function edgesOf(db: Database, { pk, sk, index }: GraphQuery): StoredRecord[] {
  return Object.entries(RELATIONS).flatMap(([name, { table, from, to, columns = [] }]) => {
    // The sort key is the relation with the id at its other end; its beginning is enough.
    if (sk && !sk.startsWith(name) && !name.startsWith(sk)) return [];
    // For members, a class is near and the person far; with an index the person is near and the
    // class far.
    const [near, far] = index ? [to, from] : [from, to];
    // Table and column names come from RELATIONS alone, while the key from the query is bound.
    // Rows whose far end is null or empty lead nowhere and are left out.
    const rows = db.all<StoredRecord>(
      `SELECT ${[from, to, ...columns].join(", ")} FROM ${table}
       WHERE ${near} = @pk AND ${far} IS NOT NULL AND ${far} != '' ORDER BY ${far} LIMIT @most`,
      { pk, most: sk ? MOST_EDGES : SOME_EDGES },
    );
    // Both directions are written into every edge, whichever was asked for. A member row of
    // class.1 and person.2 becomes _pk "class.1", _sk "members#person.2", _gsi1_pk "person.2" and
    // _gsi1_sk "members#class.1". The filter afterwards compares the full sort key, so
    // "members#person.2" drops the other members.
    return rows
      .map(({ [from]: start, [to]: end, ...rest }) => ({
        _pk: start,
        _sk: `${name}#${String(end)}`,
        _gsi1_pk: end,
        _gsi1_sk: `${name}#${String(start)}`,
        ...rest,
      }))
      .filter((edge) => !sk || (index ? edge._gsi1_sk : edge._sk).startsWith(sk));
  });
}

/** Ways to the relations that begin at the record, or end there. */
function related(db: Database, pk: string, index?: string): GraphNode["relatedData"]["toEdges"] {
  return Object.entries(RELATIONS).flatMap(([name, { table, from, to }]) => {
    const count = db.count(`SELECT count(*) FROM ${table} WHERE ${index ? to : from} = @pk`, { pk });
    // Relations without rows are left out. With three members the label is "members (3)", and the
    // sk is the bare name, which raises the limit from 20 to 500 edges when it is followed.
    return count ? [{ pk, sk: name, index, name: `${name} (${count})` }] : [];
  });
}

function browse(db: Database, query: GraphQuery): GraphNode {
  const { pk, index } = query;
  const found = storedRecord(db, pk);
  if (!found) throw new Refusal("NotFound", `There is no record with the key "${pk}".`);
  // The one index is the reverse direction. Without this check any other name would be taken for
  // it too, as edgesOf just asks whether an index is given.
  if (index && index !== FIRST_INDEX) {
    throw new Refusal("NotFound", `"${pk}" doesn't stand in the index "${index}".`);
  }
  return {
    result: { _pk: pk, _sk: found.kind.type, ...found.record },
    edges: edgesOf(db, query),
    relatedData: { fromEdges: related(db, pk, FIRST_INDEX), toEdges: related(db, pk) },
    modelNames: Object.keys(KINDS),
  };
}

export const graph: GraphqlPart = {
  types: `
    """A record as it is stored: its fields with their values."""
    scalar StoredRecord
    input DynamoBrowserInput { index: String pk: String! sk: String }
    type DynamoEdgeReference { pk: String! sk: String index: String name: String! }
    type DynamoRelatedData { fromEdges: [DynamoEdgeReference!]! toEdges: [DynamoEdgeReference!]! }
    type DynamoBrowserPayload {
      result: StoredRecord
      edges: [StoredRecord!]!
      relatedData: DynamoRelatedData!
      modelNames: [String!]!
    }
    union DynamoBrowserResult = DynamoBrowserPayload | NotFound | NotAllowed
    extend type Query { dynamoBrowser(input: DynamoBrowserInput!): DynamoBrowserResult! }
  `,
  resolvers: {
    dynamoBrowser({ input }: { input: GraphQuery }, { db, session }) {
      // The kind is checked first because the device of a class can carry a student's personId,
      // see actFor, without being that person's own session.
      if (session.kind !== "person" || !isStaff(db, session.personId)) {
        throw new Refusal("NotAllowed", "Only Kivora's staff read the records of the service.");
      }
      // Spaces around a pasted key are cut off, while sk and index go on as they came. The
      // __typename picks the member of the result union.
      return { __typename: "DynamoBrowserPayload", ...browse(db, { ...input, pk: input.pk.trim() }) };
    },
  },
};
