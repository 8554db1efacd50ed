/*
 * Shows who has a given variation ID, with the feature flags each of them gets, and lets staff
 * give a person a new one. The controller loads the people for the ID in the route and the screen
 * draws a card for each, with a warning when there is more than one. A reset asks first, sends the
 * request, tells of the result and then moves to the page of the new ID.
 */
import { observer } from "mobx-react-lite";
import { Fragment, type ReactNode } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { Show } from "../../console/elements/show";
import { navService } from "../../console/navigation/nav_service";
import { defineScreen, ScreenController } from "../../console/screen";
import { get, post } from "../../core/api/request";
import { buildSettings } from "../../core/build_settings";
import type { RecordList } from "../../core/records/account";
import type { VariationPerson } from "../../core/records/staff";
import { Loaded } from "../../core/store/loaded";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { ask, tell } from "../../design/dialogs/ask";
import styles from "./user.module.css";
import { lookUpFrame } from "./user_lookup";

class VariationLookup extends ScreenController {
  /**
   * Taken from the route once, when the controller is made. The `!` relies on the route having
   * this parameter.
   */
  readonly variationId = this.route.params.variationIdQuery!;
  readonly people = new Loaded(() =>
    get<RecordList<VariationPerson>>("/api/admin/util/lookup_variation_id", {
      variation_id: this.variationId,
    }),
  );

  /** Their page at the service that holds the flags, in deployments that have one. */
  get outsidePage(): string | undefined {
    // Without a service address there is no page to lead to, and the card shows the ID as plain
    // text.
    const { flagServiceUrl, webDomain } = buildSettings;
    if (!flagServiceUrl) return undefined;
    const name = webDomain.split(".")[0];
    // Looks for a test deployment by the start of the host. With a `webDomain` of "app.example"
    // the name is "app", so a host that begins with "beta.app" gives "beta", one with "qa.app"
    // gives "qa", and others fall to "production" below.
    const test = ["beta", "qa"].find((each) => window.location.host.startsWith(`${each}.${name}`));
    return `${flagServiceUrl}/${test ?? "production"}/users/${encodeURIComponent(this.variationId)}`;
  }

  /**
   * Takes the id of one person, not the variation ID, since several people may share that.
   */
  reset = async (user_id: string): Promise<void> => {
    const isSure = await ask({
      title: "Reset Variation ID?",
      message: "This may change the user's available feature flags.",
    });
    if (!isSure) return;
    const reply = await orTell(
      post<{ variation_id: string }>("/api/admin/util/reset_user_variation_id", { user_id }),
    );
    // The order matters: the dialog opens only after a reply, and `signal` is checked last because
    // the page may have been left during either wait. Somebody who has gone elsewhere isn't pulled
    // back.
    if (!reply || !(await tell({ message: "Variation ID Reset." })) || this.signal.aborted) return;
    // This page belongs to the old ID, so it moves on to the one in the reply.
    navService.goToPath(`/admin/variation_id/lookup/${encodeURIComponent(reply.variation_id)}`, true);
  };
}

const VariationLookupScreen = observer(function VariationLookupScreen({
  controller,
}: {
  controller: VariationLookup;
}) {
  // `Show` gets its own words for an empty list; the warning needs at least two people, as one
  // alone shares the ID with nobody.
  return (
    <section className={styles.people}>
      <Show loaded={controller.people} empty={<p>Nobody has this variation ID.</p>}>
        {({ objects }) => (
          <>
            {objects.length > 1 && (
              <Alert severity="warning">
                <strong>Multiple users have the same Variation ID!!!</strong>
                <br />
                Click the &apos;Reset Variation ID&apos; button to make sure the users don&apos;t share a
                variation ID
              </Alert>
            )}
            {objects.map((person) => (
              <PersonCard key={person.person_id} controller={controller} person={person} />
            ))}
          </>
        )}
      </Show>
    </section>
  );
});

/**
 * Draws a person as pairs of title and value. Only the button acts, through the controller's
 * `reset`.
 */
function PersonCard({ controller, person }: { controller: VariationLookup; person: VariationPerson }) {
  // Opens the account in a new tab; a missing or empty key gives no link.
  const lookUp = (key: string | undefined) =>
    key && (
      <Link href={`#/admin/user/lookup/${encodeURIComponent(key)}`} target="_blank">
        {key}
      </Link>
    );
  const { outsidePage } = controller;
  // The order here is the order on the card. Titles must differ, since they are the React keys of
  // the rows below. A person without roles keeps the row, with an empty value.
  const fields: [title: string, value: ReactNode][] = [
    ["First Name", person.first_name],
    ["Last Name", person.last_name],
    ["Email", lookUp(person.email)],
    ["ID", lookUp(person.person_id)],
    ["Roles", person.roles?.join(", ")],
    [
      "Variation ID",
      <>
        {outsidePage ? (
          <Link href={outsidePage} target="_blank">
            {person.variation_id}
          </Link>
        ) : (
          person.variation_id
        )}{" "}
        <Button size="small" variant="outlined" onClick={() => void controller.reset(person.person_id)}>
          Reset Variation ID
        </Button>
      </>,
    ],
    [
      "Feature Flags",
      // eslint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the arrow keys scroll it
      <section key="flags" className={styles.flags} tabIndex={0} aria-label="Feature Flags">
        {person.feature_flags.map(({ name, variation }) => (
          <div key={name}>
            {name}: {variation}
          </div>
        ))}
      </section>,
    ],
  ];
  // The `Fragment` holds each `dt` and `dd` together under one key without putting an element
  // between them and the `dl`.
  return (
    <article className={styles.card}>
      <dl className={styles.fields}>
        {fields.map(([title, value]) => (
          <Fragment key={title}>
            <dt>{title}</dt>
            <dd dir="auto">{value}</dd>
          </Fragment>
        ))}
      </dl>
    </article>
  );
}

export default defineScreen(VariationLookup, VariationLookupScreen, { frame: lookUpFrame });
