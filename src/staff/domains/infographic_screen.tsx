/*
 * Lets somebody type a domain, get an infographic for it, and have that sent by email. The
 * controller's `infographic` decides which half shows: `Request` while it is undefined, `Result`
 * once `make` has set it. `clear` empties it and so leads back to the first form. What was typed
 * for the picture stays in the controller meanwhile, because `mail` and the picture's alternative
 * text read it again.
 */
import { observable, observableRef, runInAction } from "mobx";
import { observer } from "mobx-react-lite";
import { orTell } from "../../console/alerts/or_tell";
import { CheckedForm, FormField } from "../../console/elements/checked_form";
import { SubmitButton } from "../../console/elements/submit_button";
import { defineScreen, ScreenController } from "../../console/screen";
import { getOnce } from "../../core/api/request";
import type { Infographic } from "../../core/records/domains";
import { Button } from "../../design/core/button";
import { TextField } from "../../design/core/text_field";
import { flash, tell } from "../../design/dialogs/ask";
import styles from "./domains.module.css";
import { findDomain, makeInfographic, readAddresses } from "./infographics";

/**
 * One and a half seconds, for the note that an email was sent.
 */
const SENT_MS = 1500;

class InfographicMaker extends ScreenController {
  @observable accessor domain = "";
  @observable accessor title = "";
  @observable accessor addresses = "";
  @observableRef accessor infographic: Infographic | undefined;

  /**
   * One setter for the three text fields. `void` drops the value of the assignment, so that
   * nothing is returned.
   */
  change = (field: "domain" | "title" | "addresses", typed: string): void =>
    runInAction(() => void (this[field] = typed));

  make = async (): Promise<void> => {
    // Only the request gets the trimmed domain; the box keeps what was typed.
    const found = await orTell(findDomain(this.domain.trim()));
    // The refusal has been told by then. The form stays as it was, ready for another try.
    if (!found) return;
    const stats = found.domain_stats;
    // A known domain can still have no items. This ends before a picture is requested, and the
    // form stays open.
    if (!stats.total_items) {
      await tell({ message: "Looks like your district hasn't started using Kivora yet!" });
      return;
    }
    // Takes the domain as the record spells it, not as it was typed. The title goes along
    // untrimmed, since `makeInfographic` trims it.
    const made = await orTell(makeInfographic(stats, stats.domain, this.title));
    if (made) this.infographic = made;
  };

  /**
   * Gets the infographic from `Result`, where it is certain to exist, instead of checking the
   * controller's optional field.
   */
  mail = async ({ download_url }: Infographic): Promise<void> => {
    // Addresses are split only now, so the box can hold unfinished text. A title of nothing but
    // spaces is left out of the request.
    const isSent = await orTell(
      getOnce<boolean>("/api/infographic/email_iste_infographic", {
        domain_name: this.domain.trim(),
        infographic_url: download_url,
        alternate_domain_name: this.title.trim() || undefined,
        email_addresses: readAddresses(this.addresses),
      }),
    );
    // Needs a reply of true; a refusal gives undefined and shows no such note.
    if (isSent) void flash("Email sent!", SENT_MS);
  };

  /**
   * Everything is emptied in one action, so that no observer draws the first form with the old
   * texts still in it.
   */
  clear = (): void =>
    runInAction(() => {
      this.infographic = undefined;
      this.domain = this.title = this.addresses = "";
    });
}

type Props = { controller: InfographicMaker };

const InfographicScreen = observer(function InfographicScreen({ controller }: Props) {
  // The only observable read here, so typing in either form doesn't redraw this frame around them.
  const { infographic } = controller;
  return (
    <section className={styles.generator}>
      <h1>Kivora Infographic Generator</h1>
      {infographic ? (
        <Result controller={controller} infographic={infographic} />
      ) : (
        <Request controller={controller} />
      )}
    </section>
  );
});

/**
 * Passes `make` to the form as it is; being an arrow function, it keeps its controller.
 */
const Request = observer(function Request({ controller }: Props) {
  const { domain, title, change, make } = controller;
  return (
    <CheckedForm className={styles.fields} onSubmit={make}>
      <FormField
        required
        label="Domain (required)"
        errorMessage="Enter what your school's email addresses end in, such as willowbrook.edu."
        autoCapitalize="none"
        autoComplete="off"
        spellCheck={false}
        value={domain}
        onChange={(typed) => change("domain", typed)}
      />
      <TextField
        fullWidth
        label="District Name / Infographic Title (optional)"
        maxLength={100}
        value={title}
        onChange={({ target }) => change("title", target.value)}
      />
      <SubmitButton busyWords="Preparing Infographic">Generate Infographic</SubmitButton>
    </CheckedForm>
  );
});

/**
 * Takes the infographic as a property, already checked by the parent. For the picture's
 * description a blank title gives way to the domain.
 */
const Result = observer(function Result({ controller, infographic }: Props & { infographic: Infographic }) {
  const { domain, title, addresses, change, clear, mail } = controller;
  return (
    <>
      <Button variant="contained" color="error" onClick={clear}>
        Clear
      </Button>
      <img
        className={styles.picture}
        src={infographic.download_url}
        alt={`What ${title.trim() || domain} does with Kivora`}
      />
      <CheckedForm className={styles.fields} onSubmit={() => mail(infographic)}>
        <TextField
          multiline
          fullWidth
          rows={3}
          label="Take this home! Enter email addresses (comma-separated) and we'll email you a copy!"
          inputMode="email"
          autoCapitalize="none"
          value={addresses}
          onChange={({ target }) => change("addresses", target.value)}
        />
        <SubmitButton busyWords="Sending email">Email Infographic</SubmitButton>
      </CheckedForm>
    </>
  );
});

export default defineScreen(InfographicMaker, InfographicScreen, { frame: { isWhite: true } });
