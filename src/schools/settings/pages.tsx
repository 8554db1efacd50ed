/*
 * Draws pages of the school settings dialog and gathers all of its pages in one table, from which
 * the dialog takes each page's title, body, footer and way back. The components here keep no state
 * of their own: they read the one `SchoolSettings` model as observers and hand what is typed or
 * pressed back to its methods. The main page leads to the others by rows. On the pages with
 * choices, networks or messages, edits gather in the model's records until a save sends them,
 * while the permission switches on the main page act at once.
 */
import { observer } from "mobx-react-lite";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { ChoiceRow, SettingsSection, SwitchRow } from "../../console/elements/settings_rows";
import { Waiting, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { PageRow } from "../../console/paged_dialog/page_row";
import { flagStore } from "../../core/flags/flag_store";
import { Button } from "../../design/core/button";
import { Form } from "../../design/core/form";
import { joinClasses } from "../../design/core/join_classes";
import { Link } from "../../design/core/link";
import { TextField } from "../../design/core/text_field";
import { Trans } from "../../strings";
import { SupportLink } from "../people/support_link";
import { AdministratorsPage } from "./administrators";
import { MessageChoiceSections } from "./message_choice_sections";
import { PERMISSIONS, type SchoolSettings, type SettingsPage } from "./school_settings";
import styles from "./settings.module.css";

type Props = { model: SchoolSettings };

const MainPage = observer(function MainPage({ model }: Props) {
  const { org } = model;
  // One flag decides which of two pages about class settings is offered. Both are drawn by
  // `ChoicesPage`, but the page's name later decides which choices are listed and which address
  // they are sent to, so label and name have to change together.
  const classSettings = flagStore.isOn("schoolwide_settings")
    ? "schoolwide_settings"
    : "default_class_settings";
  // Rows keep this order, and one whose `isThere` is false is left out. `Boolean` is needed for
  // the messages because the school's record is partial: before the field is known it is
  // undefined, and the row stays away.
  const pages: [page: SettingsPage, label: string, isThere: boolean, testId?: string][] = [
    ["invite_coadmin", "Manage School Administrators", true, ":manage-school-administrators"],
    [
      classSettings,
      classSettings === "schoolwide_settings" ? "Schoolwide Settings" : "Manage Default Class Settings",
      true,
    ],
    ["messaging_settings", "Messages Settings", Boolean(org.messaging_gc_enabled)],
    ["trusted_ips", "Trusted Networks", flagStore.isOn("trusted_ip_settings")],
    ["regional_data_storage", "Regional Data Storage", flagStore.isOn("show-regional-data-storage")],
  ];
  // The switches have no save button: each press calls `allow`, which sends that one permission.
  // What they show comes from `org`, which lays such presses over the stored record.
  return (
    <SettingsSection title="SCHOOL SETTINGS">
      {pages.map(([page, label, isThere, testId]) =>
        isThere ? <PageRow key={page} model={model} page={page} label={label} testId={testId} /> : null,
      )}
      {PERMISSIONS.map((permission) => (
        <SwitchRow
          key={permission.name}
          label={permission.label}
          hint={permission.hint}
          checked={org[permission.name]}
          onChange={(isOn) => void model.allow(permission, isOn)}
        />
      ))}
    </SettingsSection>
  );
});

/**
 * Serves both pages about class settings and tells them apart by the model's page. Rows are drawn
 * for `choices`, which leaves out those whose flag is off, while the form has a value for every
 * choice of the page. That is why `form.edited[choice.key]!` holds for each row.
 */
const ChoicesPage = observer(function ChoicesPage({ model }: Props) {
  const { page, choices, form, choose } = model;
  const isOlder = page === "default_class_settings";
  return (
    <div className={joinClasses(styles.page, styles.choices)}>
      <p>
        {isOlder
          ? "Use these tools to set schoolwide defaults for important class settings."
          : "Use these tools to set schoolwide defaults for important class and account settings."}
      </p>
      {choices.map((choice) => (
        <ChoiceRow
          key={choice.key}
          label={choice.text}
          options={choice.options}
          value={form.edited[choice.key]!}
          onChange={(value) => choose(choice, value)}
        />
      ))}
      <p>
        Learn more about these settings in our{" "}
        <Link href={HELP_CENTER_URLS.schoolSettings} target="_blank">
          {isOlder ? "Class Settings FAQ." : "School Settings FAQ."}
        </Link>
      </p>
    </div>
  );
});

/**
 * Can be pressed with nothing changed as well: then all decided choices are confirmed and sent
 * again. `isBusy` shows that a save is under way.
 */
const SaveChoices = observer(function SaveChoices({ model }: Props) {
  return (
    <Button variant="contained" isBusy={model.isBusy} onClick={() => void model.saveChoices()}>
      Update Settings
    </Button>
  );
});

const NetworksPage = observer(function NetworksPage({ model }: Props) {
  const { form, saveNetworks, isBusy } = model;
  return (
    <Form className={styles.page} onSubmit={saveNetworks}>
      <p>
        You can allow students to collaborate with classmates while at school, but restrict their ability to
        see other classmates&apos; work when accessing Kivora outside of your school network (e.g., at home).
      </p>
      <p>
        To enable this, specify the public network range(s) in{" "}
        <Link href={HELP_CENTER_URLS.networkRanges} target="_blank">
          CIDR Format
        </Link>{" "}
        of your school network below.
      </p>
      <TextField
        fullWidth
        aria-label="IP Address"
        placeholder="IP Address"
        helperText="For example: 203.0.113.0/24, 198.51.100.7/32"
        value={form.edited.trusted_ips}
        onChange={({ target }) => form.change({ trusted_ips: target.value })}
      />
      <Button type="submit" variant="contained" disabled={isBusy}>
        Submit Networks
      </Button>
    </Form>
  );
});

/**
 * Only shows the region. There is nothing to edit here, so the page has no footer and fills no
 * record.
 */
const RegionPage = observer(function RegionPage({ model }: Props) {
  return (
    <div className={styles.page}>
      <p>
        Kivora Campus Data Storage Region: <strong>{model.org.data_region_pretty}</strong>
      </p>
      <p>
        We currently offer options for data storage in the following regions: United States, Australia,
        European Union, United Kingdom, or Canada. To opt-in to data storage in a different supported region
        please contact <SupportLink />.
      </p>
    </div>
  );
});

/**
 * Has no words of its own: the translated text supplies them, at the place it marks with the
 * number 1.
 */
const articleLink = (href: string) => <Link href={href} target="_blank" />;

/**
 * Edits `model.messages`, not `model.form`, which stays empty on this page. The locked settings
 * come from the school's record, beside the choices.
 */
const MessagesPage = observer(function MessagesPage({ model }: Props) {
  return (
    <div className={styles.page}>
      <h3>
        <Trans i18nKey="schoolMessagingSettings:creatingConversationsSettingTitle" />
      </h3>
      <p>
        <Trans
          i18nKey="schoolMessagingSettings:creatingConversationsSettingDescription"
          components={{ 1: articleLink(HELP_CENTER_URLS.messagingSettings) }}
        />
      </p>
      <p className={styles.note}>
        <Trans i18nKey="schoolMessagingSettings:noteSettingImpact" components={{ 1: <strong /> }} />
      </p>
      <MessageChoiceSections choices={model.messages} locked={model.org.locked_settings} />
    </div>
  );
});

/**
 * Unlike the button for class settings, this one needs a change before it can be pressed, and it
 * is off while a save is under way.
 */
const SaveMessages = observer(function SaveMessages({ model }: Props) {
  return (
    <>
      <p className={styles.more}>
        <Trans
          i18nKey="schoolMessagingSettings:learnMoreAboutSettings"
          components={{ 1: articleLink(HELP_CENTER_URLS.messagingSettings) }}
        />
      </p>
      <Button
        variant="contained"
        testId=":update-school-messaging-settings-btn"
        disabled={!model.messages.holdsWork || model.isBusy}
        onClick={() => void model.saveMessages()}
      >
        <Trans i18nKey="schoolMessagingSettings:updateSettings" />
      </Button>
    </>
  );
});

/**
 * Goes through `leavePage`, which first asks the model whether the page may be dropped. Calling
 * `goBack` here would discard edits without a question.
 */
const back = (model: SchoolSettings) => void model.leavePage();

/**
 * Being a `Record` over `SettingsPage`, the table has to name every page, so a new page name
 * doesn't compile until it has an entry. The loading page and the main page have no `back`, as no
 * settings page lies before them.
 */
export const SETTINGS_PAGES: Record<SettingsPage, DialogPage<SchoolSettings>> = {
  loading_org: { title: "School Settings", Body: () => <Waiting /> },
  org_info: { title: "School Settings", Body: MainPage },
  invite_coadmin: { title: "Manage School Administrators", Body: AdministratorsPage, back },
  default_class_settings: { title: "Default Class Settings", Body: ChoicesPage, Footer: SaveChoices, back },
  schoolwide_settings: { title: "Schoolwide Settings", Body: ChoicesPage, Footer: SaveChoices, back },
  trusted_ips: { title: "Trusted Networks", Body: NetworksPage, back },
  regional_data_storage: { title: "Regional Data Storage", Body: RegionPage, back },
  messaging_settings: {
    title: "Messages Settings",
    Body: MessagesPage,
    Footer: SaveMessages,
    // Messages have their own question about unsaved changes, so they don't use the shared `back`.
    back: (model) => void model.leaveMessages(),
  },
};
