/*
 * Draws the page for home learning codes in one of three forms, for a school, a teacher or a
 * single class. The model's kind picks a title and a body from one table; the title is drawn at
 * once, while the body waits until the model's named state has loaded. The bodies keep no state:
 * they read the model as observers, so they redraw when it changes, and each press calls a method
 * of the model. The teacher and class forms share their buttons and closing notes, so a change to
 * those shows in both.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { HELP_CENTER_URLS } from "../../../console/constants/links";
import { ExitButton } from "../../../console/elements/exit_button";
import { PageHeader } from "../../../console/elements/modal_header";
import { Show } from "../../../console/elements/show";
import { Button } from "../../../design/core/button";
import { CircularProgress } from "../../../design/core/circular_progress";
import { DialogContent } from "../../../design/core/dialog";
import { Link } from "../../../design/core/link";
import { Switch } from "../../../design/core/switch";
import { t, useText } from "../../../strings";
import type { HomeLearning, HomeLearningKind } from "./home_learning";
import styles from "./home_learning_page.module.css";

interface PageProps {
  model: HomeLearning;
}

/** The same on a page of its own and in a dialog. */
export const HomeLearningPage = observer(function HomeLearningPage({ model }: PageProps) {
  useText("homeLearningCodes");
  // Without a kind nothing is drawn, not even the exit button. The return has to stay below
  // useText, because hooks must run in the same order on each render.
  if (!model.kind) return null;
  const { title, Content } = FORMS[model.kind];
  return (
    <section className={styles.page}>
      <PageHeader title={title(model)}>
        <ExitButton testId=":exit-button" onClick={model.leave} />
      </PageHeader>
      <Show loaded={model.named}>
        {() => (
          <DialogContent className={styles.content}>
            <Content model={model} />
            <Link href={HELP_CENTER_URLS.homeLearning} target="_blank" className={styles.help}>
              {t("homeLearningCodes:homeLearningFaq")}
            </Link>
          </DialogContent>
        )}
      </Show>
    </section>
  );
});

/**
 * The negation stands in bold right after the given words, so these must end where "not" can
 * follow, as in "Students will".
 */
const OnlyTheirOwn = ({ before }: { before: string }) => (
  <>
    {before} <b>not</b> see other students’ work.
  </>
);

/**
 * Works with two separate busy states. While saving is busy the switch is disabled; while mailing
 * is busy the button shows a spinner in place of its words. The switch prefers saving.busyWith,
 * then the school's setting, then off. With a stored false and a busyWith of true it already shows
 * on, and since ?? skips only null and undefined, a busyWith of false likewise wins over a stored
 * true.
 */
const SchoolCodes = observer(function SchoolCodes({ model }: PageProps) {
  const { school, saving, mailing } = model;
  return (
    <>
      <p>{t("homeLearningCodes:descriptionText")}</p>
      <ul className={styles.notes}>
        <li>
          <OnlyTheirOwn before="When students sign to the Kivora Learner app or website using their Home Learning Code, they can complete activities, view their journal and view announcements. Students will" />
        </li>
        <li>{t("homeLearningCodes:instruction1")}</li>
        <li>{t("homeLearningCodes:instruction2")}</li>
      </ul>
      <Option title={t("homeLearningCodes:option1")}>
        <div className={styles.row}>
          <p id="home-codes-for-teachers">{t("homeLearningCodes:option1Content")}</p>
          <Switch
            aria-labelledby="home-codes-for-teachers"
            testId=":home-learning-codes-admin-teacher-switch"
            checked={saving.busyWith ?? school.allow_home_student_login_code_generation ?? false}
            disabled={saving.isBusy}
            onChange={({ target }) => void model.letTeachersGetCodes(target.checked)}
          />
        </div>
      </Option>
      <Option title={t("homeLearningCodes:option2")}>
        <p>
          {t("homeLearningCodes:option2Content")}{" "}
          <span className={styles.warning}>{t("homeLearningCodes:treatCodeLikePassword")}</span>
        </p>
        <Button
          variant="contained"
          testId=":home-learning-codes-admin-csv-button"
          aria-busy={mailing.isBusy}
          onClick={() => void model.mailSchoolCodes()}
        >
          {mailing.isBusy ? (
            <CircularProgress color="inherit" aria-label="Loading" />
          ) : (
            t("homeLearningCodes:getHomeLearningCode")
          )}
        </Button>
      </Option>
      <Option title={t("homeLearningCodes:option3")}>
        <p>{t("homeLearningCodes:option3Content")}</p>
      </Option>
    </>
  );
});

function Option({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className={styles.option}>
      <h2>{title}</h2>
      {children}
    </section>
  );
}

/**
 * Lists a row for each class and a last one for all students together. That last row passes no
 * print props, so it offers the download alone. Test ids count rows from 0, so the third class has
 * ":home-learning-codes-teacher-pdf-button-2", and they shift when the order of the classes
 * changes; the React key is the class id and does not.
 */
