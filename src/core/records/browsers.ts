/** What the record browsers of Kivora's staff show: records as they are stored, without what lets anybody in. */

export type StoredRecord = Record<string, unknown>;

/** What is shown of a record when one points at its id. */
export interface RecordPreview {
  org_id?: string;
  profile_photo_url?: string;
  display_name?: string;
  email?: string;
  mobile_number?: string;
  roles?: string[];
  account_type?: string;
  /** Of a class. */
  name?: string;
  tag_name?: string;
  tag_icon_url?: string;
  main_image_url?: string;
}

/** GET /api/admin/tool/look_up_dynamo_object */
export type FoundObject =
  | { multiple_objects_found: string[] }
  | {
      multiple_objects_found?: undefined;
      /** Posts and activities come with the `share_token` of their link. */
      dy_object: StoredRecord;
      api_dict: RecordPreview;
      /** The kinds whose ids can be looked up: "person" stands for "person.…". */
      object_prefixes: string[];
      type: string;
    };

export const FIRST_INDEX = "_gsi1_pk-_gsi1_sk-index";
export const SECOND_INDEX = "_gsi2_pk-_gsi2_sk-index";

/** What a query of the graph is made of. */
export interface GraphQuery {
  pk: string;
  sk?: string | null;
  index?: string | null;
}

export interface GraphNode {
  result: StoredRecord;
  edges: StoredRecord[];
  relatedData: Record<"fromEdges" | "toEdges", (GraphQuery & { name: string })[]>;
  modelNames: string[];
}

/** For the service's `dynamoBrowser`. */
export const GRAPH_QUERY = `
  query dynamoBrowser($index: String, $pk: String!, $sk: String) {
    dynamoBrowser(input: { index: $index, pk: $pk, sk: $sk }) {
      __typename
      ... on DynamoBrowserPayload {
        result edges modelNames
        relatedData { fromEdges { pk sk index name } toEdges { pk sk index name } }
      }
      ... on NotFound { debugMessage }
      ... on NotAllowed { debugMessage }
    }
  }`;
