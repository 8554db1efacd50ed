/*
 * Draws a checkbox that says whether assistive technology hears of an object, and a field for the
 * words that describe it. It keeps no state: both values come in as props and each edit goes
 * straight out through a callback, so the parent must render again with the new value for it to
 * show.
 */
import { Checkbox } from "../../design/core/checkbox";
import { TextField } from "../../design/core/text_field";
import { useText } from "../../strings";
import { ALT_TEXT_ARTICLE } from "./help_articles";
import styles from "./object_settings.module.css";

/** What one calls the object. */
export type DescribedObject = "image" | "kivoraVideo" | "textbox" | "shape" | "other";

/**
 * The two values are independent. Unticking the checkbox reports only that and disables the field,
 * so the written text stays and can be edited again once the box is ticked.
 */
interface AltTextEditorProps {
  isAccessible: boolean;
  altText: string;
  objectType: DescribedObject;
  onUpdateIsAccessible: (isAccessible: boolean) => void;
  onUpdateAltText: (text: string) => void;
}

/**
 * In each pair the checkbox's text comes first and the field's second, and the component takes
 * them apart in that order. The constant type keeps the keys exact for the translation function. A
 * new kind of object needs a pair here.
 */
const texts = {
  image: ["accessibility:isAccessibleCheckboxImage", "accessibility:altTextFieldPlaceholderImage"],
  kivoraVideo: ["accessibility:isAccessibleCheckboxVideo", "accessibility:altTextFieldPlaceholderVideo"],
  textbox: ["accessibility:isAccessibleCheckboxLabel", "accessibility:altTextFieldPlaceholderLabel"],
  shape: ["accessibility:isAccessibleCheckboxShape", "accessibility:altTextFieldPlaceholderShape"],
  other: ["accessibility:isAccessibleCheckboxOther", "accessibility:altTextFieldPlaceholderOther"],
} as const;

/** Describes an object to those who can't see it, or keeps it from them when it is only decoration. */
export function AltTextEditor(props: AltTextEditorProps) {
  const t = useText("accessibility");
  const { isAccessible, altText, objectType, onUpdateIsAccessible, onUpdateAltText } = props;
  const [checkboxText, fieldText] = texts[objectType];
  return (
    <>
      <Checkbox
        label={t(checkboxText)}
        checked={isAccessible}
        onChange={(_, checked) => onUpdateIsAccessible(checked)}
      />
      <TextField
        multiline
        fullWidth
        rows={4}
        testId=":alt-text-input-field"
        label={t(fieldText)}
        disabled={!isAccessible}
        value={altText}
        onChange={(event) => onUpdateAltText(event.target.value)}
      />
      <p className={styles.help}>
        {t("accessibility:altTextHelpText")}{" "}
        <a href={ALT_TEXT_ARTICLE} target="_blank" rel="noopener noreferrer">
          {t("accessibility:altTextHelpLink")}
        </a>
      </p>
    </>
  );
}
