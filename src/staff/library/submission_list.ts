/*
 * Holds the state behind one list of submissions: a paged table, the ticked rows and the rating
 * for approving them together. When a page arrives, the table's fetch function drops the ticks, so
 * they belong to the page on show. Approving posts the ticked ids and then reloads the table.
 * Opening a row hands the shown rows to the review dialog, with a callback that works out what the
 * dialog goes on with.
 */
import { observable, runInAction } from "mobx";
import { ADMIN_TABLE_PAGE_SIZE } from "../../console/constants/school_tables";
import { PagedTable } from "../../console/elements/paged_table";
import { orTell } from "../../console/alerts/or_tell";
import { alertThat } from "../../console/alerts/browser_dialogs";
import { get, post } from "../../core/api/request";
import type { BulkApproval, Submission, SubmissionPage } from "../../core/records/library_approval";
import { withSpinner } from "../../design/dialogs/ask";
import { openReview } from "./dialogs";

export type SubmissionView = "queue" | "approved" | "rejected";

const ROOT = "/api/admin/prompt_library";
const FILTERS = ["grade_level", "rating", "include_test_prompts", "query", "reviewer_person_id", "subject"];
const USUAL_RATING = 3;

/** One of the lists of what teachers have offered, with the rows that are ticked in the queue. */
export class SubmissionList {
  /** What is to be approved at once, as it was seen: the version by the id. */
  readonly selected = observable.map<string, number>();
  @observable accessor bulkRating = USUAL_RATING;

  readonly table = new PagedTable<Submission>(
    { page: 1, count: ADMIN_TABLE_PAGE_SIZE, sortField: "submission_date", sortDirection: "asc" },
    async ({ page, count }, filters) => {
      // Pages count from 1 while the request wants an offset: with 20 rows a page, page 3 starts
      // at 40. The queue and approved views share a path and differ by library_audience.
      const { prompts, total_prompts_count } = await get<SubmissionPage>(
        `${ROOT}/${this.view === "rejected" ? "rejected" : "approval/queue"}`,
        {
          ...filters,
          start: (page - 1) * count,
          limit: count,
          library_audience: this.view === "queue" ? undefined : "community_prod_v2",
        },
      );
      // Reached once the page is there, so a request that throws leaves the ticks alone.
      this.clear();
      return { rows: prompts.objects, total: total_prompts_count };
    },
    FILTERS,
  );

  constructor(readonly view: SubmissionView) {}

  select({ prompt_id, version }: Submission, isSelected: boolean): void {
    runInAction(() => {
      if (isSelected) this.selected.set(prompt_id, version);
      else this.selected.delete(prompt_id);
    });
  }

  readonly rate = (rating: number): void => runInAction(() => void (this.bulkRating = rating));

  readonly clear = (): void =>
    runInAction(() => {
      this.selected.clear();
      this.bulkRating = USUAL_RATING;
    });

  readonly approveSelected = async (): Promise<void> => {
    // The map turns into one JSON object of versions by id, such as {"p1":3}.
    const request = post<BulkApproval>(`${ROOT}/approval/bulk_approve_prompts`, {
      item_approval_info: JSON.stringify(Object.fromEntries(this.selected)),
      bulk_rating: this.bulkRating,
    });
    const reply = await orTell(withSpinner("Approving…", request));
    // Without a reply the ticks stay, and the same approval can be tried again.
    if (!reply) return;
    if (reply.errors.length) {
      const lines = reply.errors.map(({ prompt_info: { prompt_title, prompt_id } }) => {
        return `\r\n${prompt_title}, ${prompt_id}`;
      });
      alertThat(`The following prompts have errors and were not approved: ${lines.join("")}`);
    }
    // Runs after partial errors too, and the fetch then unticks the prompts that failed as well.
    void this.table.reload();
  };

  /** One after the other, beginning with the pressed one. */
  readonly open = (submission: Submission): void => {
    // indexOf compares by identity, so the submission has to be the very object from the shown
    // rows.
    const submissions = this.table.shown?.rows ?? [];
    openReview({ submissions, index: submissions.indexOf(submission), afterDecision: this.#afterDecision });
  };

  /** What is shown next. In the queue the next one moves up; the other lists keep what was decided, if it fits there. */
  readonly #afterDecision = async (
    decided: Submission,
    shown: readonly Submission[],
  ): Promise<readonly Submission[]> => {
    // Started for every view, but awaited just where the new rows are needed for the answer.
    const reloaded = this.table.reload();
    if (this.view === "queue") return shown.filter((one) => one !== decided);
    await reloaded;
    return this.table.shown?.rows ?? [];
  };
}
