/*
 * Collects a school id and teacher addresses, fetches a summary of the intended move and opens the
 * confirming dialog with it. Nothing is moved by this form; the dialog sends that request.
 */
import { useState } from "react";
import { get } from "../../../core/api/request";
import { LINE_SEPARATOR, type TeacherTransfer } from "../../../core/records/support_tools";
import { tell } from "../../../design/dialogs/ask";
import { linesOf } from "../../frame/lines";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";
import { openTeacherTransfer } from "./dialogs";

export function TransferTeachers() {
  const [schoolId, setSchoolId] = useState("");
  const [typed, setTyped] = useState("");

  const summarize = async (wait: Wait) => {
    const emails = linesOf(typed).filter((line) => line && !line.includes(":::"));
    if (!emails.length) return tell({ message: "No teacher emails entered!" });
    const transfer = await wait(
      get<TeacherTransfer>("/api/admin/util/get_bulk_teacher_transfer_summary", {
        org_id: schoolId,
        emails: emails.join(LINE_SEPARATOR),
      }),
    );
    // The summary is passed on whole, including the addresses that matched nobody.
    if (transfer) openTeacherTransfer({ transfer });
  };

  return (
    <ToolForm button="Get Transfer Summary" run={summarize}>
      <TextBox label="Org Id" value={schoolId} onChange={setSchoolId} />
      <TextBox isList label="Teacher emails (one per line)" value={typed} onChange={setTyped} />
    </ToolForm>
  );
}
