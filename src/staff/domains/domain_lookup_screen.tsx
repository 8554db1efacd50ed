/*
 * Looks up the domain named in the route, shows its record, and makes an infographic from its
 * statistics on request. `found` loads the record; once it is there, `Show` draws the card and
 * hands the record's `domain_stats` to `Maker`. From there `make` sends them on with the typed
 * title, and the answer brings up two links below the button.
 */
import { observable, observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { CheckedForm } from "../../console/elements/checked_form";
import { Show } from "../../console/elements/show";
import { SubmitButton } from "../../console/elements/submit_button";
import { defineScreen, ScreenController } from "../../console/screen";
import type { DomainStats, Infographic } from "../../core/records/domains";
import { Loaded } from "../../core/store/loaded";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { STAFF_LINKS } from "../users/linkify";
import { LinkedRecord } from "../users/record_card";
import { lookUpFrame } from "../users/user_lookup";
import styles from "./domains.module.css";
import { findDomain, makeInfographic } from "./infographics";

class DomainLookup extends ScreenController {
  /**
   * Lives in the controller rather than in the form, because `make` reads it when the form is
   * submitted.
   */
  @observable accessor title = "";
  @observableRef accessor infographic: Infographic | undefined;
  readonly found = new Loaded(() => findDomain(this.route.params.domainQuery));

  make = async (stats: DomainStats): Promise<void> => {
    // The route parameter may be undefined by its type, while the request needs a string.
    const made = await orTell(makeInfographic(stats, this.route.params.domainQuery ?? "", this.title));
    // After a refusal there is nothing to store, and the links of an earlier infographic stay.
    if (made) this.infographic = made;
  };
}

/** All that Kivora knows of those whose addresses end in a domain. */
function DomainLookupScreen({ controller }: { controller: DomainLookup }) {
  // Reads no observable itself and only passes the controller on. Typing a title therefore redraws
  // `Maker`, not the record beside it.
  return (
    <Show loaded={controller.found}>
      {(record) => (
        <section className={styles.page}>
          <Maker controller={controller} stats={record.domain_stats} />
          <div className={styles.paper}>
            <LinkedRecord record={record} links={STAFF_LINKS} opensTabs />
          </div>
        </section>
      )}
    </Show>
  );
}

const Maker = observer(function Maker({
  controller,
  stats,
}: {
  controller: DomainLookup;
  stats: DomainStats;
}) {
  // `make` is an arrow function, so it still reaches the controller when called on its own.
  const { title, infographic, make } = controller;
  // Without any items there is nothing to draw. The flag both disables the button and stops the
  // submit handler, so that the request doesn't depend on the button's state alone.
  const isUsed = stats.total_items > 0;
  return (
    <CheckedForm className={styles.form} onSubmit={() => isUsed && make(stats)}>
      <TextField
        fullWidth
        label="Infographic Title"
        maxLength={100}
        value={title}
        onChange={({ target }) => (controller.title = target.value)}
      />
      <SubmitButton fullWidth={false} disabled={!isUsed} busyWords="Preparing Infographic">
        Generate Infographic
      </SubmitButton>
      {infographic && (
        <div className={styles.links}>
          <Link href={infographic.share_url} target="_blank">
            Hosted share page link
          </Link>
          <Link href={infographic.download_url} target="_blank">
            Infographic image link
          </Link>
        </div>
      )}
    </CheckedForm>
  );
});

export default defineScreen(DomainLookup, DomainLookupScreen, { frame: lookUpFrame });
