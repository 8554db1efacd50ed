/*
 * Draws the staff page on which a district is created, or changed when the controller has a
 * districtId. What is typed goes through the controller's change and comes back in fields, which
 * the observer components draw again; the components keep no state of their own. DistrictCreation
 * chooses between the form and the result: while saved is unset the form stands, behind Show if
 * the controller has something to load. Once saved is set, the form gives way to a heading, and
 * for a new district also to its details and a button that starts another.
 */
import { observer } from "mobx-react-lite";
import { Show } from "../../console/elements/show";
import { defineScreen } from "../../console/screen";
import type { DistrictInfo } from "../../core/records/school";
import { wholeName } from "../../core/shared/names";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { Link } from "../../design/core/link";
import { staffFrame } from "../frame/staff_page";
import styles from "./creation.module.css";
import { DistrictForm } from "./district_form";
import { AdminFields, Box, Created, FormEnd } from "./form_parts";

type Props = { controller: DistrictForm };

/**
 * Pairs a field of the form with its label. The names are used both to read fields and as the key
 * handed to change, so a new switch needs an on/off field of the same name in the controller.
 */
const SWITCHES = [
  ["high_value", "High Value"],
  ["is_lti_enabled", "Is LTI Enabled"],
  ["is_combined_district", "Is Combined District"],
  ["is_test", "Is Test District"],
] as const;

/**
 * Serves both cases: districtId decides the wording of the button and whether the form can be
 * cleared, while district, once there, adds the list of present admins under the rows for new
 * ones.
 */
const Form = observer(function Form({ controller }: Props) {
  // These functions are taken off the controller and called on their own, so they have to be bound
  // there.
  const { districtId, district, fields, change, admins, saving, save, clear } = controller;
  return (
    <>
      <Box
        label="District Name"
        required
        placeholder="District Name"
        value={fields.name}
        onChange={(name) => change({ name })}
      />
      <AdminFields admins={admins} onAdd={admins.appendToComplete} />
      {district && <Administrators of={district} />}
      <div className={styles.switches}>
        {SWITCHES.map(([name, label]) => (
          <Checkbox
            key={name}
            label={label}
            checked={fields[name]}
            onChange={(_, isOn) => change({ [name]: isOn })}
          />
        ))}
      </div>
      <Rostering controller={controller} />
      <FormEnd isSaving={saving.isBusy} onSave={save} onClear={districtId ? undefined : clear}>
        {districtId ? "Update District" : "Create District"}
      </FormEnd>
    </>
  );
});

/**
 * Read-only: the rows in AdminFields are for admins to be added, these are the ones the district
 * has already.
 */
function Administrators({ of: { admins } }: { of: DistrictInfo }) {
  if (!admins.objects.length) return <p>This district currently has no district admins.</p>;
  return (
    <div>
      <p>List of current district admins (note: Admins can be edited using the CSV Bulk Data Tool):</p>
      {admins.objects.map((admin) => (
        <p key={admin.person_id} dir="auto">
          {admin.person_id} - {wholeName(admin)} ({admin.email})
        </p>
      ))}
    </div>
  );
}

/**
 * The two ways of rostering shut each other out. Where ClassLink is offered, a tenant without a
 * token disables the token box, and a token without a tenant disables the ClassLink box. If both
 * are there, both boxes stay open, so that either can be emptied. Where ClassLink isn't offered,
 * the token box is never disabled, as its neighbour would not be there to clear.
 */
const Rostering = observer(function Rostering({ controller }: Props) {
  const { fields, change, hasToken, hasTenant, hasStoredToken, offersClassLink, removeToken } = controller;
  return (
    <>
      <Box
        label="Clever Token"
        placeholder="Clever OAuth Token"
        spellCheck={false}
        disabled={offersClassLink && hasTenant && !hasToken}
        value={fields.clever_auth_token}
        onChange={(clever_auth_token) => change({ clever_auth_token })}
        helperText={
          hasStoredToken && (
            <span>
              This district has a token, which stays secret. Another one takes its place.{" "}
              <Link onClick={removeToken}>Remove it</Link>
            </span>
          )
        }
      />
      {offersClassLink && (
        <Box
          label="ClassLink ID"
          placeholder="ClassLink Tenant ID"
          spellCheck={false}
          disabled={hasToken && !hasTenant}
          value={fields.classlink_tenant_id}
          onChange={(classlink_tenant_id) => change({ classlink_tenant_id })}
        />
      )}
    </>
  );
});

/**
 * Input events bubble up to the section, so typing in a box below reaches leaving.begin without
 * the box knowing of it. Ids are encoded for the address: "a/b" becomes "a%2Fb" and stays one part
 * of the path.
 */
const DistrictCreation = observer(function DistrictCreation({ controller }: Props) {
  const { districtId, loaded, saved, createAnother, leaving } = controller;
  return (
    <section className={styles.page} onInput={leaving.begin}>
      {saved && <h2>{districtId ? "District Updated!" : "District Created!"}</h2>}
      {saved && !districtId && (
        <>
          <Created
            name={saved.name}
            id={saved.district_id}
            path={`#/district/${encodeURIComponent(saved.district_id)}`}
          />
          <Button variant="outlined" onClick={createAnother}>
            Create Another District
          </Button>
        </>
      )}
      {!saved &&
        (loaded ? (
          <Show loaded={loaded}>{() => <Form controller={controller} />}</Show>
        ) : (
          <Form controller={controller} />
        ))}
      {districtId && <Link href={`#/district/${encodeURIComponent(districtId)}`}>Back to Dashboard</Link>}
    </section>
  );
});

/**
 * The frame's title follows the same districtId as the button and the headings.
 */
export default defineScreen(DistrictForm, DistrictCreation, {
  frame: ({ districtId }) => staffFrame(districtId ? "Update District" : "Create District"),
});
