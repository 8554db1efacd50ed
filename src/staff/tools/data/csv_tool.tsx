/*
 * Two ways through the same bulk data tool: getting a CSV file, and sending an edited one back.
 * The open tab decides which text is read, whether the button is ready and which request goes out,
 * while the texts of the other tabs stay in state. The upload runs apart from the form with a busy
 * state of its own. Both ways end in `tellOutcome`, since their replies have one shape, and on
 * success the file's outcome follows by email and not on this page.
 */
import { useState } from "react";
import { post } from "../../../core/api/request";
import type { DataToolReply } from "../../../core/records/staff_data";
import { Link } from "../../../design/core/link";
import { Radio, RadioGroup } from "../../../design/core/radio";
import { Tab, Tabs } from "../../../design/core/tabs";
import { tell } from "../../../design/dialogs/ask";
import { FileInputButton } from "../../../design/inputs/file_input_button";
import { staffSettings } from "../../staff_settings";
import { linesOf } from "../../frame/lines";
import { TextBox, ToolForm, useWait, type Wait } from "../../frame/tool_form";
import styles from "./data.module.css";

const ADDRESS = "/api/admin/tool/bulk_updater";

const OBJECTS = "district_id, org_id, class_id, person_id, school_record, and domain";
const KEYWORDS = ":::students, :::teachers, :::admins, :::classes, :::deleted_items, :::schools, :::families";

/**
 * These names serve as tab values and as keys of both lookups in `CsvTool`, so a new view needs an
 * entry in each as well as its own fields.
 */
type View = "query" | "list" | "uploads";

export function CsvTool() {
  const [view, setView] = useState<View>("query");
  const [query, setQuery] = useState("");
  const [list, setList] = useState("");
  const [csvKey, setCsvKey] = useState("");
  const [fileType, setFileType] = useState("input");
  // The form hands `download` its own `wait`; this one belongs to the upload, so that
  // `upload.isBusy` turns off the upload button alone.
  const upload = useWait();
  // Takes the text of the open tab, so readiness follows what is on show: with a query typed but
  // the list empty, switching to "list" turns the download button off.
  const typed = { query, list, uploads: csvKey }[view];

  const download = async (wait: Wait) => {
    // The service gets one string and not an array: the lines `a` and `b` go out as "a,b".
    const identifier_list = linesOf(list).join(",");
    // Functions and not promises, because building the promises here would send all three requests
    // at once. Only the one under the current `view` is called below.
    const request = {
      query: () => post<DataToolReply>(`${ADDRESS}/get_export_data`, { query }),
      // Shares its endpoint with the typed query. The fixed query word marks it as a bulk
      // download, and the objects themselves travel in `identifier_list`.
      list: () =>
        post<DataToolReply>(`${ADDRESS}/get_export_data`, {
          query: "bulk_download_objects",
          identifier_list,
        }),
      // Fetches a file of an earlier upload by its raw key; the radio choice says whether that key
      // is for an input or an output file.
      uploads: () =>
        post<DataToolReply>(`${ADDRESS}/fetch_input_file`, {
          csv_key: csvKey,
          troubleshoot_file_type: fileType,
        }),
    };
    await tellOutcome(await wait(request[view]()), "download");
  };

  const send = async (file: File) => {
    // A file can't travel among plain parameters, so it goes as a form field named "file" in the
    // request body, with null in the place of the parameters.
    const body = new FormData();
    body.set("file", file);
    const request = post<DataToolReply>(`${ADDRESS}/upload_data`, null, { body });
    await tellOutcome(await upload.wait(request), "import");
  };

  return (
    <>
      <Link href={staffSettings.dataTool.helpUrl} target="_blank">
        How to use CSV Bulk Data Tool
      </Link>
      <Tabs aria-label="What to download" value={view} onChange={setView} className={styles.tabs}>
        <Tab value="query" label="Query For Objects" />
        <Tab value="list" label="Bulk Download Objects" />
        <Tab value="uploads" label="Troubleshoot CSV uploads" />
      </Tabs>
      <ToolForm isQuiet button="Download File" isReady={typed.trim() !== ""} run={download}>
        {view === "query" && (
          <>
            <p>Supported objects: {OBJECTS}</p>
            <p>Supported keywords: {KEYWORDS}</p>
            <TextBox
              label="Query"
              placeholder="org.1234-5678-abcde:::classes"
              value={query}
              onChange={setQuery}
            />
          </>
        )}
        {view === "list" && (
          <>
            <p>Paste a list of email addresses or object IDs (one per line) to download them as a CSV.</p>
            <p>
              You can download people, classes, school records, orgs, and districts, but everything in the
              list must be of the same type.
            </p>
            <TextBox isList rows={15} label="Email addresses or IDs" value={list} onChange={setList} />
          </>
        )}
        {view === "uploads" && (
          <>
            <p>Paste a raw csv key for the csv upload input or output file.</p>
            <p>
              You can find this information under input_s3_filename or output_s3_filename in csv_updater_error
              or csv_data_tool scalyr logs. Note that we delete user input files on successful upload or after
              24 hours for security purposes.
            </p>
            <TextBox
              label="Raw csv key"
              placeholder="csv_bulk_updater-person.1234-5678-abcde-1600000000.csv"
              value={csvKey}
              onChange={setCsvKey}
            />
            <RadioGroup row label="File Type:" value={fileType} onChange={setFileType}>
              <Radio value="input" label="Input" />
              <Radio value="output" label="Output" />
            </RadioGroup>
          </>
        )}
      </ToolForm>
      <div className={styles.instructions}>
        <p>1. Download a CSV for the data you’re trying to update using the “Download CSV” button above.</p>
        <p>
          2. Change fields so they reflect the data you want saved. You do not need to include all columns if
          you only plan to update a few fields.
        </p>
        <p>
          3. Upload the updated CSV to apply changes. You will receive an email with the status of your
          upload.
        </p>
        <p>
          To create a District or Org: Upload a CSV with the appropriate headers and an empty identifier (
          <Link href={staffSettings.dataTool.templateUrl} target="_blank">
            template
          </Link>
          ). An email will be sent with the new District or Org IDs and IDs for any created Admins.
        </p>
        <FileInputButton
          variant="contained"
          size="large"
          acceptFormats={[".csv", "text/csv"]}
          disabled={upload.isBusy}
          onSelectFile={(file) => void send(file)}
        >
          Upload CSV
        </FileInputButton>
      </div>
    </>
  );
}

/**
 * Tells how a request was received, for downloads and uploads alike. Without a reply neither
 * branch runs and nothing is shown from here.
 */
async function tellOutcome(reply: DataToolReply | undefined, what: "download" | "import"): Promise<void> {
  if (reply?.success) {
    // Success means that the job was accepted, not that it is done, hence the mention of an email.
    const message = `Your ${what} has started; you will receive an email once it is complete.`;
    await tell({ title: "Success", message });
  } else if (reply) {
    await tell({ title: "Error", message: reply.error });
  }
}
