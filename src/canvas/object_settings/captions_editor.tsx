/*
 * Keeps the list of a video's captions while it is edited, uploads their files and tells the owner
 * when the captions that have a file change. Every edit goes through one update function, which
 * writes the list to a ref and to the state. The ref serves callbacks that finish later, the state
 * serves drawing. Rows without a file stay in here and vanish with the dialog.
 */
import { compareStructural } from "mobx";
import { useRef, useState } from "react";
import { uploadFileToS3 } from "../../core/api/upload";
import { Button } from "../../design/core/button";
import { Add } from "../../design/icons/add";
import { useText } from "../../strings";
import { CAPTION_LANGUAGES, type CaptionRecord } from "./captions";
import { CaptionRow, type EditedCaption } from "./caption_row";
import { CAPTIONS_ARTICLE } from "./help_articles";
import styles from "./object_settings.module.css";

interface CaptionsEditorProps {
  fabricObjectCaptions: readonly CaptionRecord[];
  /** Gets those that have a file. */
  onUpdateCaptions: (captions: CaptionRecord[]) => void;
}

/** The caption files of a video, one for each language. */
export function CaptionsEditor({ fabricObjectCaptions, onUpdateCaptions }: CaptionsEditorProps) {
  const t = useText("accessibility");
  // The captions are copied once, on the first render, and each gets an identity for its row.
  // Later changes to the prop aren't taken in, so from then on this list leads.
  const [captions, setCaptions] = useState<readonly EditedCaption[]>(() =>
    fabricObjectCaptions.map((caption) => ({ ...caption, localUUID: crypto.randomUUID() })),
  );
  // An upload may end after the dialog was closed, and must find the others as they were then.
  const latest = useRef(captions);

  // Compares by content what has a file before and after. Adding an empty row or marking an upload
  // as under way alters neither side, so the owner isn't told, whereas a finished upload or a new
  // language for a stored file is reported. The ref is set at once because the state only changes
  // with the next render.
  const update = (changed: readonly EditedCaption[]) => {
    const before = withFile(latest.current);
    latest.current = changed;
    setCaptions(changed);
    if (!compareStructural(before, withFile(changed))) onUpdateCaptions(withFile(changed));
  };
  // Looks the caption up by its identity in the latest list, not in the one that was drawn. If the
  // row was deleted during its upload, nothing matches, the list stays equal and the late result
  // is dropped.
  const change = ({ localUUID }: EditedCaption, fields: Partial<EditedCaption>) =>
    update(
      latest.current.map((caption) =>
        caption.localUUID === localUUID ? { ...caption, ...fields } : caption,
      ),
    );

  // The caption passed in may be out of date by the time the upload ends, so only its identity is
  // used and a language chosen meanwhile survives. A failure becomes a state of the row and isn't
  // thrown.
  const upload = async (caption: EditedCaption, file: File) => {
    change(caption, { upload: "UPLOADING" });
    try {
      const { signedUrl, s3Id } = await uploadFileToS3(file);
      change(caption, { captionSrc: signedUrl, captionSrc_S3id: s3Id });
    } catch {
      change(caption, { upload: "FAILED" });
    }
  };

  // Rows without a file occupy their language too, which keeps one row for each. A new row takes
  // the first free code: with "en" and "es" in use it starts as "zh-Hans". When none is left, the
  // add button is disabled.
  const used = captions.map(({ languageCode }) => languageCode);
  const unused = CAPTION_LANGUAGES.filter((code) => !used.includes(code));

  return (
    <>
      <Button
        variant="outlined"
        color="primary"
        startIcon={<Add size={20} />}
        testId=":add-caption-file-btn"
        disabled={!unused.length}
        onClick={() =>
          update([...latest.current, { languageCode: unused[0], localUUID: crypto.randomUUID() }])
        }
      >
        {t("accessibility:captionAddFileButton")}
      </Button>
      {captions.length > 0 && (
        <table className={styles.captions}>
          <thead>
            <tr>
              <th>{t("accessibility:captionLanguageColumnName")}</th>
              <th>{t("accessibility:captionFileColumnName")}</th>
              <th aria-hidden />
            </tr>
          </thead>
          <tbody>
            {captions.map((caption) => (
              <CaptionRow
                key={caption.localUUID}
                caption={caption}
                unusedCaptionLanguageCodes={unused}
                onSelectLanguage={(languageCode) =>
                  // Another language is another try, but one that is under way goes on.
                  change(caption, {
                    languageCode,
                    ...(caption.upload === "FAILED" && { upload: undefined }),
                  })
                }
                onSelectFile={(file) => void upload(caption, file)}
                onDelete={() =>
                  update(latest.current.filter(({ localUUID }) => localUUID !== caption.localUUID))
                }
              />
            ))}
          </tbody>
        </table>
      )}
      <a href={CAPTIONS_ARTICLE} target="_blank" rel="noopener noreferrer">
        {t("accessibility:captionHelpLink")}
      </a>
    </>
  );
}

/**
 * Picks the three stored fields by name, so that the row's identity and upload state don't reach
 * the video. A missing or empty id counts as no file.
 */
function withFile(captions: readonly EditedCaption[]): CaptionRecord[] {
  return captions
    .filter(({ captionSrc_S3id }) => captionSrc_S3id)
    .map(({ languageCode, captionSrc, captionSrc_S3id }) => ({ languageCode, captionSrc, captionSrc_S3id }));
}
