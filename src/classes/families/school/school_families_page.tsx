/*
 * Draws a school's family access setting and the button for the mailed table, all from one
 * SchoolFamilies model that is handed in. The header with its exit stands outside Show, so that
 * one can leave while the school is still loading. Choosing from the list calls setAccess, which
 * holds the choice in chosen; until that is cleared, the list shows it and is disabled, so that a
 * second save can't start from here during the first. The button calls mailLinks and shows a
 * spinner while mailing is busy. As an observer, the page redraws when these values change.
 */
import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { ExitButton } from "../../../console/elements/exit_button";
import { PageHeader } from "../../../console/elements/modal_header";
import { Show } from "../../../console/elements/show";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { DialogContent } from "../../../design/core/dialog";
import { Link } from "../../../design/core/link";
import { Select } from "../../../design/core/select";
import { t, useText } from "../../../strings";
import type { SchoolFamilies } from "./school_families";
import styles from "./school_families_page.module.css";

/** The same on a page of its own and in a dialog of the school's dashboard. */
export const SchoolFamiliesPage = observer(function SchoolFamiliesPage({ model }: { model: SchoolFamilies }) {
  // The texts below with this prefix belong to this group. As a hook, the call has to stay outside
  // conditions and above the return.
  useText("bulkFamilyInvites");
  // orgName is undefined as long as the organisation's record has no name; the title is then left
  // out rather than built with a gap. The button is marked busy but not disabled, since mailLinks
  // itself returns at once while mailing is busy.
  const { orgName, mailing } = model;
  return (
    <section className={styles.page}>
      <PageHeader title={orgName && t("bulkFamilyInvites:familyConnections", { orgName })}>
        <ExitButton onClick={model.leave} />
      </PageHeader>
      <Show loaded={model.school}>
        {() => (
          <DialogContent className={styles.content}>
            <p>{t("bulkFamilyInvites:descriptionText")}</p>
            <section>
              <h2>{t("bulkFamilyInvites:chooseFamilySettings")}</h2>
              <p>{t("bulkFamilyInvites:letTeachersDecide")}</p>
              <p>{t("bulkFamilyInvites:enabledState")}</p>
              <p>{t("bulkFamilyInvites:disabledState")}</p>
              <Select
                fullWidth
                aria-label={t("bulkFamilyInvites:chooseFamilySettings")}
                testId=":family-invites-admin-teacher-picker"
                value={model.access}
                disabled={model.chosen !== undefined}
                onChange={(setting) => void model.setAccess(setting)}
                options={[
                  { value: "teachers_decide", label: "Let Teachers Decide" },
                  { value: "enabled", label: t("bulkFamilyInvites:enabled") },
                  { value: "disabled", label: t("bulkFamilyInvites:disabled") },
                ]}
              />
            </section>
            <section>
              <h2>{t("bulkFamilyInvites:option1")}</h2>
              <p>{t("bulkFamilyInvites:option1Content")}</p>
            </section>
            <section>
              <h2>{t("bulkFamilyInvites:option2")}</h2>
              <p>{t("bulkFamilyInvites:option2Content")}</p>
              <Button
                variant="contained"
                fullWidth
                testId=":family-invites-admin-csv-button"
                aria-busy={mailing.isBusy}
                onClick={() => void model.mailLinks()}
              >
                {mailing.isBusy ? (
                  <CircularProgress color="inherit" aria-label="Loading" />
                ) : (
                  t("bulkFamilyInvites:getDataAndLinks")
                )}
              </Button>
            </section>
            <Link href={HELP_CENTER_URLS.schoolsInviteFamilies} target="_blank" className={styles.faq}>
              {t("bulkFamilyInvites:familiesFaq")}
            </Link>
          </DialogContent>
        )}
      </Show>
    </section>
  );
});
