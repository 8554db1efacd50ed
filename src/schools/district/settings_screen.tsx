/*
 * Lets a district's administrators edit the settings that hold for all its schools, then review
 * and save them. The route is checked first, and an unknown group is redirected to the first known
 * one. Each visit builds its own settings object, which loads the saved values and tracks the
 * edits; the number of changes drives the footer, the save button and the guards against leaving.
 * Saving itself happens in the review dialog, which works on the same object, so the count here
 * follows its result.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { accountStore } from "../../core/account/account_store";
import { flagStore } from "../../core/flags/flag_store";
import { browserHistory } from "../../core/routing/history";
import { Redirect, useRouteMatch } from "../../core/routing/router";
import { Button } from "../../design/core/button";
import { Chip } from "../../design/core/chip";
import { CircularProgress } from "../../design/core/circular_progress";
import { IconButton } from "../../design/core/icon_button";
import { Link } from "../../design/core/link";
import { MenuItem } from "../../design/core/menu_item";
import { askToLeave } from "../../design/dialogs/ask_to_leave";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { BackArrow } from "../../design/icons/back_arrow";
import { Messages } from "../../design/icons/messages";
import { closeLayersByBack, useLayer } from "../../design/overlays/layers";
import { I18NProvider, t, Trans } from "../../strings";
import { MessageChoiceSections } from "../settings/message_choice_sections";
import { DistrictSettings } from "./district_settings";
import { openSaveChanges } from "./save_changes";
import styles from "./settings_screen.module.css";

/** What a district decides for all its schools. There is one group of settings yet. */
const GROUPS = ["messaging"] as const;

export default function DistrictSettingsScreen() {
  // Missing parameters become empty strings. An empty group is not in GROUPS, so it takes the
  // redirect below, and the address it leads to passes the check, which rules out a loop.
  const { districtId = "", settingGroupKey = "" } = useRouteMatch().params;
  if (!(GROUPS as readonly string[]).includes(settingGroupKey)) {
    return <Redirect to={`/district/${encodeURIComponent(districtId)}/settings/${GROUPS[0]}`} />;
  }
  return (
    <I18NProvider>
      {/* Nothing of one district may show, or be saved, under another. */}
      <Settings key={districtId} districtId={districtId} />
    </I18NProvider>
  );
}

const Settings = observer(function Settings({ districtId }: { districtId: string }) {
  // The initializer runs once per mount, so the edits survive each redraw. The key set by the
  // parent forces a new mount, and with it a new object, when the district changes.
  const [settings] = useState(() => new DistrictSettings(districtId));
  const review = useRef<OpenDialog<void>>(null);
  useEffect(() => {
    // Loading replaces the choices with a new record, so the form below waits for the saved value
    // and no edit can be made on the empty one.
    void settings.saved.ensure();
    // Back leaves what is under review, too: elsewhere nobody would expect it.
    return () => review.current?.takeAway();
  }, [settings]);
  const { choices, saved } = settings;
  // Counted by setting and not by edit: changing one setting twice still gives 1.
  const changeCount = Object.keys(choices.changes).length;
  const isChanged = changeCount > 0;
  const leave = async () => {
    // Without changes the question is skipped and the screen is left at once; with changes, a
    // refusal keeps the user here.
    if (!isChanged || (await askToLeave())) browserHistory.goBack("/");
  };
  // The console, which sees to this for its own screens, has gone with them.
  useEffect(() => closeLayersByBack(), []);
  // The screen counts as an open layer only while there are changes, so that closing it by Back
  // runs leave and its question. Without changes there is nothing to hold Back up.
  useLayer(() => void leave(), { isOpen: isChanged });
  useEffect(() => {
    if (!isChanged) return undefined;
    // Closing or reloading the tab goes past leave, so the browser has to ask here. The listener
    // exists only while something is unsaved, and it is removed through the same function
    // reference that added it.
    const ask = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener("beforeunload", ask);
    return () => window.removeEventListener("beforeunload", ask);
  }, [isChanged]);
  return (
    <div className={styles.screen}>
      <Navigation onLeave={() => void leave()} />
      <main className={styles.main}>
        {!saved.value && !saved.error && <CircularProgress className={styles.waiting} aria-label="Loading" />}
        {saved.error && <h2 className={styles.waiting}>{t("districtWideSettings:fetchError")}</h2>}
        {saved.value && (
          <>
            <div className={styles.group}>
              <h2>{t("districtWideSettings:messaging.header")}</h2>
              <p>{t("districtWideSettings:messaging.subheader")}</p>
              <h3>{t("districtWideSettings:messaging.contentHeader")}</h3>
              <p>
                <Trans
                  i18nKey="districtWideSettings:messaging.contentSubheader"
                  components={{ 1: <Link href={HELP_CENTER_URLS.messagingSettings} target="_blank" /> }}
                />
              </p>
              <MessageChoiceSections choices={choices} isOfDistrict />
            </div>
            <footer className={styles.changes}>
              <span>{t("districtWideSettings:numChangesPending", { count: changeCount })}</span>
              <Button
                variant="contained"
                testId=":open-save-changes-modal-btn"
                disabled={!changeCount}
                onClick={() => {
                  // The handle is kept so that the cleanup above can take the dialog away if this
                  // screen goes first. A ref is enough, as nothing drawn depends on it.
                  review.current = openSaveChanges(settings);
                }}
              >
                {t("districtWideSettings:saveChangesCta")}
              </Button>
            </footer>
          </>
        )}
      </main>
    </div>
  );
});

/**
 * Its back button runs the same leave as the Back gesture, so both ask about unsaved changes.
 */
const Navigation = observer(function Navigation({ onLeave }: { onLeave: () => void }) {
  return (
    <nav className={styles.navigation}>
      <header>
        <IconButton color="inherit" aria-label={t("districtWideSettings:backButtonTitle")} onClick={onLeave}>
          <BackArrow />
        </IconButton>
        <h1>{t("districtWideSettings:leftNavTitle")}</h1>
        <Chip size="small" label={t("districtWideSettings:betaChip")} />
      </header>
      <MenuItem selected>
        <Messages />
        {t("districtWideSettings:leftNavItems.messaging")}
      </MenuItem>
      <p className={styles.feedback}>
        {t("districtWideSettings:feedbackBoxTitle")}{" "}
        <Link href={surveyAddress()} target="_blank">
          {t("districtWideSettings:feedbackSurveyLink")}
        </Link>
      </p>
    </nav>
  );
});

/** The survey service learns who answers; no other place does. */
function surveyAddress(): string | undefined {
  const address = flagStore.value("district-wide-settings-survey-link");
  // The flag's value can be of any type, and new URL throws on text it cannot parse, so both are
  // tested first. Without a usable address the link simply has no target.
  if (typeof address !== "string" || !URL.canParse(address)) return undefined;
  const url = new URL(address);
  const personId = accountStore.authUser?.person_id;
  const surveyHost: unknown = import.meta.env.VITE_SURVEY_HOST;
  // The id is added only when somebody is signed in, a survey host is configured and the address
  // is on exactly that host. The host includes a port if the address has one, so the configured
  // value must match that too. An existing personID is replaced and not doubled.
  if (personId && surveyHost && url.host === surveyHost) url.searchParams.set("personID", personId);
  return url.href;
}
