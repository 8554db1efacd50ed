/*
 * Draws the paragraph that explains office hours, worded for the introduction or for everyday use,
 * with a help link inside the translated text.
 */
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { Link } from "../../design/core/link";
import { Trans } from "../../strings";
import styles from "./office_hours.module.css";

/**
 * The key 0 matches the numbered tag in the translation, whose words become the content of the
 * link.
 */
const LEARN_MORE = {
  0: <Link href={HELP_CENTER_URLS.officeHours} target="_blank" className={styles.learnMore} />,
};

/** What office hours are for. */
export function Description({ isIntroduction }: { isIntroduction?: boolean }) {
  const i18nKey = isIntroduction
    ? "teacherOfficeHours:officeHoursNuxDescription"
    : "teacherOfficeHours:officeHoursDescription";
  return (
    <p className={styles.description}>
      <Trans i18nKey={i18nKey} components={LEARN_MORE} />
    </p>
  );
}
