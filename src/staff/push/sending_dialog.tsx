/*
 * Draws the pages over one `Sending` model, which holds all the state and decides which page is
 * open. The first page fills in the id and starts the look-up, the second shows whom the pushes
 * would reach and has the button that sends them, and the last shows the task until its outcome is
 * there. Components that read changing fields of the model are observers, the others just pass it
 * on.
 */
import { action } from "mobx";
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { PagedDialog, Waiting, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { Button } from "../../design/core/button";
import { Table, TableCell } from "../../design/core/table";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import { TextBox, ToolForm } from "../frame/tool_form";
import styles from "./push.module.css";
import { Sending, type SendingPage } from "./sending";
import { TaskFooter, TaskMessages, TaskProgress } from "./task_progress";

type Props = { model: Sending };

/**
 * The fixed locale groups digits the same way in every browser: 12345 gives "12,345 users".
 */
const users = (count: number) => `${count.toLocaleString("en")} users`;

/**
 * Blanks alone don't enable the button, since `lookUp` trims the text and would ask about an empty
 * id.
 */
const Source = observer(function Source({ model }: Props) {
  return (
    <ToolForm button="Lookup Task" isReady={model.typed.trim() !== ""} run={model.lookUp}>
      <TextBox
        label="Enter a Task Info ID"
        value={model.typed}
        onChange={action((text) => (model.typed = text))}
      />
    </ToolForm>
  );
});

/**
 * The page opens before the numbers arrive, so missing stats mean that the look-up is still under
 * way. If it fails, the model itself goes back to the first page. Sent times come in seconds and
 * are multiplied by 1000 for `Date`.
 */
const Confirm = observer(function Confirm({ model: { stats } }: Props) {
  if (!stats) return <Waiting />;
  return (
    <div className={styles.body}>
      <h3>Will Send:</h3>
      <Table>
        <thead>
          <tr>
            {["Device", "Class App", "Parent App"].map((title) => (
              <TableCell key={title}>{title}</TableCell>
            ))}
          </tr>
        </thead>
        <tbody>
          <tr>
            <TableCell>iOS</TableCell>
            <TableCell>{users(stats.ios_rozoruviv_count)}</TableCell>
            <TableCell>{users(stats.ios_parent_count)}</TableCell>
          </tr>
          <tr>
            <TableCell>Android</TableCell>
            <TableCell>{users(stats.android_rozoruviv_count)}</TableCell>
            <TableCell>{users(stats.android_parent_count)}</TableCell>
          </tr>
        </tbody>
      </Table>
      <p>Skipped: {users(stats.skip_count)}</p>
      <h3>Sent History:</h3>
      {stats.sent_timestamps.length ? (
        <ul>
          {stats.sent_timestamps.map((seconds) => (
            <li key={seconds}>{t("dates:angularMedium", { date: new Date(seconds * 1000) })}</li>
          ))}
        </ul>
      ) : (
        <p>Not sent yet.</p>
      )}
    </div>
  );
});

/**
 * Needs no observer: `model.task` stays the same object, and `TaskProgress` reads what changes in
 * it. The inner function runs once there is an outcome.
 */
function Progress({ model }: Props) {
  return (
    <TaskProgress task={model.task}>
      {({ success_count, failed_count, skip_count, messages }) => (
        <>
          <h3>Stats</h3>
          <p>Sent Count: {success_count}</p>
          <p>Failed Count: {failed_count}</p>
          <p>Skip Count: {skip_count}</p>
          <TaskMessages>{messages}</TaskMessages>
        </>
      )}
    </TaskProgress>
  );
}

/**
 * The `Record` type demands an entry for each page name of the model. The footer that sends is an
 * observer because stats arrive after it is first drawn, and its button has to wake up then.
 */
const PAGES: Record<SendingPage, DialogPage<Sending>> = {
  source: { title: "Select Source", Body: Source },
  confirm: {
    title: "Confirm Data",
    Body: Confirm,
    Footer: observer(({ model }) => (
      <>
        <Button onClick={model.back}>Back</Button>
        <Button variant="contained" color="error" disabled={!model.stats} onClick={model.send}>
          SEND PUSH &gt;&gt;
        </Button>
      </>
    )),
  },
  sending: {
    title: "Sending Pushes",
    Body: Progress,
    Footer: ({ model }) => <TaskFooter model={model} onBack={model.back} />,
  },
};

export default function SendingDialog({ dialog }: { dialog: OpenDialog }) {
  // Made by a function so that one model lasts as long as the dialog. A new one per render would
  // lose the typed id and the followed task.
  const [model] = useState(() => new Sending(dialog, "source"));
  return <PagedDialog model={model} pages={PAGES} />;
}
