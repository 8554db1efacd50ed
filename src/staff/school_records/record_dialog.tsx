/*
 * Shows one school record for editing, or a blank one for creating, and hands the outcome back
 * through the dialog it stands in. The outer component waits for the record and then mounts the
 * form, which keeps the typed values beside the stored ones in a single EditedRecord. Saving and
 * deleting share one gate, so a second request can't start while one runs. Each closes the dialog
 * first and then reports the result. Whoever opened the dialog receives a record, true after a
 * deletion, or nothing when a new school is abandoned.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { locationService } from "../../console/data/location_service";
import { CountryPicker } from "../../console/elements/country_picker";
import { ExitButton } from "../../console/elements/exit_button";
import { ModalHeader } from "../../console/elements/modal_header";
import { RegionPicker } from "../../console/elements/region_picker";
import { Show } from "../../console/elements/show";
import { CheckButton } from "../../console/elements/square_buttons";
import { BackendError } from "../../core/api/api_error";
import { get, post } from "../../core/api/request";
import type { StaffSchoolRecord } from "../../core/records/school_records";
import { EditedRecord } from "../../core/store/edited_record";
import { useLoaded } from "../../core/store/use_loaded";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { DialogContent } from "../../design/core/dialog";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import { useWorkInDialog } from "../../design/dialogs/dialog_around";
import { ask, tell, withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import styles from "./school_records.module.css";

/**
 * The empty id marks a school that doesn't exist yet: the form tests it to choose its title, its
 * messages and whether there is anything to delete.
 */
const NEW_SCHOOL: StaffSchoolRecord = {
  school_record_id: "",
  name: "",
  street: "",
  city: "",
  state: "",
  zip: "",
  country: "",
  parent_id: "",
  external_id: "",
  national_id: "",
  website: "",
  org: "",
  is_closed: false,
};

/**
 * Leaving out the one boolean makes record[key] a string for each remaining name, as a text
 * field's value has to be.
 */
type TextFieldName = Exclude<keyof StaffSchoolRecord, "is_closed">;

interface RecordDialogProps {
  /** True: it has been deleted. */
  dialog: OpenDialog<StaffSchoolRecord | true>;
  schoolId?: string;
}

/**
 * The form is mounted only once there is a record, because it builds its editing state from it on
 * the first render. Until then a plain header and the loading state stand in its place.
 */
export default observer(function RecordDialog({ dialog, schoolId }: RecordDialogProps) {
  const loaded = useLoaded(async () => (schoolId ? findRecord(schoolId) : NEW_SCHOOL));
  if (loaded.value) return <RecordForm dialog={dialog} stored={loaded.value} />;
  return (
    <>
      <ModalHeader title="Edit School" />
      <DialogContent className={styles.page}>
        <Show loaded={loaded}>{() => null}</Show>
      </DialogContent>
    </>
  );
});

/** The search may find others, too, when the record has gone. */
async function findRecord(id: string): Promise<StaffSchoolRecord> {
  const { schools } = await get<{ schools: StaffSchoolRecord[] }>("/api/admin/school_records_dashboard", {
    search_term: id,
  });
  // The search term is the id, yet the answer is a list, so only an exact match counts. Taking the
  // first hit could open, and later overwrite, another school.
  const record = schools.find(({ school_record_id }) => school_record_id === id);
  if (record) return record;
  throw new BackendError({ error_code: 404, error_title: "This school record no longer exists." });
}

