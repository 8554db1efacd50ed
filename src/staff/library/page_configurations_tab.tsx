/*
 * Draws the editor for the library's pages from one PageConfigurations model, which holds the
 * state and does the requests. Two selects choose page and environment, the text field edits what
 * was read, and the buttons save it, copy it to beta or push beta to production. What can be done
 * depends on the environment: production is only shown, copying starts from "dev_and_qa", and the
 * push appears on "beta".
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { LoadFailure } from "../../console/elements/show";
import { LIBRARY_ENVIRONMENTS } from "../../core/records/library_approval";
import { Alert } from "../../design/core/alert";
import { Button } from "../../design/core/button";
import { Link } from "../../design/core/link";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import { staffSettings } from "../staff_settings";
import styles from "./library.module.css";
import { ENVIRONMENT_LABELS, PageConfigurations } from "./page_configurations";

/**
 * Options keep the order of LIBRARY_ENVIRONMENTS, with the labels that the saving message uses
 * too.
 */
const ENVIRONMENTS = LIBRARY_ENVIRONMENTS.map((value) => ({ value, label: ENVIRONMENT_LABELS[value] }));
/**
 * Only shown as text below the push button; nothing here runs it.
 */
const REVERT_COMMAND = "npx tsx scripts/copy_library_pages.ts PROD_PREVIOUS PROD";

export const PageConfigurationsTab = observer(function PageConfigurationsTab() {
  // The initializer runs on mount, so renders share one model and typed text survives them.
  const [model] = useState(() => new PageConfigurations());
  // What start returns becomes the effect's cleanup, which ends the question about unsaved changes
  // when the tab goes away.
  useEffect(() => model.start(), [model]);
  // While text is undefined the page is still loading or has failed, and canSave is false. The
  // field is then read-only: a key typed early would set the edited text, and that alone would
  // make the page count as ready to save. Copying also needs isModified to be false, so beta gets
  // what was read and not a draft.
  const { pageIds, pageId, environment, stored, text, isModified, canSave } = model;
  // Also true during a push, which locks both selects so that the page can't change under a
  // running request.
  const { isBusy } = model.saving;
  const label = ENVIRONMENT_LABELS[environment];
  // Makes the field read-only and takes away the update button, so production changes from this
  // tab only through the push from beta.
  const isProduction = environment === "prod";
  return (
    <>
      <Alert severity="info">
        Learn how to use this tool!{" "}
        <Link href={staffSettings.libraryManualUrl} target="_blank">
          Click here for documentation.
        </Link>
      </Alert>
      {pageIds.error && <LoadFailure error={pageIds.error} onTryAgain={pageIds.load} />}
      <div className={styles.filters}>
        <Select
          label="Activity Library Page:"
          value={pageId}
          options={(pageIds.value ?? []).map((value) => ({ value, label: value }))}
          disabled={isBusy}
          onChange={(next) => void model.choose(next, environment)}
        />
        <Select
          label="Environment:"
          value={environment}
          options={ENVIRONMENTS}
          disabled={!pageId || isBusy}
          onChange={(next) => void model.choose(pageId, next)}
        />
      </div>
      {pageId && (
        <>
          <h2 className={styles.heading}>
            {isProduction ? "View" : "Update"} Page "{pageId}" on {label}:
          </h2>
          {stored?.error ? (
            <LoadFailure error={stored.error} onTryAgain={stored.load} />
          ) : (
            <TextField
              multiline
              fullWidth
              aria-label="Configuration"
              aria-busy={text === undefined}
              dir="ltr"
              spellCheck={false}
              inputClassName={styles.configuration}
              readOnly={isProduction || !canSave}
              value={text ?? ""}
              onChange={({ target }) => model.edit(target.value)}
            />
          )}
        </>
      )}
      {pageId && !isProduction && (
        <div className={styles.filters}>
          <Button variant="contained" disabled={!canSave} onClick={() => void model.saveTo(environment)}>
            Update this page on {label}
          </Button>
          {environment === "dev_and_qa" && (
            <Button
              variant="outlined"
              disabled={!canSave || isModified}
              onClick={() => void model.saveTo("beta")}
            >
              Copy this page to {ENVIRONMENT_LABELS.beta}
            </Button>
          )}
        </div>
      )}
      {environment === "beta" && (
        <section className={styles.push}>
          <h2 className={styles.heading}>Push Beta to Prod</h2>
          <p>
            The button below copy all beta pages and pushes them to prod. Users will see the changes
            immediately. <strong>This affects all pages, not just the one you have selected above.</strong>
          </p>
          <Button variant="contained" color="error" disabled={isBusy} onClick={() => void model.push()}>
            Push Beta to Prod…
          </Button>
          <p>
            Need to revert to the previous prod config? Ask an engineer to run: <code>{REVERT_COMMAND}</code>
          </p>
        </section>
      )}
    </>
  );
});
