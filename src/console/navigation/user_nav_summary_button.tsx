/*
 * Draws the button that shows who is signed in, with picture, title and subtitle taken from
 * accountStore. A class account and a personal one differ in picture, shape and title, while the
 * subtitle follows the current role. Click handler, expanded state and test id pass straight
 * through to ButtonBase.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { accountStore } from "../../core/account/account_store";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase, type ButtonBaseProps } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { useText } from "../../strings";
import styles from "./user_nav_summary_button.module.css";

interface UserNavSummaryButtonProps extends Pick<ButtonBaseProps, "onClick" | "aria-expanded" | "testId"> {
  /** Tells that it opens something. */
  endIcon?: ReactNode;
  /** On phones only the picture is left. */
  hideText?: "xs";
  /** Says to screen readers what it opens. */
  label?: string;
  /**
   * Handed to ButtonBase as its instrument.
   */
  eventName?: string;
  /** Stands under a line below the name. */
  children?: ReactNode;
}

/** Who is signed in, as the button that opens a menu. */
export const UserNavSummaryButton = observer(function UserNavSummaryButton({
  endIcon,
  hideText,
  label,
  eventName,
  children,
  ...props
}: UserNavSummaryButtonProps) {
  const t = useText("navSummary");
  const { authUser, authClass, status } = accountStore;
  const isClass = status === "AUTHED_CLASS";
  // A class account gets a general title instead of a name. For a person, an empty display name
  // falls back to the general words too, as "||" is used rather than "??".
  const title = isClass
    ? t("navSummary:studentAccount")
    : authUser?.display_name || t("navSummary:accountName");
  // Applies to the texts and the end icon; the label and the children stay on phones as well.
  const hidden = hideText && styles.hiddenOnPhones;
  // A person without a photo gets the icon of the class, if there is one. useSubtitle is a hook
  // called in the midst of the markup, so it must stay where every render reaches it, outside any
  // condition.
  return (
    <ButtonBase {...props} instrument={eventName} aria-haspopup="dialog" className={styles.button}>
      {label && <span className={styles.label}>{label}</span>}
      <span className={styles.person}>
        <Avatar
          src={isClass ? authClass?.icon_url : authUser?.profile_photo_url || authClass?.icon_url}
          variant={isClass ? "rounded" : "circular"}
          style={
            isClass ? { background: authClass?.theme?.color ?? "var(--primary)", padding: 4 } : undefined
          }
        />
        <span className={joinClasses(styles.texts, hidden)}>
          <span className={styles.title} dir="auto" data-testid=":navSummaryTitle">
            {title}
          </span>
          <span className={styles.subtitle} data-testid=":navSummarySubTitle">
            {useSubtitle()}
          </span>
        </span>
        {endIcon && (
          <span className={hidden} data-testid=":navSummaryEndIcon">
            {endIcon}
          </span>
        )}
      </span>
      {children && <span className={styles.more}>{children}</span>}
    </ButtonBase>
  );
});

/**
 * Runs within the button's render, so the observer also tracks what is read from the store here.
 */
function useSubtitle(): string {
  const t = useText("navSummary");
  const { authUser, authClass, currentRole } = accountStore;
  if (!authUser && !authClass) return t("navSummary:accountRole");
  switch (currentRole) {
    case "org_admin": {
      // Being a district admin goes before the count of schools. Otherwise three ids in
      // org_admin_org_ids give a count of 3, and a missing list gives 0.
      if (authUser?.roles?.includes("district_admin")) return t("navSummary:summarySubtitle.district_admin");
      return t("navSummary:summarySubtitle.org_admin", { count: authUser?.org_admin_org_ids?.length ?? 0 });
    }
    case "teacher":
      return t("navSummary:summarySubtitle.teacher", { count: authUser?.teaches_ids?.length ?? 0 });
    case "parent":
      return t("navSummary:summarySubtitle.parent");
    // Also taken while no role is set. A class signed in without a user ends up here with a count
    // of 0.
    default:
      return t("navSummary:summarySubtitle.student", { count: authUser?.attends_ids?.length ?? 0 });
  }
}
