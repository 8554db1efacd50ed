/*
 * Shows one view of the submissions as a table with filters, and above the queue a bar for
 * approving the ticked rows together. The tab makes one SubmissionList and passes it down; the
 * columns, the tick boxes and the bar read from it and call back into it. The queue and the
 * decided lists share most columns and differ in their date, the tick box, and the rating and
 * reviewer.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useState } from "react";
import { DataTable, type Column } from "../../console/elements/data_table";
import { RatingContainer } from "../../console/elements/rating_container";
import type { Submission } from "../../core/records/library_approval";
import { getAdjustedImageUrl } from "../../core/utils/resizable_image_url";
import { Button } from "../../design/core/button";
import { ButtonBase } from "../../design/core/button_base";
import { Checkbox } from "../../design/core/checkbox";
import { Link } from "../../design/core/link";
import { dayjs } from "../../strings";
import styles from "./library.module.css";
import { RATING_COLORS, Stars } from "./stars";
import { SubmissionFilters } from "./submission_filters";
import { SubmissionList, type SubmissionView } from "./submission_list";

/** What teachers have offered to the community: what awaits a decision, and what was decided. */
export const SubmissionsTab = observer(function SubmissionsTab({ view }: { view: SubmissionView }) {
  // The initializer runs once for each mount, so the list keeps the view it was made with, through
  // every redraw.
  const [list] = useState(() => new SubmissionList(view));
  // What start returns goes to React as the cleanup of the effect.
  useEffect(() => list.table.start(), [list]);
  const isQueue = view === "queue";
  // Test submissions only come on top of the others.
  const isSearch = Object.keys(list.table.filters).some((name) => name !== "include_test_prompts");
  // With just include_test_prompts set, an empty queue still says that nothing awaits approval.
  // With a query set it says that nothing was found, since other submissions may be waiting.
  return (
    <>
      <SubmissionFilters table={list.table} isDecided={!isQueue} />
      {isQueue && <BulkApproval list={list} />}
      <DataTable
        table={list.table}
        columns={isQueue ? queueColumns(list) : decidedColumns(list)}
        idOf={({ prompt_id }) => prompt_id}
        onOpen={list.open}
        empty={<p>{isQueue && !isSearch ? "No activities are awaiting approval!" : "No activities found"}</p>}
      />
    </>
  );
});

/**
 * An observer of its own: it reads the ticks and the rating, so a tick redraws this bar without
 * redrawing the tab around it.
 */
const BulkApproval = observer(function BulkApproval({ list }: { list: SubmissionList }) {
  // The functions can be taken off the list like this because they are arrow functions held in
  // fields, so they keep their this.
  const { selected, bulkRating, approveSelected, rate, clear } = list;
  // The approve button is off during loading because the arriving page clears the ticks, and what
  // is ticked by then may no longer match the rows.
  return (
    <div className={styles.bulk}>
      <Button
        variant="contained"
        color="secondary"
        disabled={!selected.size || list.table.isLoading}
        onClick={() => void approveSelected()}
      >
        Approve {selected.size} Items
      </Button>
      <span className={styles.rate}>
        At Rating {bulkRating}
        <RatingContainer
          rating={bulkRating}
          ratingScale={5}
          ratingColors={RATING_COLORS}
          updateRatingFn={({ newRating }) => rate(newRating)}
        />
      </span>
      {selected.size > 0 && <Link onClick={clear}>Clear All</Link>}
    </div>
  );
});

/**
 * Takes seconds since 1970. A missing date gives an empty cell, while 0 would count as a real
 * date.
 */
const ago = (seconds?: number) => (seconds === undefined ? "" : dayjs.unix(seconds).fromNow());

/**
 * Stands apart because both sets of columns end with it.
 */
const subject: Column<Submission> = {
  title: "Subject",
  draw: ({ display_keywords }) => display_keywords?.objects.join(", "),
};

/**
 * The date column is handed in because it sits in the middle of the shared ones: the queue shows
 * when a row was submitted, the decided lists when it was reviewed.
 */
const columnsOf = ({ open }: SubmissionList, date: Column<Submission>): Column<Submission>[] => [
  {
    title: "Preview",
    // A row without a preview item or without its image key gets an empty cell instead of a broken
    // image.
    draw: ({ preview_item }) =>
      preview_item?.main_image_resize_key && (
        <img
          src={getAdjustedImageUrl(preview_item.main_image_resize_key, 160, 120, true)}
          alt=""
          loading="lazy"
          className={styles.thumbnail}
        />
      ),
  },
  {
    title: "Activity Name",
    draw: (submission) => (
      <ButtonBase dir="auto" className={styles.name} onClick={() => open(submission)}>
        {submission.name}
      </ButtonBase>
    ),
  },
  date,
  {
    title: "# Saves",
    align: "right",
    draw: ({ duplicate_prompts_approximate_count: saves }) => saves,
  },
  {
    title: "Author Name",
    // The id is encoded together with its "pub." prefix, so a character such as & or # in it can't
    // end the profile parameter early.
    draw: ({ author }) =>
      author && (
        <Link
          target="_blank"
          href={`#/activities/library?profile=${encodeURIComponent(`pub.${author.person_id}`)}`}
        >
          <span dir="auto">{author.display_name}</span>
        </Link>
      ),
  },
  { title: "Author Email", draw: ({ author }) => author?.email },
];

/**
 * The tick is drawn as a component, not read from the list here, so that its look at the selection
 * is tracked in its own observer.
 */
const queueColumns = (list: SubmissionList): Column<Submission>[] => [
  { title: "Approve", draw: (submission) => <Tick list={list} submission={submission} /> },
  ...columnsOf(list, {
    title: "Submission Date",
    draw: ({ submission_date }) => ago(submission_date),
  }),
  subject,
];

/**
 * Reads by id but passes the whole submission on, because the list stores the version beside the
 * id.
 */
const Tick = observer(function Tick({ list, submission }: { list: SubmissionList; submission: Submission }) {
  return (
    <Checkbox
      label={<span className={styles.unseen}>Approve {submission.name}</span>}
      className={styles.tick}
      checked={list.selected.has(submission.prompt_id)}
      onChange={(_, isSelected) => list.select(submission, isSelected)}
    />
  );
});

const decidedColumns = (list: SubmissionList): Column<Submission>[] => [
  ...columnsOf(list, {
    title: "Publish Date",
    draw: ({ submission_review_date }) => ago(submission_review_date),
  }),
  {
    title: "Rating",
    // A submission without a rating is drawn with rating 0.
    draw: ({ submission_review_rating = 0 }) => <Stars rating={submission_review_rating} />,
  },
  {
    title: "Reviewer",
    draw: ({ submission_reviewer: reviewer }) =>
      reviewer && (
        <>
          {reviewer.email}
          <small className={styles.id}>{reviewer.person_id}</small>
        </>
      ),
  },
  subject,
];
