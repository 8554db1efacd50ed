/*
 * Has the cached preview of a link dropped and shows the raw answer to it. ToolForm hands its own
 * `wait` to `invalidate`, so this tool keeps no busy state itself.
 */
import { useState } from "react";
import { post } from "../../../core/api/request";
import type { InvalidatedPreview } from "../../../core/records/staff_content";
import { tell } from "../../../design/dialogs/ask";
import { staffSettings } from "../../staff_settings";
import { TextBox, ToolForm, type Wait } from "../../frame/tool_form";
import styles from "./content.module.css";

export function LinkPreview() {
  // The setting is only the starting value; an edit lasts as long as the tool is mounted and isn't
  // written back.
  const [distributionId, setDistributionId] = useState(staffSettings.linkPreviewDistributionId);
  const [url, setUrl] = useState("");

  const invalidate = async (wait: Wait) => {
    // Measured without the spaces around it, just as the URL is sent, so blanks alone don't pass.
    if (url.trim().length < 2) return tell({ message: "Please enter a URL." });
    const params = { url: url.trim(), cloudfront_distribution_id: distributionId };
    const reply = await wait(post<InvalidatedPreview>("/api/admin/tool/invalidate_link_preview", params));
    if (!reply) return;
    // Indented by two spaces for reading, which is why the dialog below is a wide one.
    const message = (
      <span className={styles.reply}>AWS Response: {JSON.stringify(reply.aws_result, null, 2)}</span>
    );
    await tell({ message, isWide: true });
  };

  return (
    <ToolForm button="Invalidate URL Link Preview" run={invalidate}>
      <p>
        The link_details preview is used in messaging and activitites to show a preview of linked URLs to
        users. We cache the responses using cloudfront, it can be useful to invalidate a response sometime, if
        we cached something bad.
      </p>
      <TextBox label="Cloudfront Distribution ID" value={distributionId} onChange={setDistributionId} />
      <TextBox label="URL" value={url} onChange={setUrl} />
    </ToolForm>
  );
}
