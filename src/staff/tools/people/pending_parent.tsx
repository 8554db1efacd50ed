/*
 * Looks up a parent by email or id and shows the account with the classes and children still
 * pending for it. The search box and the last result are separate state, so typing a new search
 * leaves the old result in view until another reply comes. Table rows are keyed by class id and
 * child id together, which keeps two children in one class apart.
 */
import { useState } from "react";
import { get } from "../../../core/api/request";
import type { PendingParent as Found } from "../../../core/records/support_tools";
import { Table, TableCell } from "../../../design/core/table";
import styles from "../../frame/tool.module.css";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

/**
 * Headings are matched to the cells of a row by position alone, so a change of order or number
 * here must be made in the rows too.
 */
const COLUMNS = ["Class Id", "Class Name", "Child Id", "Child Name"];

export function PendingParent() {
  const [typed, setTyped] = useState("");
  // Undefined until the first successful lookup, which keeps the facts and the table off the page.
  const [found, setFound] = useState<Found>();

  const lookUp = async (wait: Wait) => {
    const params = { person_id_or_email: typed.trim() };
    const reply = await wait(get<Found>("/api/admin/tool/lookup_pending_parent", params));
    // Without a reply the earlier result stays.
    if (reply) setFound(reply);
  };

  return (
    <>
      <ToolForm button="Look Up" isReady={typed.trim() !== ""} run={lookUp}>
        <TextBox label="Parent Email or Id" value={typed} onChange={setTyped} />
      </ToolForm>
      {found && (
        <>
          <dl className={styles.facts}>
            <dt>Parent Id</dt>
            <dd>{found.parent_obj.person_id}</dd>
            <dt>Parent Name</dt>
            <dd dir="auto">{found.parent_obj.display_name}</dd>
            <dt>Parent Email</dt>
            <dd>{found.parent_obj.email}</dd>
          </dl>
          <h2>Pending Class Info</h2>
          <Table>
            <thead>
              <tr>
                {COLUMNS.map((title) => (
                  <TableCell key={title} component="th">
                    {title}
                  </TableCell>
                ))}
              </tr>
            </thead>
            <tbody>
              {found.pending_list.map(({ class_id, class_name, sign_up_child_id, sign_up_child_name }) => (
                <tr key={class_id + sign_up_child_id}>
                  <TableCell>{class_id}</TableCell>
                  <TableCell dir="auto">{class_name}</TableCell>
                  <TableCell>{sign_up_child_id}</TableCell>
                  <TableCell dir="auto">{sign_up_child_name}</TableCell>
                </tr>
              ))}
            </tbody>
          </Table>
        </>
      )}
    </>
  );
}
