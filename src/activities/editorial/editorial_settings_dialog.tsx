/*
 * Draws the paged dialog in which an activity's editorial settings are edited. One model serves
 * the dialog from opening to closing: the pages read its `edited` values and write through its
 * methods, and nothing is sent until the check on the main page calls `save`. Opening a page from
 * the main one makes the model keep a copy of the values; going back restores that copy, while the
 * page's own check lets the changes stand. Subpages may read `model.settings` without a check
 * because the rows leading to them are drawn after loading.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { GRADE_LEVELS } from "../../console/constants/grades";
import { Show } from "../../console/elements/show";
import { CheckButton } from "../../console/elements/square_buttons";
import { PagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import type { Activity } from "../../core/records/activity";
import { Checkbox } from "../../design/core/checkbox";
import { MenuItem } from "../../design/core/menu_item";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Right } from "../../design/icons/right";
import { t } from "../../strings";
import styles from "./editorial.module.css";
import { EditorialSettings, type EditedSettings, type EditorialPage } from "./editorial_settings";
import { LessonContainer } from "./lesson_container";
import { toLines, toStored } from "./search_keywords";

type Props = { model: EditorialSettings };

/**
 * An audience that has no text here is shown by its raw name, so one that the service newly offers
 * still gets a tick box.
 */
const LIBRARIES: Partial<Record<string, string>> = {
  kivora_content: "Published in the Kivora Lessons Library",
  kivora_content_staging: "Staged for internal testing",
  kivora_content_obsolete: "Old lesson no longer visible in library",
};

const ROWS: [EditorialPage, string][] = [
  ["grades", "Grade Levels"],
  ["subjects", "Subjects"],
  ["keywords", "Search Keywords"],
  ["fields", "Library Fields"],
  ["container", "Lesson Container Settings"],
];

/**
 * The boxes come from the audiences this person may set, not from those the activity has. A tick
 * follows `edited.audiences` rather than the click, because `toggleAudience` may ask first: until
 * the question is answered with yes, the box stays empty.
 */
const Main = observer(function Main({ model }: Props) {
  return (
    <Show loaded={model.loaded}>
      {({ available_audiences }) => (
        <>
          <h3>Information</h3>
          {ROWS.map(([page, name]) => (
            <MenuItem key={page} onClick={() => model.openPage(page)}>
              <span className={styles.name}>{name}</span>
              <Right size={20} />
            </MenuItem>
          ))}
          <h3>Libraries</h3>
          {available_audiences.objects.map((audience) => (
            <Tick
              key={audience}
              text={LIBRARIES[audience] ?? audience}
              isOn={model.edited.audiences?.includes(audience)}
              onToggle={() => void model.toggleAudience(audience)}
            />
          ))}
        </>
      )}
    </Show>
  );
});

interface TickProps {
  text: string;
  /**
   * Undefined counts as not ticked, which is what `?.includes` gives for a list that was never
   * set.
   */
  isOn?: boolean;
  onToggle: () => void;
}

function Tick({ text, isOn = false, onToggle }: TickProps) {
  return (
    <label className={styles.tick}>
      <Checkbox checked={isOn} onChange={onToggle} />
      {text}
    </label>
  );
}

/** What is ticked last comes last. */
const toggle = (list: readonly string[] = [], value: string) =>
  list.includes(value) ? list.filter((other) => other !== value) : [...list, value];

/**
 * A change has to hand over a new list, as `toggle` does: `edited` is observed shallowly, so
 * pushing into the existing array would redraw nothing. With A and B ticked, pressing A leaves
 * [B], and pressing it again gives [B, A].
 */
const Grades = observer(function Grades({ model }: Props) {
  const { grade_levels } = model.edited;
  return GRADE_LEVELS.map((grade) => (
    <Tick
      key={grade}
      text={t(`gradeLevels:gradeLevel${grade}`)}
      isOn={grade_levels?.includes(grade)}
      onToggle={() => model.change({ grade_levels: toggle(grade_levels, grade) })}
    />
  ));
});

/**
 * The keyword is what gets stored and compared; the display name is merely shown. A subject in the
 * settings that is missing from `all_subjects` has no box here, yet stays in the list, since
 * `toggle` touches just the pressed value.
 */
const Subjects = observer(function Subjects({ model }: Props) {
  const { subject_keywords } = model.edited;
  return model.settings.all_subjects.objects.map(({ keyword, display_name }) => (
    <Tick
      key={keyword}
      text={display_name}
      isOn={subject_keywords?.includes(keyword)}
      onToggle={() => model.change({ subject_keywords: toggle(subject_keywords, keyword) })}
    />
  ));
});

