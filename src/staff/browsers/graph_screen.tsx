/*
 * Draws the search form and, below it, the node that was found, with its references, its fields
 * and its edges. What is typed goes to the controller, and so does every pressed link, by way of
 * `open`, so a link and a submitted form lead to a result by the same path. A reply that is no
 * node shows its debug message instead. Field values are links only where `linkOf` finds a query
 * in them.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../console/elements/show";
import { defineScreen } from "../../console/screen";
import { buildSettings } from "../../core/build_settings";
import { FIRST_INDEX, SECOND_INDEX, type GraphNode, type StoredRecord } from "../../core/records/browsers";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { Link } from "../../design/core/link";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import { staffFrame, StaffPage } from "../frame/staff_page";
import styles from "./browsers.module.css";
import { GraphBrowser } from "./graph_browser";
import { linkOf } from "./graph_links";

type Props = { controller: GraphBrowser };

/** A list knows no empty value. */
const NO_INDEX = "none";
/**
 * "none" exists only in the list: choosing it stores an empty index in `typed`, and an empty index
 * is shown as "none" again.
 */
const INDEXES = [
  { value: NO_INDEX, label: "None" },
  ...[FIRST_INDEX, SECOND_INDEX].map((value) => ({ value, label: value })),
];

/**
 * The results depend on `found`, not on the fields: typing changes only `typed`, and the last
 * result stays until the address changes. Before the first search `found` is undefined and nothing
 * is drawn below the form.
 */
const GraphScreen = observer(function GraphScreen({ controller }: Props) {
  const { typed, type, isMissingKey, found } = controller;
  return (
    <StaffPage>
      <p>
        Warning: GC data will be different in each environment. Make sure you are on{" "}
        {new URL(buildSettings.publicUrl).host} if you want to see production data
      </p>
      <Form className={styles.search} onSubmit={() => controller.search()}>
        <Select
          label="Index"
          value={typed.index || NO_INDEX}
          options={INDEXES}
          onChange={(index) => type("index", index === NO_INDEX ? "" : index)}
        />
        <TextField
          label="pk"
          autoComplete="off"
          value={typed.pk}
          error={isMissingKey}
          helperText={isMissingKey && "pk is required"}
          onChange={({ target }) => type("pk", target.value)}
        />
        <TextField
          label="sk"
          autoComplete="off"
          value={typed.sk}
          onChange={({ target }) => type("sk", target.value)}
        />
        <Button type="submit" variant="contained" testId=":update-search-params-btn">
          Search
        </Button>
      </Form>
      {found && (
        <Show loaded={found}>
          {(reply) =>
            reply.__typename === "DynamoBrowserPayload" ? (
              <Results controller={controller} node={reply} />
            ) : (
              <p>{reply.debugMessage}</p>
            )
          }
        </Show>
      )}
    </StaffPage>
  );
});

/**
 * Pairs each heading with its key in `relatedData`. `as const` keeps the keys literal, so they can
 * index it.
 */
const LISTS = [
  ["From edges", "fromEdges"],
  ["To edges", "toEdges"],
] as const;

function Results({ controller, node }: Props & { node: GraphNode }) {
  const { result, edges, relatedData, modelNames } = node;
  // The whole record as text serves as the key, so none of its fields has to be present or unique
  // by itself. The node and its edges are drawn by this same function.
  const box = (record: StoredRecord) => (
    <StoredBox key={JSON.stringify(record)} controller={controller} record={record} modelNames={modelNames} />
  );
  return (
    <div className={styles.results}>
      <h2>Related data</h2>
      {LISTS.map(([title, name]) => (
        <section key={name}>
          <h3>{title}</h3>
          <ul className={styles.references}>
            {relatedData[name].map((reference) => (
              <li key={reference.name}>
                <Link onClick={() => controller.open(reference)}>{reference.name}</Link>
              </li>
            ))}
          </ul>
        </section>
      ))}
      <h2>Node data</h2>
      {box(result)}
      {edges.length > 0 && <h2>Edges</h2>}
      {edges.map(box)}
    </div>
  );
}

/**
 * An observer of its own because it reads `controller.shown`: which values are links depends on
 * the node in the address, as a value that leads to that same node stays plain.
 */
const StoredBox = observer(function StoredBox({
  controller,
  record,
  modelNames,
}: Props & { record: StoredRecord; modelNames: readonly string[] }) {
  return (
    <div className={styles.box}>
      {Object.entries(record).map(([name, value]) => {
        const query = linkOf(name, value, controller.shown, modelNames);
        // Texts are shown as they are, without quotes. Anything else is shown as JSON, so 1.5
        // reads "1.5" and a list keeps its brackets.
        const text = typeof value === "string" ? value : JSON.stringify(value);
        return (
          <div key={name}>
            {name}: {query ? <Link onClick={() => controller.open(query)}>{text}</Link> : <bdi>{text}</bdi>}
          </div>
        );
      })}
    </div>
  );
});

/**
 * The frame is made without a title, so the spoken one is given here.
 */
export default defineScreen(GraphBrowser, GraphScreen, {
  frame: { ...staffFrame(), spokenTitle: "GC Dynamo Browser" },
});
