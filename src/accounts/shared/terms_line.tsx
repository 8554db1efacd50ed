/*
 * Builds the sentence about terms and privacy from translated pieces, with links that open in a
 * new tab.
 */
import { GDPR_CONSTANTS } from "../../console/constants/links";
import { Link } from "../../design/core/link";
import { t } from "../../strings";
import styles from "./terms_line.module.css";

/** "Terms of Service and Privacy Policy" */
export function TermsLinks() {
  // JSX drops white space that contains a line break, so without the explicit `{" "}` the words
  // would run together.
  return (
    <>
      <Link href={GDPR_CONSTANTS.TERMS_OF_SERVICE_URL} target="_blank" testId=":link-tos">
        {t("signIn:footerText.blurb1")}
      </Link>{" "}
      {t("signIn:footerText.blurb2")}{" "}
      <Link href={GDPR_CONSTANTS.PRIVACY_POLICY_URL} target="_blank" testId=":link-privacy-policy">
        {t("signIn:footerText.blurb3")}
      </Link>
    </>
  );
}

/** To what somebody agrees with a new account. */
export function TermsLine() {
  // This space shares a line with both its neighbours, so JSX keeps it.
  return (
    <p className={styles.terms} data-testid=":text-tos">
      {t("signIn:footerText.blurb4")} <TermsLinks />
    </p>
  );
}
