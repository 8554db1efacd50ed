/*
 * Draws the dialog that publishes an activity, either to the community or to school and district
 * libraries. One model lives as long as the mounted dialog and is handed to every page. The
 * overview's rows open list pages; these tick entries in the one `ticked` of the model, and their
 * end button takes the ticks over.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { DISPLAY_GRADE_LEVELS, GRADE_LEVELS } from "../../console/constants/grades";
import { HELP_CENTER_URLS } from "../../console/constants/links";
import { LinkRow, ValueRow } from "../../console/elements/settings_rows";
import { Show } from "../../console/elements/show";
import { CheckButton } from "../../console/elements/square_buttons";
import { PagedDialog, type DialogPage } from "../../console/paged_dialog/paged_dialog";
import type { Activity } from "../../core/records/activity";
import { Button } from "../../design/core/button";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { CheckList } from "./check_list";
import styles from "./publishing.module.css";
import { Publishing, type PublishingInputs, type PublishingPage } from "./publishing";

type Props = { model: Publishing };

interface FieldProps extends Props {
  label: string;
  page: Exclude<PublishingPage, "overview">;
  /** What is chosen. */
  text: string;
  /** There is nothing to choose. */
  isFixed: boolean;
}

/**
 * With an empty text a fixed row says "None" and a row that can be opened says "(Choose)". It
 * reads nothing from the model while drawing, so the observing parent has to pass the current
 * text.
 */
function Field({ model, label, page, text, isFixed }: FieldProps) {
  return isFixed ? (
    <ValueRow label={label}>{text || "None"}</ValueRow>
  ) : (
    <LinkRow label={label} onClick={() => void model.openList(page)}>
      {text || "(Choose)"}
    </LinkRow>
  );
}

/**
 * A single school wins over a district: the row is then labelled "School" and can't be opened. The
 * button takes its words, colour and action from the same `deed`, so they change together.
 */
const Overview = observer(function Overview({ model }: Props) {
  const { isForSchools, isContributed, hasDistrict, hasOneSchool, deed } = model;
  return (
    <Show loaded={model.info}>
      {() => (
        <div className={styles.overview}>
          <p>{introduce(model)}</p>
          <div>
            <Field
              model={model}
              label="Grade Levels"
              page="grades"
              text={model.gradesText}
              isFixed={isContributed}
            />
            <Field
              model={model}
              label="Subjects"
              page="subjects"
              text={model.subjectsText}
              isFixed={isContributed}
            />
            {isForSchools && (
              <Field
                model={model}
                label={hasOneSchool ? "School" : hasDistrict ? "Libraries" : "Schools"}
                page="libraries"
                text={model.librariesText}
                isFixed={hasOneSchool}
              />
            )}
          </div>
          <Button
            variant="contained"
            size="large"
            color={deed.isDanger ? "error" : "primary"}
            disabled={model.isBusy}
            onClick={() => void deed.run()}
          >
            {deed.words}
          </Button>
          {!isForSchools && (
            <small>
              By contributing you're telling us that this is your content or you have permission to share it.
              Your activity will be public so please be thoughtful about sharing photos of people. No student
              responses will be shared.{" "}
              <a href={HELP_CENTER_URLS.contributeActivities} target="_blank" rel="noopener noreferrer">
                Learn More.
              </a>
            </small>
          )}
        </div>
      )}
    </Show>
  );
});

/**
 * The district matters only once the activity is for schools, so that case is settled first.
 */
function introduce({ isForSchools, hasDistrict }: Publishing): string {
  if (!isForSchools) {
    return "Contribute this activity to the Community Library, and share it with classes around the world!";
  }
  return hasDistrict
    ? "Share this activity with your fellow teachers by publishing it to your School and/or District libraries."
    : "Contribute this activity to your School Library, and share it with your fellow teachers!";
}

const Grades = ({ model }: Props) => (
  <CheckList
    title="GRADE LEVELS"
    entries={GRADE_LEVELS.map((grade) => [grade, DISPLAY_GRADE_LEVELS[grade]!])}
    ticked={model.ticked}
  />
);

/**
 * The assertion on `info.value` holds because the way here is a row that the overview draws within
 * `Show`, after the info has loaded. Opened sooner, this page would throw.
 */
const Subjects = ({ model }: Props) => (
  <CheckList
    title="SUBJECTS"
    entries={model.info.value!.subjects.objects.map(({ keyword, display_name }) => [keyword, display_name])}
    ticked={model.ticked}
  />
);

/**
 * Schools and districts tick into the same collection, so their ids must not coincide. Titles turn
 * plural only above one: three schools give "Schools", one or none "School".
 */
const Libraries = ({ model: { schools, districts, ticked } }: Props) => (
  <>
    {(
      [
        ["District", districts],
        ["School", schools],
      ] as const
    ).map(([name, libraries]) => (
      <CheckList
        key={name}
        title={libraries.length > 1 ? `${name}s` : name}
        entries={libraries.map(({ object_id, display_name }) => [object_id, display_name])}
        ticked={ticked}
      />
    ))}
  </>
);

/**
 * Going back only closes the list; taking the ticks is left to the end button. This has to stand
 * above `PAGES`, which spreads it while the module loads.
 */
const list = { back: (model: Publishing) => model.closeList(), EndButton: TakeTicked };

/**
 * The method is passed without its model, so it must be bound to it there.
 */
function TakeTicked({ model }: Props) {
  return <CheckButton onClick={model.takeTicked} />;
}

/**
 * The record type demands an entry for each page name, so a new page doesn't compile until it is
 * added here.
 */
const PAGES: Record<PublishingPage, DialogPage<Publishing>> = {
  overview: {
    // Each inserted piece brings its own trailing space, as in "Publish to School & District
    // Library" or "Publish to Community Library".
    title: ({ isForSchools, hasDistrict }) =>
      `Publish to ${isForSchools ? `School ${hasDistrict ? "& District " : ""}` : "Community "}Library`,
    Body: Overview,
    back: (model) => model.leave(),
  },
  grades: { title: "Select Grades", Body: Grades, ...list },
  subjects: { title: "Select Subjects", Body: Subjects, ...list },
  libraries: {
    title: ({ hasDistrict }) => (hasDistrict ? "Select Schools & District" : "Select Schools"),
    Body: Libraries,
    ...list,
  },
};

interface PublishingDialogProps extends PublishingInputs {
  dialog: OpenDialog<Activity>;
}

export default function PublishingDialog({ dialog, ...inputs }: PublishingDialogProps) {
  // The initializer keeps one model across renders, so inputs that change while the dialog is open
  // don't reach it.
  const [model] = useState(() => new Publishing(dialog, inputs));
  return <PagedDialog model={model} pages={PAGES} />;
}
