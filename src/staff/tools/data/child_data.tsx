/*
 * Asks the service for an archive of one child's journal in one class and saves it from the
 * address in the reply. The three boxes are sent together as typed, with no check here that they
 * are filled. The reply then decides the outcome: an address starts the download, and its absence
 * brings an apology.
 */
import { useState } from "react";
import { get } from "../../../core/api/request";
import type { ChildData as Reply } from "../../../core/records/staff_data";
import { saveFileFrom } from "../../../core/utils/save_file";
import { tell } from "../../../design/dialogs/ask";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";

export function ChildData() {
  const [parent, setParent] = useState("");
  const [childId, setChildId] = useState("");
  const [classId, setClassId] = useState("");

  const download = async (wait: Wait) => {
    const params = { parent_id_or_email: parent, child_id: childId, class_id: classId };
    const reply = await wait(get<Reply>("/api/admin/util/download_student_data", params));
    if (!reply) return;
    // A reply without an address is taken as an empty journal, so there is nothing to save and a
    // message takes its place.
    if (!reply.redirect_url) {
      await tell({ message: `Sorry - ${childId} hasn't added any items to ${classId} yet!` });
      return;
    }
    saveFileFrom(reply.redirect_url);
    await tell({
      title: "Download Started!",
      message: "Downloading journal archives can take a while depending on your Internet connection.",
    });
  };

  return (
    <ToolForm button="Download Journal" busyWords="Preparing Zip" run={download}>
      <TextBox label="Parent Email or Id" value={parent} onChange={setParent} />
      <TextBox label="Child Id" value={childId} onChange={setChildId} />
      <TextBox label="Class Id" value={classId} onChange={setClassId} />
    </ToolForm>
  );
}
