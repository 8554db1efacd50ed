/*
 * Shows one class to support staff on a single read-only page: its settings, people, blogs,
 * folders, skills and conversations. The controller's start sends one request for the class named
 * in the route and puts the reply into an observable field. The observing component shows a
 * spinner until that field is filled, then has settingSections turn the record into labelled rows.
 * Those rows and the lists go to small components that share Section for title, rows and empty
 * text. A failed request fills nothing and goes to leaveRefused instead.
 */
import { observableRef } from "mobx";
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { CONTRACTOR_ADMIN_PATHS } from "../../console/constants/routes";
import { router } from "../../console/router/console_router";
import { writeSearch } from "../../console/router/search";
import { defineScreen, ScreenController } from "../../console/screen";
import { get } from "../../core/api/request";
import type { SupportClassData, SupportPerson } from "../../core/records/staff";
import { FullScreenSpinner } from "../../design/core/full_screen_spinner";
import { Link } from "../../design/core/link";
import { joinClasses } from "../../design/core/join_classes";
import userStyles from "../users/user.module.css";
import { settingSections, shorten, type Setting } from "./setting_sections";
import styles from "./support.module.css";
import { leaveRefused, supportFrame } from "./trail";

class SupportClass extends ScreenController {
  /**
   * The exclamation mark only quiets the type checker, so the route has to supply classId; without
   * it the request would carry undefined.
   */
  readonly classId = this.route.params.classId!;
  /**
   * Tracked by reference: replacing the whole record redraws the screen, changing something inside
   * it does not. Undefined means that no reply has been stored yet.
   */
  @observableRef accessor data: SupportClassData | undefined;

  /**
   * The promise can be dropped here because #load catches a failed request itself.
   */
  override start(): void {
    void this.#load();
  }

  async #load(): Promise<void> {
    try {
      const data = await get<SupportClassData>("/api/support/get_class_data", { class_id: this.classId });
      this.data = data;
    } catch (error) {
      // Passing the signal ties the refusal to this visit: if the controller was disposed before
      // the reply failed, no alert appears.
      leaveRefused(this.signal, `Unable to Load Class [${this.classId}]`, error);
    }
  }
}

const SupportClassScreen = observer(function SupportClassScreen({
  controller,
}: {
  controller: SupportClass;
}) {
  const { data } = controller;
  // Reading data under observer is what brings the next render once #load has stored the reply.
  if (!data) return <FullScreenSpinner />;
  const { class_data, connected_blogs, folders, skills_data, conversations } = data;
  const settings = settingSections(data);
  // Each entry pairs a family member with a student. One person may wait for two students, so the
  // row key below joins both ids; the family member's id alone would repeat.
  const pending = class_data.pending_family_member_approvals.objects;
  return (
    <section className={styles.page}>
      <Settings title="CLASS SETTINGS" settings={settings.class} />
      <People title="TEACHER LIST" people={class_data.teachers.objects} empty="No Teachers" />
      <Settings title="STUDENT SETTINGS" settings={settings.students} />
      <People title="STUDENT LIST" people={class_data.students.objects} empty="No Students" />
      <Settings title="FAMILY SETTINGS" settings={settings.families} />
      <People
        title="CONNECTED FAMILY MEMBER LIST"
        people={class_data.access_to_class.objects}
        empty="No Connected Family Members"
      />
      <Section title="PENDING FAMILY MEMBER LIST" empty="No Family Members Waiting to Connect">
        {pending.map(({ family_member, student }) => (
          <li key={family_member.person_id + student.person_id} className={styles.line}>
            <Person person={family_member} /> wants to connect to <Person person={student} isNameOnly />
          </li>
        ))}
      </Section>
      <Settings title="CLASS BLOG SETTINGS" settings={settings.blog} />
      <Section title="CONNECTED BLOGS LIST" empty="No Connected Blogs">
        {connected_blogs.map(({ class_id, name }) => (
          <li key={class_id}>
            <Link href={`#${CONTRACTOR_ADMIN_PATHS.classSettings}/${encodeURIComponent(class_id)}`}>
              <span dir="auto">{shorten(name, 80)}</span>
            </Link>
          </li>
        ))}
      </Section>
      <Settings title="FOLDERS" settings={settings.folders} />
      <Section title="FOLDER LIST" empty="No Folders Created">
        {folders.map(({ id, name, icon_url, color, count }) => (
          <li key={id} className={styles.line}>
            {icon_url ? (
              <img src={icon_url} alt="" className={styles.icon} />
            ) : (
              <span className={styles.swatch} style={{ background: color }} />
            )}
            <span dir="auto">{shorten(name)}</span> {count} {count === 1 ? "item" : "items"}
          </li>
        ))}
      </Section>
      <Settings title="SKILLS" settings={settings.skills} />
      <Skills title="ACTIVE SKILL LIST" skills={skills_data.active} empty="No Active Skills" />
      <Skills title="ARCHIVED SKILL LIST" skills={skills_data.archived} empty="No Skills Archived" />
      <Settings title="OTHER" settings={settings.other} />
      <Section title="CONVERSATION LIST" empty="No Conversations">
        {conversations.map(({ conversation_id, replies_enabled, participants }) => (
          <li key={conversation_id} className={styles.skill}>
            <strong>{conversation_id}</strong>
            <span>Replies {replies_enabled ? "Enabled" : "Disabled"}</span>
            {participants.map((person) => (
              <Person key={person.person_id} person={person} />
            ))}
            {!participants.length && (
              <span className={styles.warning}>
                Warning: Conversation {conversation_id} has no participants!
              </span>
            )}
          </li>
        ))}
      </Section>
    </section>
  );
});

