/*
 * Lets a student type a class code, confirm, and join, then offers the way to the new class. One
 * dialog holds two views: the form stands until a joined class is set, and the success message
 * takes its place. Joining runs in a fixed order, from confirmation over the request to the
 * dashboard's refresh, and only then does the view change.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { confirmJoining } from "../../accounts";
import { orTell } from "../../console/alerts/or_tell";
import { ModalHeader } from "../../console/elements/modal_header";
import { navService } from "../../console/navigation/nav_service";
import { accountStore } from "../../core/account/account_store";
import { post } from "../../core/api/request";
import type { ClassInfo } from "../../core/records/class_info";
import { Button } from "../../design/core/button";
import { DialogContent } from "../../design/core/dialog";
import { Form } from "../../design/core/form";
import { TextField } from "../../design/core/text_field";
import { useOneAtATime } from "../../core/utils/one_at_a_time";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { refreshDashboard } from "../refresh_dashboard";
import styles from "./join_class.module.css";

/** A student with an account joins one more class. */
export default observer(function JoinClass({ dialog }: { dialog: OpenDialog }) {
  const [code, setCode] = useState("");
  const joining = useOneAtATime();
  // Also decides the view: undefined shows the form, a class shows the success message.
  const [joined, setJoined] = useState<Pick<ClassInfo, "class_id" | "name">>();
  const join = async () => {
    // A code of blanks alone counts as none; the same test disables the button.
    if (!code.trim()) return;
    // The confirmation, the request and the refresh share one run, whose isBusy the submit button
    // shows.
    await joining.run(async () => {
      // Declining ends the run before anything is sent, and the typed code stays in the field.
      if (!(await confirmJoining(accountStore.displayName ?? "", accountStore.roles))) return;
      const reply = await orTell(post<{ class: ClassInfo }>("/api/class/join_class", { join_code: code }));
      // Awaited before the class is set, so the button that leads to the class appears only after
      // the refresh has finished.
      if (reply) await refreshDashboard();
      // Without a reply this sets undefined again, so the form stays with its code for another
      // try.
      setJoined(reply?.class);
    });
  };
  return (
    <>
      <ModalHeader title="Join Class" />
      <DialogContent className={styles.content}>
        {joined ? (
          <>
            <p>Success! You're now connected to:</p>
            <strong className={styles.name}>{joined.name}</strong>
            <Button
              variant="contained"
              color="secondary"
              size="large"
              autoFocus
              onClick={() => {
                dialog.close();
                // The id is encoded, so a character such as a slash can't split the path.
                navService.goToPath(`/student/feed/${encodeURIComponent(joined.class_id)}`);
              }}
            >
              Go to {joined.name}
            </Button>
          </>
        ) : (
          <Form className={styles.content} onSubmit={join}>
            <TextField
              fullWidth
              autoFocus
              autoComplete="off"
              autoCapitalize="characters"
              label="Enter the code provided by your teacher:"
              placeholder="Enter Student Code"
              inputClassName={styles.code}
              value={code}
              onChange={({ target }) => setCode(target.value)}
            />
            <Button
              type="submit"
              variant="contained"
              color="secondary"
              size="large"
              disabled={!code.trim()}
              isBusy={joining.isBusy}
            >
              Join Class
            </Button>
          </Form>
        )}
      </DialogContent>
    </>
  );
});
