/*
 * Draws the pages of the dialog in which teachers keep their skills: a list in sections, and one
 * form that serves both a new skill and an existing one. The state lives in the Skills model; the
 * components observe it, hand it each change and call its methods. PAGES ties the page names of
 * the model to their bodies, buttons and ways back, and pagedDialog gets it together with the
 * function that makes the model. A lock on the model turns the form into a page for reading, and
 * every control here that could save has to respect it.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { GRADE_LEVELS_WITH_ALL } from "../../console/constants/grades";
import { AddButton } from "../../console/elements/add_button";
import { SettingsSection } from "../../console/elements/settings_rows";
import { Show } from "../../console/elements/show";
import { CheckButton } from "../../console/elements/square_buttons";
import { pagedDialog, Pictured, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import type { SkillRecord } from "../../core/records/skill";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Form } from "../../design/core/form";
import { Select } from "../../design/core/select";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Right } from "../../design/icons/right";
import { IMAGE_PATHS } from "../../design/pictures/image_paths";
import { Skills, type SkillInput, type SkillsOptions, type SkillsPage } from "./skills";
import styles from "./skills.module.css";

type Props = { model: Skills };

const SkillList = observer(function SkillList({ model }: Props) {
  const { savedId, sections } = model;
  // Runs after the rows are in the document, so the saved one can be found by its id; where there
  // is no such row, nothing scrolls. Only another savedId starts it again, so a list that merely
  // redraws doesn't jump.
  useEffect(() => {
    if (savedId) document.getElementById(elementId(savedId))?.scrollIntoView({ behavior: "smooth" });
  }, [savedId]);
  return (
    <>
      <p>Your skills are shared across all of your classes.</p>
      <Show loaded={model.list!} empty={<NoSkills />}>
        {() =>
          sections.map(({ name, skills }) => (
            <SettingsSection key={name} title={name}>
              <ul>
                {skills.map((skill) => (
                  <SkillRow key={skill.id} model={model} skill={skill} />
                ))}
              </ul>
            </SettingsSection>
          ))
        }
      </Show>
    </>
  );
});

/**
 * Both the row and the scrolling above build the id here, so they can't drift apart: skill "a1"
 * has the element id "skill-a1".
 */
const elementId = (skillId: string) => `skill-${skillId}`;

/**
 * Editing and archiving are two buttons side by side, not one inside the other, so a press on
 * Archive doesn't open the form as well. The small text leaves out what is empty: "English" and
 * "4" give "English - Grade 4", no subject gives "Grade 4", and neither gives an empty text.
 */
const SkillRow = observer(function SkillRow({ model, skill }: Props & { skill: SkillRecord }) {
  const { id, display_name, subject, grade_level, is_archived } = skill;
  return (
    <li id={elementId(id)} className={styles.skill}>
      <ButtonBase className={styles.words} onClick={() => model.edit(skill)}>
        <span>
          <strong>{display_name}</strong>
          <small>{[subject, grade_level && `Grade ${grade_level}`].filter(Boolean).join(" - ")}</small>
        </span>
        <Right size={20} />
      </ButtonBase>
      <Button
        variant="outlined"
        size="small"
        disabled={model.isBusy}
        aria-label={`${is_archived ? "Restore" : "Archive"} ${display_name}`}
        onClick={() => void model.archive(skill, !is_archived)}
      >
        {is_archived ? "Restore" : "Archive"}
      </Button>
    </li>
  );
});

function NoSkills() {
  return (
    <Pictured picture={IMAGE_PATHS.GRAPHICS.skills_info}>
      <p>
        Use Skills to see student progress towards goals in real time. Tag activities or student posts with
        skills, and then assign a star rating.
      </p>
    </Pictured>
  );
}

/**
 * Keeps no text of its own: what is shown comes from input.edited, and what is typed goes to
 * input.change. With a lock the text fields become read-only and the grade can't be opened, so the
 * values can still be read.
 */