const RecordForm = observer(function RecordForm({
  dialog,
  stored,
}: Pick<RecordDialogProps, "dialog"> & { stored: StaffSchoolRecord }) {
  // The initializer runs once for each mounted form, so typed values survive later renders, and a
  // different stored record would need a new form.
  const [form] = useState(() => new EditedRecord(stored));
  const { edited: record, change, holdsWork } = form;
  const { isBusy, run } = useOneAtATime();
  useWorkInDialog(isBusy);
  const { school_record_id, name, city, state, country } = record;

  // The common path of saving and deleting: one request at a time, with a spinner, and failures
  // told to the user. Undefined means there is no reply, and both callers then leave the dialog
  // open with what was typed.
  const send = <Reply,>(words: string, request: () => Promise<Reply>): Promise<Reply | undefined> =>
    run(() => orTell(withSpinner(words, request())));

  const save = async () => {
    if (isBusy) return;
    // Text of nothing but spaces counts as missing. With the city typed as "  ", trim gives "",
    // the check fails and no request is made.
    if (![name, city, state, country].every((text) => text.trim())) {
      void tell({
        title: "Not enough info",
        message: "Name, City, State, Country are all required fields.",
      });
      return;
    }
    const reply = await send(school_record_id ? "Editing school..." : "Creating school...", async () => {
      // What a colleague has changed meanwhile stays.
      if (school_record_id) form.take(await findRecord(school_record_id));
      // The endpoint takes the parent under another name, and org is left out of what is sent.
      const { parent_id, org: _org, ...sent } = form.edited;
      return post<{ school: StaffSchoolRecord }>("/api/admin/create_or_edit_school", {
        ...sent,
        parent_school_record: parent_id,
        school_record_id: school_record_id || undefined,
      });
    });
    if (!reply) return;
    dialog.close(reply.school);
    void tell({
      title: school_record_id ? "School Record Edited" : "School Record Created",
      message: reply.school.school_record_id,
    });
  };

  const remove = async () => {
    // Names the school as it was loaded, so a new name that was typed but not saved doesn't appear
    // in the question.
    const message = `Delete ${stored.name}? Teachers who have named it as their school will have none.`;
    if (!(await ask({ message, ok: "Delete", tone: "DANGER" }))) return;
    const reply = await send("Deleting school...", () =>
      post<{ deleted_school: string }>("/api/admin/delete_school", { school_id: school_record_id }),
    );
    if (!reply) return;
    // True instead of a record tells the opener that the row has gone and can't be updated in
    // place.
    dialog.close(true);
    void tell({ title: "School Deleted", message: `Deleted school: ${reply.deleted_school}` });
  };

  // What was only typed goes with the dialog.
  const exit = async () => {
    const question = "You have unsaved changes, are you sure you want to exit?";
    if (holdsWork && !(await ask({ message: question }))) return;
    // An existing school closes with its stored record, without the unsaved edits, so the opener
    // still gets a record for its row. A new school has none to give.
    if (school_record_id) dialog.close(form.stored);
    else dialog.dismiss();
  };
  // Without a dependency list this runs after each render, so Escape calls the exit that knows the
  // current holdsWork. With an empty list it would keep the first render's answer.
  useEffect(() => {
    dialog.onEscape = () => void exit();
  });
  // The function reads holdsWork from the form when it is called, not as it was at render. What
  // askWhile returns becomes the effect's cleanup.
  useEffect(() => dialog.askWhile(() => form.holdsWork), [dialog, form]);

  /** No other country has the same states. Back in the stored one the school is where it was. */
  const moveTo = (chosen: string) => {
    // With Ohio stored in the United States, choosing Canada empties the state, and choosing the
    // United States again brings Ohio back. Choosing the same country, or a first one where none
    // was set, keeps the state as it is.
    const isMove = country && chosen !== country;
    const there = chosen === form.stored.country ? form.stored.state : "";
    change({ country: chosen, state: isMove ? there : state });
  };

  // Draws an input bound to one text property of the record. The key has to be the property's own
  // name, since it both reads the value and names the change.
  const field = (label: string, key: TextFieldName, placeholder?: string, maxLength = 200) => (
    <TextField
      fullWidth
      label={label}
      placeholder={placeholder}
      maxLength={maxLength}
      autoComplete="off"
      value={record[key]}
      onChange={({ target }) => change({ [key]: target.value })}
    />
  );

  return (
    <>
      <ModalHeader
        title={school_record_id ? "Edit School" : "Create School"}
        endButton={<CheckButton disabled={isBusy} onClick={() => void save()} />}
      >
        <ExitButton onClick={() => void exit()} />
      </ModalHeader>
      <DialogContent className={styles.page}>
        {school_record_id && (
          <TextField
            fullWidth
            readOnly
            label="School Record ID"
            placeholder="School Record ID"
            value={school_record_id}
          />
        )}
        {field("Name", "name", "School Name")}
        {field("Street", "street")}
        {field("City", "city", undefined, 40)}
        <RegionPicker
          label="State"
          countryCode={locationService.getCountryMatchingName(country)?.code}
          selectedRegion={state}
          onSelect={(region) => change({ state: region.name })}
        />
        {field("Zip", "zip", undefined, 20)}
        <CountryPicker
          label="Country"
          selectedCountry={country}
          onSelect={({ name: chosen }) => moveTo(chosen)}
        />
        {field("Parent School Record", "parent_id", "Parent School ID")}
        {field("Website", "website")}
        {field("External ID", "external_id")}
        {field("National ID", "national_id")}
        <Checkbox
          label="Closed"
          checked={record.is_closed}
          onChange={(_, is_closed) => change({ is_closed })}
        />
        {school_record_id && (
          <Button
            variant="outlined"
            color="error"
            className={styles.delete}
            disabled={isBusy || Boolean(stored.org)}
            onClick={() => void remove()}
          >
            Delete School
          </Button>
        )}
      </DialogContent>
    </>
  );
});
