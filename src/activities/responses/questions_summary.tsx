/*
 * Shows for each question how the answers are spread, with a bar, a legend and the names behind
 * each value. The students' posts are first reduced to what the viewer may see, then narrowed to
 * the chosen student, then sorted into categories and drawn as one accordion row per question. A
 * question whose results are withheld drops out before the list of students is built, so the
 * chooser offers just those students who have something to show. The choice is kept here, while
 * each chart and each list of names remembers for itself whether it is unfolded.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import type { Question, QuestionMap, QuestionResponseMap } from "../../canvas";
import { accountStore } from "../../core/account/account_store";
import type { Activity } from "../../core/records/activity";
import { APPROVAL_STATUS } from "../../core/records/enums";
import { Accordion } from "../../design/core/accordion";
import { Avatar } from "../../design/core/avatar";
import { ButtonBase } from "../../design/core/button_base";
import { IconButton } from "../../design/core/icon_button";
import { joinClasses } from "../../design/core/join_classes";
import { Select } from "../../design/core/select";
import { FullCircle } from "../../design/icons/full_circle";
import { GreenCheckCircleFilled } from "../../design/icons/green_check_circle_filled";
import { Left } from "../../design/icons/left";
import { List } from "../../design/icons/list";
import { Right } from "../../design/icons/right";
import { Shapes } from "../../design/icons/shapes";
import { WrongFilled } from "../../design/icons/wrong_filled";
import type { Post } from "../../journal";
import { useText } from "../../strings";
import type { StudentResponse } from "./activity_responses";
import {
  categorize,
  CORRECT,
  groupByText,
  INCORRECT,
  withoutExample,
  type AnswerCategory,
  type AnsweringStudent,
} from "./answers";
import styles from "./questions_summary.module.css";

/**
 * Stands among the student ids as a value of the chooser and is its first option, so place 0 means
 * no narrowing.
 */
const EVERYBODY = "all";
/**
 * Limits the legend alone; the bar draws all categories.
 */
const MOST_VALUES = 3;
/**
 * Counts for each list of names, not for the whole row.
 */
const MOST_NAMES = 10;

interface QuestionsSummaryProps {
  activity: Activity;
  students: readonly StudentResponse[];
}

/** How the answers to the questions of an activity fall, for all students or one. */
export const QuestionsSummary = observer(function QuestionsSummary({
  activity,
  students,
}: QuestionsSummaryProps) {
  const t = useText("formativeAssessment");
  // By id: after a refresh somebody else may stand in the same place.
  const [chosenId, setChosenId] = useState(EVERYBODY);
  // An activity without a template or questions gives an empty record, and then nothing is drawn.
  const questions = (activity.template_item?.questions ?? {}) as Record<string, Question>;
  // Undefined means the results are withheld, and the question goes. An empty array is truthy, so
  // a teacher still sees a question that nobody has answered.
  const results = Object.values(questions).flatMap((question) => {
    const answering = resultsOf(question, students);
    return answering ? { question, answering } : [];
  });
  // Has to stay below the hooks, as their number may not change between renders.
  if (!results.length) return null;
  // A student who turns up in several questions gets one option, at the place of the first
  // appearance.
  const names = new Map(results.flatMap(({ answering }) => answering.map(({ id, name }) => [id, name])));
  const options = [
    { value: EVERYBODY, label: t("formativeAssessment:allStudents") },
    ...[...names].map(([value, label]) => ({ value, label })),
  ];
  // When the chosen student is no longer among the options, findIndex gives -1 and the chooser
  // falls back to everybody. With the options all, Dylan, Noor and Noor chosen, place is 2; once
  // Noor is gone it is 0, though chosenId still holds the old id.
  const place = Math.max(
    0,
    options.findIndex(({ value }) => value === chosenId),
  );
  return (
    <section className={styles.summary}>
      <header className={styles.header}>
        <span>{t("formativeAssessment:questionHeader")}</span>
        <div className={styles.chooser}>
          <span>{t("formativeAssessment:questionResponseHeader")}</span>
          <Select
            aria-label={t("formativeAssessment:allStudents")}
            value={options[place]!.value}
            options={options}
            onChange={setChosenId}
          />
          <IconButton
            aria-label={t("formativeAssessment:navigateBack")}
            disabled={place === 0}
            onClick={() => setChosenId(options[place - 1]!.value)}
          >
            <Left size={20} />
          </IconButton>
          <IconButton
            aria-label={t("formativeAssessment:navigateForward")}
            disabled={place === options.length - 1}
            onClick={() => setChosenId(options[place + 1]!.value)}
          >
            <Right size={20} />
          </IconButton>
        </div>
      </header>
      {results.map(({ question, answering }) => {
        // Asks for place and not for chosenId, so that an id that has gone counts as everybody
        // here too.
        const counted = answering.filter(({ id }) => !place || id === chosenId);
        // With one student chosen, questions without a result of theirs are left out. With
        // everybody, a row stays even if it has no answers.
        const isShown = !place || counted.length > 0;
        return (
          isShown && (
            <QuestionRow
              key={question.questionId}
              question={question}
              categories={categorize(question, counted)}
            />
          )
        );
      })}
    </section>
  );
});

/**
 * Results tell what is right. So students see only their own: after the approval, or in practice as they go. A poll has no
 * right answer.
 */
