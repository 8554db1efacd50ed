import { action } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { SubmitButton } from "../../console/elements/submit_button";
import { PagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { buildSettings } from "../../core/build_settings";
import type { PushPayload } from "../../core/records/staff_push";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { Form } from "../../design/core/form";
import { Link } from "../../design/core/link";
import { Table, TableCell } from "../../design/core/table";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { FileInputButton } from "../../design/inputs/file_input_button";
import { objectAddress } from "../browsers/object_address";
import { CopyId } from "../frame/copy_id";
import { staffSettings } from "../staff_settings";
import { Audience, type AudiencePage } from "./audience";
import styles from "./push.module.css";
import { TaskFooter, TaskMessages, TaskProgress } from "./task_progress";

type Props = { model: Audience };

function Source({ model }: Props) {
  return (
    <div className={styles.choices}>
      <Button variant="contained" size="large" onClick={() => model.open("constraints")}>
        Search Users By Constraints
      </Button>
      <Button variant="contained" size="large" onClick={() => model.open("emails")}>
        Use Email Addresses
      </Button>
    </div>
  );
}

const Emails = observer(function Emails({ model }: Props) {
  return (
    <div className={styles.body}>
      <p>
        Upload an file with user emails separate by new line. <strong>ONE PER LINE</strong>
      </p>
      <FileInputButton
        variant="outlined"
        acceptFormats={[".txt", ".csv", "text/plain"]}
        onSelectFile={action((file) => (model.file = file))}
      >
        Choose File
      </FileInputButton>
      <output dir="auto">{model.file?.name}</output>
    </div>
  );
});

const Constraints = observer(function Constraints({ model }: Props) {
  return (
    <div className={styles.body}>
      <Link href={staffSettings.push.examplesUrl} target="_blank">
        View Examples
      </Link>
      <TextField
        multiline
        fullWidth
        rows={12}
        maxRows={20}
        spellCheck={false}
        // What is previewed is what the audience is made of.
        readOnly={model.isBusy}
        aria-label="Constraints"
        inputClassName={styles.code}
        value={model.constraints}
        onChange={action(({ target }) => (model.constraints = target.value))}
        error={!model.isValid}
        success={model.isValid}
        helperText={model.isValid ? "CONSTRAINTS SYNTAX OK" : "CONSTRAINTS SYNTAX INVALID"}
      />
    </div>
  );
});

const Preview = observer(function Preview({ model }: Props) {
  const { count, results } = model.preview;
  return (
    <>
      <p>There are total {count.toLocaleString("en")} users meet your constraints.</p>
      <p>Here are some users for you to preview. Make sure they look good to you.</p>
      <Table>
        <thead>
          <tr>
            {["Person ID", "Email", "First Name", "Last Name"].map((title) => (
              <TableCell key={title}>{title}</TableCell>
            ))}
          </tr>
        </thead>
        <tbody>
          {results.map(({ person_id, email, first_name, last_name }) => (
            <tr key={person_id} className={styles.person}>
              <TableCell>
                <Link target="_blank" href={`${buildSettings.publicUrl}/${objectAddress(person_id)}`}>
                  {person_id}
                </Link>
              </TableCell>
              <TableCell>{email}</TableCell>
              <TableCell dir="auto">{first_name}</TableCell>
              <TableCell dir="auto">{last_name}</TableCell>
            </tr>
          ))}
        </tbody>
      </Table>
    </>
  );
});

const Payload = observer(function Payload({ model }: Props) {
  const { payload, outcome, isBusy } = model;
  const text = (name: "user_role" | "payload_item_id" | "payload_message") => ({
    fullWidth: true,
    value: payload[name],
    onChange: ({ target }: { target: { value: string } }) => model.change({ [name]: target.value }),
  });
  const choice = (label: string, name: keyof PushPayload) => (
    <Checkbox
      label={label}
      checked={payload[name] === true}
      onChange={(_, isChosen) => model.change({ [name]: isChosen })}
    />
  );
  return (
    <Form className={styles.body} onSubmit={() => model.sendToMe()}>
      <TextField label="User Role" autoCapitalize="none" {...text("user_role")} />
      <fieldset className={styles.choices}>
        <legend>Platform</legend>
        {choice("iOS", "send_to_ios")}
        {choice("Android", "send_to_android")}
      </fieldset>
      <fieldset className={styles.choices}>
        <legend>App</legend>
        {choice("Class App", "send_to_rozoruviv_app")}
        {choice("Parent App", "send_to_parent_app")}
      </fieldset>
      <TextField label="Item Id" spellCheck={false} {...text("payload_item_id")} />
      <TextField label="Push Content" {...text("payload_message")} />
      <SubmitButton fullWidth={false} isBusy={isBusy}>
        Send to me!
      </SubmitButton>
      {outcome && (
        <output>
          <h3>Push Results</h3>
          <p className={styles.messages}>{outcome}</p>
        </output>
      )}
    </Form>
  );
});

const Generating = observer(function Generating({ model: { task } }: Props) {
  return (
    <TaskProgress task={task}>
      {({ s3_url, messages }) => (
        <>
          <TaskMessages>{messages}</TaskMessages>
          <p>Save this task info id if you want to actually send a push to these users.</p>
          <p>
            Task Info Id: <strong>{task.taskId}</strong> <CopyId id={task.taskId!} />
          </p>
          <Link href={s3_url} target="_blank">
            View and Download CSV
          </Link>
        </>
      )}
    </TaskProgress>
  );
});

const PAGES: Record<AudiencePage, DialogPage<Audience>> = {
  source: { title: "Select Source", Body: Source },
  emails: {
    title: "Enter Emails",
    Body: Emails,
    Footer: observer(({ model }) => (
      <>
        <Button onClick={() => model.returnTo("source")}>Back</Button>
        <Next disabled={!model.file} onClick={model.useFile} />
      </>
    )),
  },
  constraints: {
    title: "Define Search Constraints",
    Body: Constraints,
    Footer: observer(({ model }) => (
      <>
        <Button onClick={() => model.returnTo("source")}>Back</Button>
        <Next disabled={!model.isValid || model.isBusy} onClick={() => void model.previewUsers()} />
      </>
    )),
  },
  preview: {
    title: "Preview Users",
    Body: Preview,
    Footer: ({ model }) => (
      <>
        <Button onClick={() => model.returnTo("constraints")}>Back</Button>
        <Next onClick={() => model.open("payload")} />
      </>
    ),
  },
  payload: {
    title: "Push Payload",
    Body: Payload,
    Footer: ({ model }) => (
      <>
        <Button onClick={model.backFromPayload}>Back</Button>
        <Button variant="contained" onClick={model.generate}>
          Generate CSV &gt;&gt;
        </Button>
      </>
    ),
  },
  generating: {
    title: "Generating CSV",
    Body: Generating,
    Footer: ({ model }) => <TaskFooter model={model} onBack={model.backFromGenerating} />,
  },
};

function Next(props: { disabled?: boolean; onClick: () => void }) {
  return (
    <Button variant="contained" color="primary" {...props}>
      Next &gt;&gt;
    </Button>
  );
}

export default function AudienceDialog({ dialog }: { dialog: OpenDialog }) {
  const [model] = useState(() => new Audience(dialog, "source"));
  return <PagedDialog model={model} pages={PAGES} />;
}
