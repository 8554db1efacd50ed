/*
 * Uploads a chosen file to static storage and shows the address it got, with a button to copy it.
 * Choosing a file starts the upload at once, so the two checkboxes count as they stand at that
 * moment and must be set beforehand. The result section hangs on the address alone: it goes away
 * when an upload starts and comes back when one succeeds.
 */
import { useState } from "react";
import { orTell } from "../../console/alerts/or_tell";
import { defineScreen, ScreenController } from "../../console/screen";
import { post } from "../../core/api/request";
import { Button } from "../../design/core/button";
import { Checkbox } from "../../design/core/checkbox";
import { Link } from "../../design/core/link";
import { withSpinner } from "../../design/dialogs/ask";
import { copyText } from "../../design/dialogs/copy_text";
import { FileInputButton } from "../../design/inputs/file_input_button";
import { StaffPage, staffFrame } from "../frame/staff_page";
import styles from "./upload_screen.module.css";

function UploadScreen() {
  const [isFileDownloadable, setFileDownloadable] = useState(false);
  const [removeFileCaching, setRemoveFileCaching] = useState(false);
  const [url, setUrl] = useState("");
  // Holds the address that was copied rather than a yes or no. After a copy of one address, an
  // upload that returns a different one makes the two unequal, and the button offers to copy again
  // without any reset.
  const [copied, setCopied] = useState("");

  const upload = async (file: File) => {
    // If this one fails, the last one's address must not pass for it.
    setUrl("");
    // The file travels as multipart form data in the body, so the two flags go into the query, and
    // the params argument of post stays null.
    const body = new FormData();
    body.set("file", file);
    const query = { is_download: isFileDownloadable, should_not_cache: removeFileCaching };
    // The spinner covers only the request, and orTell stands around both. A falsy result leaves
    // the address empty and the result section hidden.
    const reply = await orTell(
      withSpinner(
        "Uploading…",
        post<{ url: string }>("/api/admin/tool/upload_static_file", null, { query, body }),
      ),
    );
    if (reply) setUrl(reply.url);
  };

  return (
    <StaffPage>
      <div className={styles.page}>
        <h1>Upload File</h1>
        <p>Upload a file (e.g., an image) to our static S3 bucket.</p>
        <Checkbox
          label="Make this a download-only file (leave unchecked for images/videos that display on a webpage)"
          checked={isFileDownloadable}
          onChange={(_, isTicked) => setFileDownloadable(isTicked)}
        />
        <Checkbox
          label="Don’t cache this file (leave unchecked unless you know what you’re doing!)"
          checked={removeFileCaching}
          onChange={(_, isTicked) => setRemoveFileCaching(isTicked)}
        />
        <FileInputButton variant="contained" acceptFormats={[]} onSelectFile={(file) => void upload(file)}>
          Choose File
        </FileInputButton>
        {url && (
          <section aria-label="Uploaded file" className={styles.page}>
            <h2>Upload successful!</h2>
            <p>Here&apos;s the URL:</p>
            <Link className={styles.url} href={url} target="_blank">
              {url}
            </Link>
            <Button
              variant="outlined"
              onClick={() => void copyText(url).then((isCopied) => isCopied && setCopied(url))}
            >
              {copied === url ? "Copied" : "Copy URL to Clipboard"}
            </Button>
          </section>
        )}
      </div>
    </StaffPage>
  );
}

export default defineScreen(ScreenController, UploadScreen, { frame: staffFrame() });