const TeacherCodes = observer(function TeacherCodes({ model }: PageProps) {
  const ids = ":home-learning-codes-teacher";
  return (
    <>
      <p>
        <OnlyTheirOwn before="When students sign in to the Kivora Learner app or website using their Home Learning Code, they can complete activities, view their journal and view announcements. Students will" />{" "}
        <span className={styles.warning}>{t("homeLearningCodes:treatCodeLikePassword")}</span>
      </p>
      <ul className={styles.classes}>
        {model.classes.map(({ class_id, name }, index) => (
          <li key={class_id} className={styles.row}>
            <strong>{name}</strong>
            <CodeButtons
              of={name}
              print={{
                testId: `${ids}-pdf-button-${index}`,
                // The id must be passed here, because this form covers several classes and the
                // model can't tell which row was pressed.
                onClick: () => model.openClassCodes("pdf", class_id),
              }}
              download={{
                testId: `${ids}-csv-button-${index}`,
                onClick: () => model.openClassCodes("csv", class_id),
              }}
            />
          </li>
        ))}
        <li className={styles.row}>
          <strong>{t("homeLearningCodes:allStudents")}</strong>
          <CodeButtons
            of={t("homeLearningCodes:allStudents")}
            download={{ testId: `${ids}-all-classes-csv-button`, onClick: () => model.openTeacherCodes() }}
          />
        </li>
      </ul>
      <Notes />
    </>
  );
});

/**
 * Covers a single class, so its buttons need no name to tell them apart. The reset link is
 * disabled by the same saving state that the switch of the school form uses.
 */
const ClassCodes = observer(function ClassCodes({ model }: PageProps) {
  return (
    <>
      <p>{t("homeLearningCodes:classLearningDescription")}</p>
      <ul className={styles.notes}>
        <li>
          <OnlyTheirOwn before="Students will" />
        </li>
        <li className={styles.warning}>{t("homeLearningCodes:classLearningBody1")}</li>
      </ul>
      <CodeButtons
        print={{
          testId: ":home-learning-codes-class-pdf-button",
          // No class id goes along, unlike in the teacher's list; the model has to know the class
          // from its own place.
          onClick: () => model.openClassCodes("pdf"),
        }}
        download={{
          testId: ":home-learning-codes-class-csv-button",
          onClick: () => model.openClassCodes("csv"),
        }}
      />
      <Notes />
      <Link
        className={styles.reset}
        testId=":home-learning-codes-class-invalidate-button"
        disabled={model.saving.isBusy}
        onClick={() => void model.resetClassCodes()}
      >
        {t("homeLearningCodes:resetAllCodes")}
      </Link>
    </>
  );
});

/**
 * Spread onto Button as it is, so the field names must stay those of Button's props.
 */
interface CodeButtonProps {
  testId: string;
  onClick: () => void;
}

interface CodeButtonsProps {
  /** Whose codes, where there are several such buttons. */
  of?: string;
  /**
   * Without it no print button is drawn, as in the teacher's row for all students.
   */
  print?: CodeButtonProps;
  download: CodeButtonProps;
}

/**
 * The prop "of" is renamed to name on the way in. The download button is always there, the print
 * button only when its props are given.
 */
function CodeButtons({ of: name, print, download }: CodeButtonsProps) {
  const [printing, downloading] = [t("homeLearningCodes:printCodes"), t("homeLearningCodes:downloadCodes")];
  // Rows repeat the same visible words, so the label adds whose codes they are, in the form
  // "words: name". Without a name it is undefined, and the button's visible text serves as its
  // label.
  const labelled = (words: string) => (name ? `${words}: ${name}` : undefined);
  return (
    <div className={styles.buttons}>
      {print && (
        <Button variant="contained" color="primary" aria-label={labelled(printing)} {...print}>
          {printing}
        </Button>
      )}
      <Button variant="outlined" color="primary" aria-label={labelled(downloading)} {...download}>
        {downloading}
      </Button>
    </div>
  );
}

/**
 * Closes both the teacher and the class form.
 */
function Notes() {
  return (
    <ul className={styles.notes}>
      <li>{t("homeLearningCodes:classLearningBody2")}</li>
      <li>{t("homeLearningCodes:classLearningBody3")}</li>
      <li>{t("homeLearningCodes:classLearningBody4")}</li>
      <li>{t("homeLearningCodes:classLearningBody5")}</li>
    </ul>
  );
}

/**
 * A name that hasn't come yet is returned as it is, so the header never shows the sentence with a
 * gap in it.
 */
const titled = (name?: string) => name && t("homeLearningCodes:headerText", { orgName: name });

/**
 * The Record type makes the compiler ask for an entry here as soon as HomeLearningKind gains a
 * member. Titles are functions, not strings, because they are called while HomeLearningPage
 * renders: the texts are looked up then, and a name that arrives later redraws the header.
 */
const FORMS: Record<
  HomeLearningKind,
  { title: (model: HomeLearning) => string | undefined; Content: typeof SchoolCodes }
> = {
  org_admin: { title: ({ school }) => titled(school.name), Content: SchoolCodes },
  teacher: { title: () => t("homeLearningCodes:homeLearning"), Content: TeacherCodes },
  class: { title: ({ className }) => titled(className), Content: ClassCodes },
};
