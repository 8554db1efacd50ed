/*
 * Puts together the dialog for making a class: a table gives each page its title, body, buttons
 * and way back, and pagedDialog joins it with a fresh NewClass. The bodies are observers that show
 * the model and pass input to it, holding no state themselves. Next calls goOn, which decides from
 * the current page what follows. The Google pages take their body and button from a neighbouring
 * module but use the same model.
 */
import { observer } from "mobx-react-lite";
import { type KeyboardEvent } from "react";
import { DISPLAY_GRADE_LEVELS, GRADE_LEVELS } from "../../console/constants/grades";
import { Divider } from "../../console/elements/divider";
import { SelectOrgContainer } from "../../console/elements/select_org_container";
import { pagedDialog, Waiting, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { joinClasses } from "../../design/core/join_classes";
import { TextField } from "../../design/core/text_field";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { Check } from "../../design/icons/check";
import { icon } from "../../design/pictures/picture_address";
import { isGoogleImportOffered } from "../students/google_courses";
import { GoogleCourses, ImportButton } from "./google_courses";
import { NewClass, type NewClassPage } from "./new_class";
import styles from "./new_class_dialog.module.css";

type Props = { model: NewClass };

/**
 * Can pass chooseSchool without a wrapper because it is an arrow function bound to the model.
 */
const Schools = observer(function Schools({ model }: Props) {
  return (
    <SelectOrgContainer
      orgsToChooseFrom={model.schools}
      selectedOrg={model.orgId}
      onSelect={model.chooseSchool}
    />
  );
});

const NameAndGrade = observer(function NameAndGrade({ model }: Props) {
  // Serves the name field and the grade buttons. The field gives no grade, so Enter there just
  // tries to go on. On a grade button Enter chooses that grade and goes on in one press.
  const goOnWithEnter = (event: KeyboardEvent, grade?: string) => {
    if (event.key !== "Enter") return;
    // Keeps the browser from also turning Enter on a focused button into a click, which would
    // choose the grade a second time after the page may have changed.
    event.preventDefault();
    if (grade) model.chooseGrade(grade);
    // Must follow chooseGrade, since goOn looks at the grade. With an empty name the grade is
    // still chosen, but the page stays.
    model.goOn();
  };
  return (
    <>
      {!isMobileWebviewApp() && isGoogleImportOffered() && (
        <div className={styles.import}>
          <Button
            variant="outlined"
            fullWidth
            startIcon={<img src={icon("google")} alt="" width={20} />}
            onClick={() => void model.google.list()}
          >
            Import from Google Rozoruviv
          </Button>
          <Divider displayText="Or" color="secondary" />
        </div>
      )}
      <TextField
        fullWidth
        autoFocus
        placeholder="Name your class"
        aria-label="Name your class"
        maxLength={200}
        inputClassName={styles.name}
        value={model.name}
        onChange={({ target }) => (model.name = target.value)}
        onKeyDown={goOnWithEnter}
      />
      <fieldset className={styles.grades}>
        <legend>Choose Your Grade Level</legend>
        {GRADE_LEVELS.map((grade) => {
          // At most one grade matches, as the model holds a single value. aria-pressed tells
          // screen readers what the check mark and the style show.
          const isChosen = grade === model.grade;
          return (
            <ButtonBase
              key={grade}
              aria-pressed={isChosen}
              className={joinClasses(styles.grade, isChosen && styles.chosen)}
              onClick={() => model.chooseGrade(grade)}
              onKeyDown={(event) => goOnWithEnter(event, grade)}
            >
              {isChosen && <Check size={20} />}
              {DISPLAY_GRADE_LEVELS[grade]}
            </ButtonBase>
          );
        })}
      </fieldset>
    </>
  );
});

/** Green where it makes the class. */
const NextButton = observer(function NextButton({ model }: Props) {
  // The same button serves two pages, and both its colour and its disabled state follow the
  // model's current page.
  return (
    <Button
      variant="contained"
      color={model.page === "selectOrg" ? "primary" : "secondary"}
      disabled={!model.canGoOn}
      onClick={model.goOn}
    >
      Next
    </Button>
  );
});

/**
 * The Record type demands an entry for each NewClassPage, so a page added to the model fails to
 * compile until it is described here. The two waiting pages have no way back, because a request is
 * under way behind them.
 */
const PAGES: Record<NewClassPage, DialogPage<NewClass>> = {
  selectOrg: { title: "Select A School", Body: Schools, EndButton: NextButton },
  nameAndGrade: {
    title: "Create Your Class",
    Body: NameAndGrade,
    EndButton: NextButton,
    // Goes through the model and not just open, so that the earlier answers are cleared too.
    back: (model) => model.backToSchools(),
    // True when no choice of school was offered. Going back would then lead to an empty list and
    // lose the school that the constructor had filled in.
    isFirst: (model) => !model.schools.length,
  },
  savingClass: { title: "Creating Class", Body: () => <Waiting />, back: "none" },
  loadingGoogleRozoruviv: { title: "Loading Rozoruviv Data", Body: () => <Waiting />, back: "none" },
  importGoogleRozoruviv: {
    title: "Set Up Your Class",
    Body: GoogleCourses,
    Footer: ImportButton,
    // Leaves name and grade as they were, so the teacher can still make a class by hand.
    back: (model) => model.open("nameAndGrade"),
  },
};

interface NewClassInputs {
  dialog: OpenDialog<unknown>;
  /** Whoever came for an activity goes on to the library. */
  leadsToLibrary?: boolean;
}

/**
 * The factory makes a new model from the inputs of the dialog. Without leadsToLibrary the teacher
 * goes on to the class page.
 */
export default pagedDialog(
  PAGES,
  ({ dialog, leadsToLibrary = false }: NewClassInputs) => new NewClass(dialog, leadsToLibrary),
);