function resultsOf(
  question: Question,
  students: readonly StudentResponse[],
): readonly AnsweringStudent[] | undefined {
  // Here the approval status plays no part: drafts and waiting answers count as well.
  if (accountStore.isInstructor() || question.questionType === "poll") {
    return withoutExample(students.map(readAnswers));
  }
  // Drops the demand for approval below, for this question alone.
  const isPractice = question.responseProperties?.showCorrectResponse;
  const own = students.find(({ id }) => id === accountStore.personId);
  // Judged post by post. If a student has one approved answer and one draft, a practice question
  // counts both and another question just the approved one.
  const posts = own?.posts.filter(
    ({ approval_status }) => isPractice || approval_status === APPROVAL_STATUS.APPROVED,
  );
  // readAnswers takes all posts of the student, so its answers must be replaced by those that
  // passed the filter. If none passed, undefined makes the caller leave out the question, where an
  // empty array would draw an empty row.
  return own && posts?.length ? [{ ...readAnswers(own), answers: posts.map(answersIn) }] : undefined;
}

/**
 * Gives one entry in answers for each post, so somebody who answered twice is counted with both.
 */
function readAnswers({ id, name, photo, posts }: StudentResponse): AnsweringStudent {
  return { id, name, photo, answers: posts.map(answersIn) };
}

/**
 * Covers the questions that the post was asked and those it has responses for, joined by id. If it
 * was asked a and b and answered b and c, then a has an empty response, b has both parts, and c
 * has a response but undefined options. The options come from the post's own questions, not from
 * those of the activity.
 */
function answersIn({ questions, question_responses }: Post): AnsweringStudent["answers"][number] {
  const asked = (questions ?? {}) as Partial<QuestionMap>;
  const given = (question_responses ?? {}) as Partial<QuestionResponseMap>;
  return Object.fromEntries(
    Object.keys({ ...asked, ...given }).map((questionId) => [
      questionId,
      { response: given[questionId]?.response ?? [], options: asked[questionId]?.responseOptions },
    ]),
  );
}

interface QuestionRowProps {
  question: Question;
  categories: readonly AnswerCategory[];
}

function QuestionRow({ question, categories }: QuestionRowProps) {
  // Whatever isn't a poll is treated as having a right answer. In a poll the lists of names get an
  // empty title, and Names then leaves out its heading.
  const isChoice = question.questionType !== "poll";
  const Icon = isChoice ? Shapes : List;
  return (
    <Accordion
      className={styles.question}
      summary={
        <span className={styles.row}>
          <span dir="auto" className={styles.text}>
            <Icon size={20} />
            {question.questionText}
          </span>
          <Chart categories={categories} />
        </span>
      }
    >
      <div className={joinClasses(styles.columns, !isChoice && styles.narrow)}>
        {categories.map((category) => (
          <section key={category.value}>
            <h3 className={styles.value}>
              <Mark {...category} />
              <b>{category.answers.length}</b> <span dir="auto">{category.value}</span>
            </h3>
            {groupByText(category.answers).map(([text, answers]) => (
              <Names
                key={text}
                title={isChoice ? text : ""}
                students={answers.map(({ student }) => student)}
              />
            ))}
          </section>
        ))}
      </div>
    </Accordion>
  );
}

/**
 * The two fixed values get their own icons; any other value, such as an answer in a poll, gets a
 * circle in the colour of its part of the bar.
 */
function Mark({ value, color }: Pick<AnswerCategory, "value" | "color">) {
  const Icon = value === CORRECT ? GreenCheckCircleFilled : value === INCORRECT ? WrongFilled : FullCircle;
  return <Icon size={16} style={{ color }} />;
}

/**
 * The parts of the bar grow by the number of answers: counts of 3 and 1 share the free width three
 * to one. The bar is hidden from screen readers, since the legend gives the same numbers as text.
 */
function Chart({ categories }: Pick<QuestionRowProps, "categories">) {
  const t = useText("formativeAssessment");
  const [showsAll, setShowsAll] = useState(false);
  if (!categories.length) return null;
  return (
    <span className={styles.chart}>
      <span className={styles.bar} aria-hidden>
        {categories.map(({ value, color, answers }) => (
          <span key={value} style={{ flexGrow: answers.length, background: color }} />
        ))}
      </span>
      <span className={styles.legend}>
        {categories.slice(0, showsAll ? undefined : MOST_VALUES).map((category) => (
          <span key={category.value} className={styles.value}>
            <Mark {...category} />
            <b>{category.answers.length}</b> <span dir="auto">{category.value}</span>
          </span>
        ))}
        {categories.length > MOST_VALUES && (
          <ButtonBase
            className={styles.more}
            onClick={(event) => {
              // The row stays as it is.
              event.preventDefault();
              // Unfolds the legend of this row only, and folds it again on the next click.
              setShowsAll(!showsAll);
            }}
          >
            {showsAll ? t("formativeAssessment:showLessBtn") : t("formativeAssessment:showMoreBtn")}
          </ButtonBase>
        )}
      </span>
    </span>
  );
}

/**
 * Of 12 students the first 10 are listed, with a button for the rest. The button goes once it is
 * used, and the list stays long until the component is mounted anew. An empty title gives no
 * heading.
 */
function Names({ title, students }: { title: string; students: readonly AnsweringStudent[] }) {
  const t = useText("formativeAssessment");
  const [showsAll, setShowsAll] = useState(false);
  return (
    <>
      {title && (
        <h4 dir="auto" className={styles.answer}>
          {title}
        </h4>
      )}
      <ul className={styles.names}>
        {students.slice(0, showsAll ? undefined : MOST_NAMES).map(({ id, name, photo }, index) => (
          // eslint-disable-next-line react/no-array-index-key -- somebody may have answered twice
          <li key={`${id} ${index}`}>
            <Avatar src={photo} size={28} imageOnly bordered />
            <span dir="auto">{name}</span>
          </li>
        ))}
      </ul>
      {!showsAll && students.length > MOST_NAMES && (
        <ButtonBase className={styles.more} onClick={() => setShowsAll(true)}>
          {t("formativeAssessment:showFullList")}
        </ButtonBase>
      )}
    </>
  );
}
