/*
 * Holds the state of a dialog that shares an activity with school and district libraries, or
 * offers it to the community's. Loading info fills choice through #take. openList copies one part
 * of choice into ticked, and takeTicked writes it back. From this state deed picks the one action
 * that fits. Its request ends in #take again, which sets a new starting point for holdsWork. The
 * lists of subjects and libraries need info to be loaded, since what is ticked is matched against
 * it.
 */
import { computed, observable, observableRef, runInAction } from "mobx";
import { accountSession } from "../../console/account/account_session";
import { hasDistrictActivityLibrary } from "../../console/account/districts";
import { orTell } from "../../console/alerts/or_tell";
import { activities } from "../../console/data/activities";
import { PagedModel } from "../../console/paged_dialog/paged_model";
import { post } from "../../core/api/request";
import { accountStore } from "../../core/account/account_store";
import type { RecordList } from "../../core/records/account";
import type { Activity, LibraryOfSchool } from "../../core/records/activity";
import { Loaded } from "../../core/store/loaded";
import { ask, tell, withSpinner } from "../../design/dialogs/ask";
import type { OpenDialog } from "../../design/dialogs/open_dialog";
import { t } from "../../strings";
import { changeActivity, getActivityLibraryInfo, removeActivityFromOrg } from "../library_requests";
import { describeGrades } from "./grade_texts";

export type PublishingPage = "overview" | "grades" | "subjects" | "libraries";

export interface PublishingInputs {
  activity: Activity;
  /** The libraries of the teacher's schools, or the one of everybody. */
  place: "schools" | "community";
}

/**
 * Subjects are kept by keyword, schools and districts by object_id. The names to show are looked
 * up in info.
 */
interface Choice {
  grades: readonly string[];
  subjects: readonly string[];
  schools: readonly string[];
  districts: readonly string[];
}

/** What the one button does. */
interface PublishingDeed {
  words: string;
  isDanger?: boolean;
  /**
   * Called as a method of the deed, so the functions given here are arrow functions, which keep
   * the model as their this.
   */
  run: () => Promise<void>;
}

const NOBODY_ELSE = "No other teachers will be able to find it and use it";

/** Puts an activity into libraries beyond the teacher's own. Closes with the activity as it is then. */
export class Publishing extends PagedModel<PublishingPage, Activity> {
  @observableRef accessor activity: Activity;
  @observableRef accessor choice: Choice = { grades: [], subjects: [], schools: [], districts: [] };
  readonly isForSchools: boolean;
  readonly hasDistrict = hasDistrictActivityLibrary();
  readonly info = new Loaded(
    async () => {
      const info = await getActivityLibraryInfo();
      const { orgs, districts } = info.orgs_and_districts;
      // The lists are handed over because info.value can't hold them yet: this loader is still to
      // return them. With the defaults of #take a first load would find no school to preselect.
      runInAction(() => this.#take(this.activity, orgs.objects, this.#offered(districts)));
      return info;
    },
    { whenNeeded: true },
  );
  /** On the list that is open. */
  readonly ticked = observable.set<string>();
  /**
   * Reads choice, so it has to stand after that field. Until info has loaded both are empty, and
   * nothing counts as work.
   */
  #original = describe(this.choice);

  constructor(dialog: OpenDialog<Activity>, { activity, place }: PublishingInputs) {
    super(dialog, "overview");
    this.activity = activity;
    this.isForSchools = place === "schools";
  }

  /** Schools that somebody else chose, and that aren't listed here, stay chosen. */
  #take(activity: Activity, schools = this.schools, districts = this.districts): void {
    // isShared reads this field, so it is set before the choice is built. With the old activity
    // still there, a withdrawn one would count as shared and its only school wouldn't be chosen
    // again.
    this.activity = activity;
    const { grade_levels, display_keywords, orgs_shared_with = [], districts_shared_with = [] } = activity;
    // Where there is only one library, nobody has to choose it.
    const only = schools.length === 1 && !districts.length ? [schools[0]!.object_id] : [];
    // A new object each time: choice is observed by reference, so changing it in place would
    // redraw nothing.
    this.choice = {
      grades: grade_levels ?? [],
      subjects: display_keywords?.objects ?? [],
      schools: this.isShared ? orgs_shared_with : only,
      districts: this.isShared ? districts_shared_with : [],
    };
    // From here on holdsWork compares with what the service knows, a preselected school included.
    // That one alone raises no question on leaving.
    this.#original = describe(this.choice);
  }

  /**
   * Compares content, not steps: ticking grade 3 and unticking it again leaves no work.
   */
  override get holdsWork(): boolean {
    return describe(this.choice) !== this.#original;
  }

  override leave(): void {
    void this.#leave();
  }