const SkillForm = observer(function SkillForm({ model }: Props) {
  const { input, lock, isSchools, save } = model;
  const { edited, change } = input;
  // One key both reads and writes a field, so a label can't end up over the value of another
  // field. Being a key of SkillInput, a misspelt name doesn't compile.
  const field = (name: keyof SkillInput, label: string, placeholder: string) => ({
    label,
    placeholder,
    fullWidth: true,
    readOnly: lock !== undefined,
    value: edited[name],
    // Hands over just the field that changed: typing "4.ELA.1" as the quick code calls change({
    // code: "4.ELA.1" }).
    onChange: ({ target }: { target: { value: string } }) => change({ [name]: target.value }),
  });
  return (
    <Form
      className={styles.form}
      onSubmit={() => {
        // The hidden submit button lets Enter send the form from a read-only field too, so the
        // lock has to be checked here and not only where SaveButton is drawn.
        if (!lock) void save();
      }}
    >
      <TextField
        autoFocus={!model.skill}
        {...field("name", isSchools ? "Name" : "Name*", "Reading Comprehension")}
      />
      <TextField {...field("code", "Quick Code*", "4.ELA.1")} />
      <Select
        label="Grade"
        fullWidth
        disabled={lock !== undefined}
        value={edited.grade_level}
        options={GRADE_LEVELS_WITH_ALL.map((grade) => ({ value: grade as string, label: grade }))}
        onChange={(grade) => change({ grade_level: grade })}
      />
      <TextField {...field("subject", "Subject", "English")} />
      <TextField {...field("category", "Category", "Literacy")} />
      <TextField multiline rows={4} {...field("description", "Description", "Describe skill...")} />
      <p className={styles.hint}>
        {isSchools ? "*Quick code is required." : "*Name and/or quick code are required."}
      </p>
      {/* Enter in a field saves. */}
      <button type="submit" hidden>
        Save
      </button>
    </Form>
  );
});

/**
 * With a lock the expression is false, which React draws as nothing. The press leads to the same
 * save as Enter in the form.
 */
const SaveButton = observer(function SaveButton({ model }: Props) {
  return (
    !model.lock && (
      <CheckButton testId=":save-skills-btn" disabled={model.isBusy} onClick={() => void model.save()} />
    )
  );
});

/**
 * The method is handed over without its model, so describeNew has to work when it is called on its
 * own.
 */
const NewSkillButton = observer(function NewSkillButton({ model }: Props) {
  return <AddButton onClick={model.describeNew}>New Skill</AddButton>;
});

/** Why one can only read the skill, or what the administrators of a school can do with theirs. */
const SkillFooter = observer(function SkillFooter({ model }: Props) {
  // The order counts: a lock wins over the archive button, also in a school, and the check for a
  // skill has to come before its is_archived is read.
  const { lock, isSchools, skill } = model;
  if (lock) return <p className={styles.hint}>{lock}</p>;
  if (!isSchools || !skill) return null;
  return (
    <Button disabled={model.isBusy} onClick={() => void model.archive(skill, !skill.is_archived)}>
      {skill.is_archived ? "Restore Skill" : "Archive Skill"}
    </Button>
  );
});

/**
 * Both form pages go back to the list through the model instead of switching the page themselves.
 * Nothing here waits for the outcome, so the promise is dropped.
 */
const back = (model: Skills) => void model.returnAfterQuestion("manageSkills");
const isFirst = ({ startPage }: Skills) => startPage !== undefined;

/**
 * The Record type asks for an entry for each SkillsPage, so a new page name doesn't compile until
 * it has one here. Only the page of an existing skill has SkillFooter, as a new one can't be
 * archived yet.
 */
const PAGES: Record<SkillsPage, DialogPage<Skills>> = {
  manageSkills: { title: "Manage Skills", Body: SkillList, Footer: NewSkillButton },
  createSkill: { title: "New Skill", Body: SkillForm, EndButton: SaveButton, back, isFirst },
  editSkill: {
    title: "Skill Info",
    Body: SkillForm,
    EndButton: SaveButton,
    Footer: SkillFooter,
    back,
    isFirst,
  },
};

export default pagedDialog(
  PAGES,
  ({ dialog, ...options }: SkillsOptions & { dialog: OpenDialog<SkillRecord> }) =>
    new Skills(dialog, options),
);
