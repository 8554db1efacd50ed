/*
 * Draws the form that creates an organization for a school or, when the controller has an `orgId`,
 * updates one. The fields are controlled: each sends a patch with one field to `change` and shows
 * what `fields` then holds. The form is there, once `loaded` is ready, for as long as `saved` is
 * empty. After that a notice takes its place, and a creation also gets a link to the new
 * organization and a button that starts another.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../console/elements/show";
import { defineScreen } from "../../console/screen";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { Link } from "../../design/core/link";
import { staffFrame } from "../frame/staff_page";
import styles from "./creation.module.css";
import { DistrictBox } from "./district_box";
import { AdminFields, Box, Created, FormEnd } from "./form_parts";
import { SchoolForm } from "./school_form";
import { RecordPanel } from "./school_record/record_panel";

type Props = { controller: SchoolForm };

const Form = observer(function Form({ controller }: Props) {
  // Without an `orgId`, administrators can be added and the form can be cleared; an update offers
  // neither. Clever Id and ClassLink Id lock each other: filling one disables the other while that
  // is empty. If both arrive filled, both stay enabled, so that either can be emptied.
  const { orgId, fields, change, admins, district, school, findRecord, saving, save, clear } = controller;
  return (
    <>
      <Box
        label="School Name"
        required
        placeholder="School Name"
        value={fields.name}
        onChange={(name) => change({ name })}
        onKeyDown={({ key }) => {
          // The search for a record starts when the name is finished with one of these keys, not
          // at each letter. The event isn't prevented, so Tab still moves the focus on.
          if (key === "Tab" || key === "Enter") findRecord();
        }}
      />
      {!orgId && <AdminFields admins={admins} onAdd={admins.append} onEmailClick={findRecord} />}
      <Box
        label="Email Domains"
        required
        placeholder="Verified Email Domains"
        spellCheck={false}
        value={fields.domains}
        onChange={(domains) => change({ domains })}
      />
      <Box
        label="Clever Id"
        placeholder="Clever Id"
        spellCheck={false}
        disabled={Boolean(fields.classLinkId) && !fields.cleverId}
        value={fields.cleverId}
        onChange={(cleverId) => change({ cleverId })}
      />
      <Box
        label="ClassLink Id"
        placeholder="ClassLink sourcedId"
        spellCheck={false}
        disabled={Boolean(fields.cleverId) && !fields.classLinkId}
        value={fields.classLinkId}
        onChange={(classLinkId) => change({ classLinkId })}
      />
      <DistrictBox choice={district} />
      <Checkbox
        label="Lesson Restrictions Enabled"
        checked={fields.restrictsLessons}
        onChange={(_, restrictsLessons) => change({ restrictsLessons })}
      />
      <RecordPanel choice={school} />
      <FormEnd isSaving={saving.isBusy} onSave={save} onClear={orgId ? undefined : clear}>
        {orgId ? "Update Organization" : "Create Organization"}
      </FormEnd>
    </>
  );
});

/**
 * Input events bubble in React, so the one `onInput` on the section hears the fields inside it,
 * and none of them has to call `leaving.begin` itself.
 */
const SchoolCreation = observer(function SchoolCreation({ controller }: Props) {
  // `saved` decides between form and notice, so the two are never on screen together. The link
  // back to the dashboard depends on `orgId` alone and stays through both states of an update.
  const { orgId, loaded, saved, createAnother, leaving } = controller;
  return (
    <section className={styles.page} onInput={leaving.begin}>
      {saved && <h2>{orgId ? "Organization Updated!" : "Organization Created!"}</h2>}
      {saved && !orgId && (
        <>
          <Created name={saved.name} id={saved.org_id} path={`#/org/${encodeURIComponent(saved.org_id)}`} />
          <Button variant="outlined" onClick={createAnother}>
            Create Another Organization
          </Button>
        </>
      )}
      {!saved && <Show loaded={loaded}>{() => <Form controller={controller} />}</Show>}
      {orgId && <Link href={`#/org/${encodeURIComponent(orgId)}`}>Back to Dashboard</Link>}
    </section>
  );
});

/**
 * The frame is a function here because its title depends on `orgId`.
 */
export default defineScreen(SchoolForm, SchoolCreation, {
  frame: ({ orgId }) => staffFrame(orgId ? "Update Organization" : "Create Organization"),
});