  /** Whoever has opened it hears what has become of the activity. */
  async #leave(): Promise<void> {
    // While something is under way the dialog decides about leaving. Closing here would hand over
    // the activity as it was before the reply.
    if (this.isBusy) await this.dialog.leave();
    else if (await this.mayDropPage()) this.dialog.close(this.activity);
  }

  /**
   * An activity without audiences counts as not shared. This decides whether its own libraries are
   * taken over in #take and which deed is offered.
   */
  get isShared(): boolean {
    return this.activity.library_audiences?.objects.includes("org") ?? false;
  }

  /** The community's editors judge it as it was offered, or have done so. */
  get isContributed(): boolean {
    const status = this.activity.community_submission_status;
    // Any other status, or none, lets the activity be offered. In the dialog for schools this is
    // false whatever the status.
    return !this.isForSchools && (status === "approved" || status === "waiting_for_approval");
  }

  /* What is chosen, in words */

  get gradesText(): string {
    return describeGrades(this.choice.grades);
  }

  get subjectsText(): string {
    const subjects = this.info.value?.subjects.objects ?? [];
    // The names come in the order of the service's list. Chosen keywords that it doesn't hold
    // aren't named, but they stay chosen.
    const names = subjects.filter(({ keyword }) => this.choice.subjects.includes(keyword));
    return shorten(names.map(({ display_name }) => display_name));
  }

  get schools(): readonly LibraryOfSchool[] {
    return this.info.value?.orgs_and_districts.orgs.objects ?? [];
  }

  /**
   * Empty until info has loaded, like schools, so texts can be read from the start.
   */
  get districts(): readonly LibraryOfSchool[] {
    return this.#offered(this.info.value?.orgs_and_districts.districts);
  }

  /** A district may have no library of its own. */
  #offered(districts?: RecordList<LibraryOfSchool>): readonly LibraryOfSchool[] {
    return this.hasDistrict ? (districts?.objects ?? []) : [];
  }

  get librariesText(): string {
    const { schools, districts } = this.choice;
    // Districts stand before schools, which matters because the text shows only the first few
    // names.
    const chosen = [
      ...this.districts.filter(({ object_id }) => districts.includes(object_id)),
      ...this.schools.filter(({ object_id }) => schools.includes(object_id)),
    ];
    return shorten(chosen.map(({ display_name }) => display_name));
  }

  get hasOneSchool(): boolean {
    const { adminOrgSummaryList } = accountStore;
    return !this.hasDistrict && adminOrgSummaryList.length + accountSession.teachesOrgs.length === 1;
  }

  /* The lists */

  readonly openList = async (page: Exclude<PublishingPage, "overview">): Promise<void> => {
    const { grades, subjects, schools, districts } = this.choice;
    // Asked only for grades and subjects. Choosing other libraries opens the list without a
    // question.
    const needsApproval = this.isForSchools && this.activity.community_submission_status === "approved";
    if (page !== "libraries" && needsApproval) {
      const mayGoOn = await ask({
        title: "Edit Community Library Activity?",
        message:
          "This activity is shared to the Community Library. If you edit this activity, it will need to be re-approved by the Kivora Editorial Team before it shows up again in the Community Library.",
      });
      if (!mayGoOn) return;
    }
    // Replaces what an earlier list left behind. Districts and schools share one set here;
    // takeTicked parts them again by the lists they come from.
    this.ticked.replace({ grades, subjects, libraries: [...districts, ...schools] }[page]);
    this.open(page);
  };

  readonly closeList = (): void => this.returnTo("overview");

  /**
   * Writes the open list back into choice. With a, b, c listed, x and b chosen before and only c
   * ticked, the result is c, x: b was unticked, while x isn't listed and so couldn't be.
   */
  readonly takeTicked = (): void => {
    const { ticked, page, choice, schools, districts } = this;
    const isTicked = (id: string) => ticked.has(id);
    /** In the order of the list; what it doesn't show stays. */
    const from = (listed: readonly string[], before: readonly string[]) => [
      ...listed.filter(isTicked),
      ...before.filter((id) => !listed.includes(id)),
    ];
    const idsOf = (libraries: readonly LibraryOfSchool[]) => libraries.map(({ object_id }) => object_id);
    runInAction(() => {
      if (page === "grades") {
        // Numbered grades come first, by value and not as text, so 10 follows 9. The others keep
        // the order in which they were ticked: K, 3, 1 becomes 1, 3, K.
        const numbers = [...ticked]
          .filter((grade) => Number(grade))
          .toSorted((one, other) => Number(one) - Number(other));
        this.choice = { ...choice, grades: [...numbers, ...[...ticked].filter((grade) => !Number(grade))] };
      } else if (page === "subjects") {
        // Relies on info being there; the list of subjects can't be taken before it has loaded.
        const listed = this.info.value!.subjects.objects.map(({ keyword }) => keyword);
        this.choice = { ...choice, subjects: from(listed, choice.subjects) };
      } else {
        this.choice = {
          ...choice,
          schools: from(idsOf(schools), choice.schools),
          districts: from(idsOf(districts), choice.districts),
        };
      }
    });
    // Comes last, because the page that is open decides above which part of choice is written.
    this.closeList();
  };

  /* The deed */

  @computed get deed(): PublishingDeed {
    // Follows what it reads: after each reply or change of choice the button gets other words and
    // another action. For the community a change of grades or subjects makes no difference to it.
    if (!this.isForSchools) {
      return this.isContributed
        ? { words: "Remove from Community Library", isDanger: true, run: this.#leaveCommunity }
        : { words: "Contribute Activity!", run: this.#contribute };
    }
    if (!this.isShared) return { words: "Share", run: () => this.#share("submitted") };
    // Changes are offered for saving first; only an unchanged activity can be removed. After a
    // successful update #take makes holdsWork false, and the button leads to removal again.
    return this.holdsWork
      ? { words: "Update Activity", run: () => this.#share("updated") }
      : { words: "Remove", isDanger: true, run: this.#leaveSchools };
  }

  /** Answers whether it worked; the person has been told if it didn't. */
  async #change(request: () => Promise<Activity>): Promise<boolean> {
    // A failed request gives undefined. Activity and choice then stay as they were, so the person
    // can try again.
    const changed = await this.once(() => orTell(withSpinner(undefined, request())));
    if (changed) runInAction(() => this.#take(changed));
    return changed !== undefined;
  }

  async #share(outcome: "submitted" | "updated"): Promise<void> {
    const { grades, subjects, schools, districts } = this.choice;
    // Grades and subjects may be empty, but without any library nothing is sent, and the dialog
    // stays as it is.
    if (!schools.length && !districts.length) {
      const [library, owners] = this.hasDistrict
        ? ["School or District Library", "schools or districts"]
        : ["School Library", "schools"];
      void tell({
        title: `Activity must be shared to a ${library}.`,
        message: `You must share your activity with at least one of your ${owners}.`,
      });
      return;
    }
    // Lists travel as one text each: the grades 1 and K go as "1,K", an empty list as an empty
    // text. Districts are sent even when empty, so that the last one can be taken away.
    const isShared = await this.#change(() =>
      changeActivity("/api/prompt/add_to_school_library", {
        prompt_id: this.activity.prompt_id,
        grade_levels: grades.join(","),
        subjects: subjects.join(","),
        orgs_shared_with: schools.join(","),
        districts_shared_with: districts.join(","),
      }),
    );
    // The outcome is fixed when the deed is chosen. By now the activity is shared in both cases,
    // so its state couldn't tell a first share from an update.
    if (isShared) await tell({ title: `Your activity has been ${outcome}.` });
  }

  readonly #leaveSchools = async (): Promise<void> => {
    const [title, message, place] = this.hasDistrict
      ? [
          "Remove Activity from School and District Libraries?",
          "your School and District Libraries",
          "your School and District Libraries.",
        ]
      : ["Remove Activity from the School Library?", "the School Library", "your School Library"];
    const question = `Are you sure you want to remove this activity from ${message}? ${NOBODY_ELSE}`;
    // Nothing has been sent up to here, so declining leaves everything as it was.
    if (!(await ask({ title, message: question, ok: "Remove", tone: "DANGER" }))) return;
    if (await this.#change(() => removeActivityFromOrg(this.activity.prompt_id))) {
      await tell({ title: `Your activity has been removed from ${place}` });
    }
  };

  /**
   * Doesn't go through #change, because this reply wraps the activity and brings the words of the
   * closing message with it.
   */
  readonly #contribute = async (): Promise<void> => {
    const { grades, subjects } = this.choice;
    const request = () =>
      post<{ prompt: Activity; success_title: string; success_message: string }>(
        "/api/prompt/library_v2/submission/submit_prompt",
        {
          prompt_id: this.activity.prompt_id,
          grade_levels: grades.join(","),
          subjects: subjects.join(","),
        },
      );
    const reply = await this.once(() => orTell(withSpinner(undefined, request())));
    if (!reply) return;
    // Done before the message, so the button behind it already fits the new status.
    runInAction(() => this.#take(activities.take(reply.prompt)));
    await tell({ title: reply.success_title, message: reply.success_message });
  };

  readonly #leaveCommunity = async (): Promise<void> => {
    const isSure = await ask({
      title: "Remove Activity from Library?",
      message: `Are you sure you want to remove this activity from the Community Library? ${NOBODY_ELSE}`,
      ok: "Remove",
      tone: "DANGER",
    });
    const path = "/api/prompt/library_v2/submission/remove_prompt";
    // No message follows here; the changed button shows that it worked.
    if (isSure) await this.#change(() => changeActivity(path, { prompt_id: this.activity.prompt_id }));
  };
}

/**
 * An empty list gives an empty text without asking the translation. Longer ones are cut after at
 * most three names.
 */
const shorten = (list: string[]) => (list.length ? t("common:truncatedList", { list, max: 3 }) : "");

/** The lists have orders of their own, which change nothing. */
const describe = ({ grades, subjects, schools, districts }: Choice) =>
  JSON.stringify([grades, subjects, schools, districts].map((chosen) => chosen.toSorted()));