function Keywords({ model }: Props) {
  // The text as typed is kept apart from the stored form, which drops blank lines and outer
  // spaces. Were the field fed from the model, typing "bean" and Enter would be stored as "bean"
  // and come back without the new line, so a second line could never be begun.
  const [lines, setLines] = useState(() => toLines(model.edited.search_keywords));
  return (
    <TextField
      fullWidth
      multiline
      rows={6}
      aria-label="Search keywords"
      placeholder="Separate keyword(s) by line or space"
      value={lines}
      onChange={({ target }) => {
        setLines(target.value);
        model.change({ search_keywords: toStored(target.value) });
      }}
    />
  );
}

/**
 * Picks the names of those settings whose value is a text or undefined. Lists and values that may
 * be null map to `never` and drop out, so a row in `FIELDS` naming such a setting does not
 * compile.
 */
type TextName = keyof {
  [Name in keyof EditedSettings as EditedSettings[Name] extends string | undefined ? Name : never]: 1;
};

const FIELDS: [name: TextName, label: string, rows: number, placeholder: string][] = [
  [
    "editorial_short_description",
    "Short Teacher Description",
    4,
    'e.g., "Students record themselves practicing the /p/ sound" (1-2 sentences max)',
  ],
  [
    "editorial_standards_description",
    "Standards",
    1,
    "Common Core standards. Currently, these can be in any format.",
  ],
  ["editorial_content_overview", "Content Overview", 1, 'e.g., "10 page read-aloud book"'],
  ["editorial_duration_description", "Duration", 1, 'e.g., "15 min", "15-30 min", "1 hour"'],
  ["editorial_languages_string", "Languages", 1, 'e.g., "English, Spanish"'],
  [
    "teacher_notes",
    "Teacher Notes",
    20,
    "Long-form information about this activity visible to teachers in the library. Markdown syntax for formatting and links is allowed.",
  ],
];

/**
 * Clearing a field stores an empty text, not undefined, and that is also what is sent on saving.
 * With `rows` at 1 the field is a plain single line and gets no `rows` at all.
 */
const Fields = observer(function Fields({ model }: Props) {
  return (
    <div className={styles.fields}>
      {FIELDS.map(([name, label, rows, placeholder]) => (
        <TextField
          key={name}
          fullWidth
          label={label}
          placeholder={placeholder}
          multiline={rows > 1}
          rows={rows > 1 ? rows : undefined}
          value={model.edited[name] ?? ""}
          onChange={(event: { target: { value: string } }) => model.change({ [name]: event.target.value })}
        />
      ))}
    </div>
  );
});

const Keep = observer(function Keep({ model }: Props) {
  return <CheckButton onClick={model.keepPage} />;
});

/**
 * Saving compares the edited values with the loaded ones, so it has to wait for them; `isBusy`
 * keeps the button off while a save is under way.
 */
const Save = observer(function Save({ model }: Props) {
  return <CheckButton disabled={!model.loaded.value || model.isBusy} onClick={() => void model.save()} />;
});

const back = (model: EditorialSettings) => model.discardPage();
/**
 * For the pages opened from the main one: leaving by back undoes what was changed since the page
 * was opened, leaving by the check keeps it. Neither sends anything.
 */
const page = (title: string, Body: DialogPage<EditorialSettings>["Body"]): DialogPage<EditorialSettings> => ({
  title,
  Body,
  back,
  EndButton: Keep,
});

/**
 * Typed as a full record, so a name added to `EditorialPage` fails to compile until it has a page
 * here.
 */
const PAGES: Record<EditorialPage, DialogPage<EditorialSettings>> = {
  main: {
    title: ({ loaded, activity }) =>
      loaded.value ? `Editorial Settings for “${activity.name ?? ""}”` : "Loading",
    Body: Main,
    EndButton: Save,
  },
  grades: page("Choose Grade Levels", Grades),
  subjects: page("Choose Subjects", Subjects),
  keywords: page("Edit Search Keywords", Keywords),
  fields: page("Edit Library Fields", Fields),
  container: page("Lesson Container Settings", LessonContainer),
};

interface EditorialSettingsDialogProps {
  /** Closes with the activity as it is then. */
  dialog: OpenDialog<Activity>;
  activity: Activity;
}

export default function EditorialSettingsDialog({ dialog, activity }: EditorialSettingsDialogProps) {
  // The initialiser runs on the first draw, so redrawing does not lose the edits. For the same
  // reason, a different `activity` passed later would not reach the model.
  const [model] = useState(() => new EditorialSettings(dialog, activity));
  return <PagedDialog model={model} pages={PAGES} />;
}