interface SectionProps {
  title: string;
  empty?: string;
  /**
   * An array rather than any node, since Section counts the rows. Callers pass one mapped array as
   * the sole child; a sibling beside it would nest that array, and the count would not be 0 when
   * the list is empty.
   */
  children: ReactNode[];
}

/**
 * With no rows, a single line holds the empty text; when that text isn't given, as from Settings,
 * the line is blank.
 */
function Section({ title, empty, children }: SectionProps) {
  return (
    <section className={joinClasses(userStyles.card, styles.section)}>
      <h2>{title}</h2>
      <ul className={styles.lines}>{children.length ? children : <li>{empty}</li>}</ul>
    </section>
  );
}

/**
 * React draws nothing for true or false, so booleans become YES or NO here; an undefined value
 * leaves its side blank. The label is the row key and must therefore be unique within one section.
 */
function Settings({ title, settings }: { title: string; settings: readonly Setting[] }) {
  return (
    <Section title={title}>
      {settings.map(({ label, note, value }) => (
        <li key={label} className={styles.line}>
          <span className={styles.label}>
            {label}
            {note && <small>{note}</small>}
          </span>
          <span dir="auto">{typeof value === "boolean" ? (value ? "YES" : "NO") : value}</span>
        </li>
      ))}
    </Section>
  );
}

interface PeopleProps {
  title: string;
  people: readonly SupportPerson[];
  empty: string;
}

function People({ title, people, empty }: PeopleProps) {
  return (
    <Section title={title} empty={empty}>
      {people.map((person) => (
        <li key={person.person_id}>
          <Person person={person} />
        </li>
      ))}
    </Section>
  );
}

/** Leads to the account, and keeps the way back that the address holds. */
function Person({ person, isNameOnly }: { person: SupportPerson; isNameOnly?: boolean }) {
  // The default gives shorten a string to measure when the name is missing. The text in brackets
  // falls back to the person's id when there is no email.
  const { person_id, display_name = "", email } = person;
  const search = writeSearch(router.location.search);
  return (
    <Link href={`#${CONTRACTOR_ADMIN_PATHS.user}/${encodeURIComponent(person_id)}${search}`}>
      <span dir="auto">{shorten(display_name)}</span>
      {!isNameOnly && ` (${email ?? person_id})`}
    </Link>
  );
}

interface SkillsProps {
  title: string;
  skills: SupportClassData["skills_data"]["active"];
  empty: string;
}

/**
 * The three fallbacks use ||, so an empty string counts as unspecified just like a missing value;
 * name and grade are shown as they come.
 */
function Skills({ title, skills, empty }: SkillsProps) {
  return (
    <Section title={title} empty={empty}>
      {skills.map(({ skill_id, display_name, grade_level, subject, category, description }) => (
        <li key={skill_id} className={styles.skill}>
          <span dir="auto">Name: {display_name}</span>
          <span>Grade: {grade_level}</span>
          <span dir="auto">Subject: {subject || "(No subject specified)"}</span>
          <span dir="auto">Category: {category || "(No category specified)"}</span>
          <em dir="auto">{description || "(No description specified)"}</em>
        </li>
      ))}
    </Section>
  );
}

export default defineScreen(SupportClass, SupportClassScreen, {
  frame: supportFrame({ text: "Class Settings" }),
});
