/*
 * Draws one caption as a table row: its language, the state of its file and a button to delete it.
 * The row holds no state of its own; what is picked, chosen or deleted goes to the parent through
 * callbacks. Which of the four file states is shown follows from the caption's fields.
 */
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { Delete } from "../../design/icons/delete";
import { FileInputButton } from "../../design/inputs/file_input_button";
import { useText } from "../../strings";
import { webHref } from "../links/web_href";
import { CAPTION_LANGUAGES, captionLanguageName, PRIMARY_LANGUAGES, type CaptionRecord } from "./captions";
import styles from "./object_settings.module.css";
import { OptionSelect } from "./option_select";

/** A caption while it is edited, with an identity for its row. */
export interface EditedCaption extends CaptionRecord {
  /**
   * Stays the same while the language and file change, so the row keeps its identity and an upload
   * that ends later can find its caption again.
   */
  localUUID: string;
  /** How that of its file goes, until there is one. */
  upload?: "UPLOADING" | "FAILED";
}

/**
 * The unused codes leave out this row's own language, as that is in use by the row itself.
 */
interface Props {
  caption: EditedCaption;
  unusedCaptionLanguageCodes: readonly string[];
  onSelectLanguage: (code: string) => void;
  onSelectFile: (file: File) => void;
  onDelete: () => void;
}

/**
 * Names the format by file extension and by MIME type, since systems differ in which of these they
 * know for a caption file.
 */
const FORMATS = [".vtt", ".webvtt", "text/vtt"];

export function CaptionRow({
  caption,
  unusedCaptionLanguageCodes,
  onSelectLanguage,
  onSelectFile,
  onDelete,
}: Props) {
  const t = useText("accessibility");
  // The id of a stored file outranks the upload field, which isn't cleared after a success. A
  // caption with an id and "UPLOADING" thus counts as "UPLOADED", and one with neither as
  // "NOT_UPLOADED".
  const state = caption.captionSrc_S3id ? "UPLOADED" : (caption.upload ?? "NOT_UPLOADED");
  // Filtering the full list keeps its order, and the row's own code is added back so that the
  // select can show its value. With rows for "en" and "es", the first offers "en", "zh-Hans" and
  // the rest, but not "es".
  const languages = CAPTION_LANGUAGES.filter(
    (code) => code === caption.languageCode || unusedCaptionLanguageCodes.includes(code),
  );
  // The dividing line goes below the last common language that is still on offer, whichever that
  // is. If other rows have taken them all, this is undefined and no line is drawn.
  const lastPrimary = languages.findLast((code) => PRIMARY_LANGUAGES.includes(code));

  return (
    <tr>
      <td>
        <OptionSelect
          aria-label={t("accessibility:captionLanguageColumnName")}
          value={caption.languageCode}
          options={languages.map((code) => ({
            value: code,
            label: captionLanguageName(code),
            endsGroup: code === lastPrimary,
          }))}
          onUpdate={onSelectLanguage}
        />
      </td>
      <td>
        {state === "NOT_UPLOADED" && (
          <FileInputButton
            size="small"
            variant="outlined"
            testId=":caption-upload-btn"
            acceptFormats={FORMATS}
            onSelectFile={onSelectFile}
          >
            {t("accessibility:captionUploadButton")}
          </FileInputButton>
        )}
        {state === "UPLOADING" && (
          <output className={styles.uploading}>
            <CircularProgress size={18} /> {t("accessibility:captionUploadingStatusText")}
          </output>
        )}
        {state === "UPLOADED" && (
          <a href={webHref(caption.captionSrc)} target="_blank" rel="noopener noreferrer">
            {t("accessibility:captionUploadedLinkText")}
          </a>
        )}
        {state === "FAILED" && (
          <span role="alert" className={styles.failed}>
            {t("accessibility:captionUploadFailedStatusText")}
          </span>
        )}
      </td>
      <td>
        <IconButton aria-label={t("accessibility:captionDeleteFileButton")} onClick={onDelete}>
          <Delete />
        </IconButton>
      </td>
    </tr>
  );
}
