/*
 * Lets people pick one of their own classes and closes the dialog with its id. The account's role
 * decides which list is offered. A click on a row only marks it; the button below hands the result
 * to whoever opened the dialog.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { ModalHeader } from "../console/elements/modal_header";
import { accountStore } from "../core/account/account_store";
import type { ClassSummary } from "../core/records/account";
import { Avatar } from "../design/core/avatar";
import { Button } from "../design/core/button";
import { DialogActions, DialogContent } from "../design/core/dialog";
import { List, ListItem, ListItemText } from "../design/core/list";
import type { OpenDialog } from "../design/dialogs/open_dialog";

interface ClassSelectorProps {
  /** Closes with the id of the class. */
  dialog: OpenDialog<string>;
  title?: string;
  instructions?: string;
}

/** One of the account's classes. */
export default observer(function ClassSelector({
  dialog,
  title = "Select a Class",
  instructions,
}: ClassSelectorProps) {
  // Undefined until a row is clicked, which keeps the button disabled and makes `chosen!` hold in
  // its handler. Rows are compared by `class_id`, so the mark survives if the list comes back with
  // new objects.
  const [chosen, setChosen] = useState<ClassSummary>();
  const classes = ownClasses();
  return (
    <>
      <ModalHeader title={title} />
      <DialogContent>
        {!classes.length && <p>No classes available.</p>}
        {classes.length > 0 && instructions && <p>{instructions}</p>}
        <List>
          {classes.map((summary) => {
            const { class_id, name, icon_url, theme } = summary;
            return (
              <ListItem
                key={class_id}
                selected={class_id === chosen?.class_id}
                onClick={() => setChosen(summary)}
              >
                <Avatar src={icon_url} style={{ background: theme?.color }} />
                <ListItemText primary={name} />
              </ListItem>
            );
          })}
        </List>
      </DialogContent>
      {classes.length > 0 && (
        <DialogActions>
          <Button variant="contained" disabled={!chosen} onClick={() => dialog.close(chosen!.class_id)}>
            Select
          </Button>
        </DialogActions>
      )}
    </>
  );
});

/**
 * Students get the classes they attend and instructors those they teach. Other roles get an empty
 * list, which shows "No classes available." and leaves out the button.
 */
function ownClasses(): readonly ClassSummary[] {
  const { currentRole, attendsSummaryList, teachesSummaryList } = accountStore;
  if (currentRole === "student") return attendsSummaryList;
  return accountStore.isInstructor() ? teachesSummaryList : [];
}
