/*
 * Keeps the state of a search for stored nodes and follows the address of the page. Submitting the
 * form or pressing a link ends in `open`, which changes the address. The reaction set up in
 * `start` notices that, copies the address into the fields and begins a new request. So going back
 * in the browser repeats an earlier search by the same path.
 */
import { observable, observableRef, reaction, runInAction } from "mobx";
import { router } from "../../console/router/console_router";
import { ScreenController } from "../../console/screen";
import { gqlPost } from "../../core/api/gql_post";
import { GRAPH_QUERY, type GraphNode, type GraphQuery } from "../../core/records/browsers";
import { Loaded } from "../../core/store/loaded";
import { isSameQuery } from "./graph_links";

type GraphReply =
  | ({ __typename: "DynamoBrowserPayload" } & GraphNode)
  | { __typename: "NotFound" | "NotAllowed"; debugMessage: string };

/** The search stands in the address: a press writes it there, and what stands there is asked for. */
export class GraphBrowser extends ScreenController {
  /** As typed. */
  @observable accessor typed: Required<Record<keyof GraphQuery, string>> = { index: "", pk: "", sk: "" };
  @observable accessor isMissingKey = false;
  @observableRef accessor found: Loaded<GraphReply> | undefined;

  override start(): void {
    // Compared as text, so a new object with the same three values doesn't load again. The first
    // run answers an address that already holds a search.
    const stop = reaction(
      () => JSON.stringify(this.shown),
      () => this.#load(),
      { fireImmediately: true },
    );
    this.onLeave(stop);
  }

  get shown(): GraphQuery {
    const { index, pk = "", sk } = this.route.params;
    return { index, pk, sk };
  }

  #load(): void {
    const { shown } = this;
    runInAction(() => {
      this.typed = { index: shown.index ?? "", pk: shown.pk, sk: shown.sk ?? "" };
      this.isMissingKey = false;
      // Without a pk nothing is requested, and an earlier result disappears.
      this.found = shown.pk ? new Loaded(() => this.#request(shown)) : undefined;
    });
  }

  async #request(variables: GraphQuery): Promise<GraphReply> {
    const request = { query: GRAPH_QUERY, variables: { ...variables } };
    return (await gqlPost<{ dynamoBrowser: GraphReply }>(request)).data.dynamoBrowser;
  }

  type = (name: keyof GraphQuery, text: string): void => {
    this.typed = { ...this.typed, [name]: text };
  };

  search = (): void => {
    const { index, pk, sk } = this.typed;
    // A pk of blanks counts as missing: the field is marked and the address stays.
    this.isMissingKey = !pk.trim();
    if (!this.isMissingKey) this.open({ index, pk: pk.trim(), sk: sk.trim() });
  };

  /** The same one again does nothing. */
  open = (query: GraphQuery): void => {
    if (isSameQuery(query, this.shown)) return;
    const { index, pk, sk } = query;
    router.location.setSearch({ index: index || undefined, pk, sk: sk || undefined });
  };
}
