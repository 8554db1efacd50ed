import type { Dayjs } from "dayjs";
import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { askWhoseStays } from "../../console/alerts/ask_whose_stays";
import { orTell, tellError } from "../../console/alerts/or_tell";
import { creationLimits } from "../../console/constants/creation_limits";
import { canRecordOrTell } from "../../console/device/can_record";
import { router } from "../../console/router/console_router";
import { watchPlace } from "../../console/router/watch_place";
import { getActivityById } from "../../console/data/activities";
import { BackendError, HttpError } from "../../core/api/api_error";
import { post } from "../../core/api/request";
import type { Activity } from "../../core/records/activity";
import { meaningOf } from "../../core/records/activity_states";
import { CHOSEN_LISTS, longestWords, WORD_FIELDS, type WordField } from "../../core/records/activity_fields";
import type { ItemRecord } from "../../core/records/item";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { ask, tell, withSpinner } from "../../design/dialogs/ask";
import {
  formatItemResponse,
  loadItemForEditing,
  type findAttachedPost,
  type ItemEditorData,
} from "../../journal";
import type { AudioVars } from "../../media";
import { dayjs } from "../../strings";
import { ClassAssignment, skillsOf } from "../assigning/class_assignment";
import { inWords } from "../card/card_texts";
import { libraryFrame } from "../library/frame";
import { unbookmarkActivity } from "../library_requests";
import { EDITABLE, saveActivity, type EditedActivity } from "../requests";
import { compareVersions, FIELDS, readable, writtenIn, type Written } from "./written_fields";

/** A post that belongs to an activity: shown as an example, or answered on top of it. */
export type AttachmentKind = "example" | "template";

/** A post that is being made or changed for the activity. */
interface Attaching {
  kind: AttachmentKind;
  /** Nothing for a new one. */
  stored?: ItemEditorData;
  /** What was kept when its making was interrupted. */
  unfinished?: AttachedPost;
}

type AttachedPost = Awaited<ReturnType<typeof findAttachedPost>>;

const ATTACHED = {
  example: { id: "example_item_id", item: "example_item" },
  template: { id: "template_item_id", item: "template_item" },
} as const;

/** Whom it is for and where it is filed; `start` in seconds since 1970. */
type Chosen = Pick<ClassAssignment, "students" | "folders" | "skills"> & { start: number | null };

/** What isn't saved yet of an activity. All else is as others have left it. */
export interface UnfinishedActivity {
  /** The stored activity that it changes, or was copied of; nothing for a new one. */
  about?: string;
  /** How it reads as a whole: its activity may be gone when somebody goes on. */
  words: Partial<Pick<EditedActivity, WordField>>;
  /** When it was kept, in milliseconds since 1970. */
  timestamp: number;
  activity: EditedActivity;
  /** What it began with. */
  former: Partial<Written>;
  chosen: Partial<Chosen>;
  added: readonly string[];
  removed: readonly string[];
  /** The post that was being made for it, which is kept by itself. */
  attaching?: AttachmentKind;
}

/** With what belongs to it. */
const MADE_HERE: readonly (keyof EditedActivity)[] = [
  ...FIELDS,
  ...(["example_item", "template_item", "preview_item"] as const),
  ...(["audioFile", "audio_duration", "audio_format"] as const),
];

const idsOf = (list: EditedActivity[(typeof CHOSEN_LISTS)[number]]): readonly string[] =>
  typeof list === "string" ? list.split(",").filter(Boolean) : (list?.objects ?? []);

export interface ActivityFormInputs {
  activity: EditedActivity;
  /** Whose students, folders and skills are offered. */
  classId?: string;
  orgId?: string;
  /** The activity stands in a class's feed: its students, folders and date are chosen, too. */
  isInClass?: boolean;
  longestInstructions?: number;
  /** The address leads to the editor itself, so the browser's way back leaves it. */
  hasAddress?: boolean;
  /** Not called for those who have gone on while a slow line took it: they stay where they are. */
  onSaved: (activity: Activity) => void;
  onBack: () => void;
}

/** An activity while a teacher writes it. Everything is changed on a copy, until the service has it. */
export class ActivityForm {
  readonly activity: EditedActivity;
  readonly limits: Readonly<Record<WordField, number>>;
  /** A new recording. */
  readonly voice: AudioVars = observable({});
  @observable accessor isAddingVoice = false;
  readonly saving = new OneAtATime();
  @observableRef accessor attaching: Attaching | undefined;
  /** Its students, folders, skills and start; without a class only the skills count. */
  readonly choice: ClassAssignment;
  /** Posts that nothing refers to once the activity is saved, or given up. */
  readonly #removed = new Set<string>();
  readonly #added = new Set<string>();
  /** As it was when its writing began, or was sent. */
  #stored: EditedActivity;
  #former: Written;
  #chosen: Chosen;
  #isOnShow = false;
  /** Another one may only stand in their own library. */
  #isClassLost = false;
  /** It is saved, or given up. */
  isOver = false;
  /** Nobody wants what isn't sent yet. */
  isGivenUp = false;
  /** Names what is begun here, until then. */
  id: string = crypto.randomUUID();
  /** What is kept knows under which key it is sent. */
  nameSending?: () => Promise<string>;

  constructor(readonly inputs: ActivityFormInputs) {
    this.activity = observable({ ...inputs.activity }, {}, { deep: false });
    const limits = longestWords(creationLimits);
    this.limits = { ...limits, text: inputs.longestInstructions ?? limits.text };
    this.choice = choiceOf(inputs);
    this.#former = writtenIn(inputs.activity);
    this.#chosen = this.#chosenNow;
    this.#stored = this.#fields();
    reaction(
      () => this.voice.audioFile,
      (file) => file && this.#takeVoice(file),
    );
  }

  get #chosenNow(): Chosen {
    const { students, folders, skills, start } = this.choice;
    return { students, folders, skills, start: start?.unix() ?? null };
  }

  /** All that a teacher can change here. */
  @computed get content(): string {
    return JSON.stringify([writtenIn(this.activity), this.#chosenNow]);
  }

  get isChanged(): boolean {
    const isRecording = this.voice.recordingAudio || this.voice.loadingAudio;
    const before = JSON.stringify([this.#former, this.#chosen]);
    return isRecording || this.#added.size > 0 || this.content !== before;
  }

  get unfinished(): UnfinishedActivity {
    const { activity } = this;
    const opened = this.#stored;
    // Of one that has gone nothing will be there to begin with.
    const isSame = activity.prompt_id === opened.prompt_id;
    const isChanged = (field: keyof EditedActivity) => !isSame || activity[field] !== opened[field];
    const pick = (fields: readonly (keyof EditedActivity)[], from: object) =>
      Object.fromEntries(fields.filter(isChanged).map((field) => [field, from[field as keyof object]]));
    return {
      about: this.about,
      words: Object.fromEntries(WORD_FIELDS.map((field) => [field, activity[field]])),
      timestamp: Date.now(),
      activity: pick(MADE_HERE, activity),
      former: pick(FIELDS, this.#former),
      chosen: differences(this.#chosenNow, this.#chosen),
      added: [...this.#added],
      removed: [...this.#removed],
      attaching: this.attaching?.kind,
    };
  }

  /** What its writing will be offered with again: a copy that was never saved can't be opened a second time. */
  get about(): string | undefined {
    const { prompt_id, state, copy_of } = this.activity;
    return prompt_id && state === "new" ? copy_of : prompt_id;
  }

  /** Of the posts that are made for it. */
  get madeFor(): string {
    return `activity ${this.id}`;
  }

  restore({ activity, former, chosen, added, removed }: UnfinishedActivity): void {
    const { audioFile } = activity;
    const { start, ...others } = chosen;
    runInAction(() => {
      Object.assign(this.activity, activity);
      // The address of a recording ended with its page.
      if (audioFile) this.activity.audio_instructions_url = URL.createObjectURL(audioFile);
      Object.assign(this.choice, others);
      if (start !== undefined) this.choice.start = start === null ? undefined : dayjs.unix(start);
    });
    // A colleague may have changed it since: that is seen when it is saved.
    this.#former = { ...this.#former, ...former };
    for (const id of added) this.#added.add(id);
    for (const id of removed) this.#removed.add(id);
  }

  @computed get canSave(): boolean {
    const isRecording = this.voice.recordingAudio || this.voice.loadingAudio;
    return Boolean(this.activity.name?.trim()) && !isRecording && !this.saving.isBusy;
  }

  /** It waits for a day that has been taken away: its students get it with the next saving. */
  get isGivenOutNow(): boolean {
    return this.activity.state === "scheduled" && !this.choice.start;
  }

  /* Words */

  /** What was stored longer stays whole, and may be shortened step by step. */
  write(field: WordField, text: string): void {
    const longest = this.limits[field];
    const isGrowing = text.length > (this.activity[field]?.length ?? 0);
    // Fields that take no more than that say so with the last character, others when one is too many.
    const isFull = this.cutsAtLimit(field) ? text.length >= longest : text.length > longest;
    if (isGrowing && isFull) this.#tellFull(field);
    if (isGrowing && text.length > longest) return;
    this.activity[field] = text;
  }

  cutsAtLimit(field: WordField): boolean {
    return field !== "text" || this.inputs.longestInstructions === undefined;
  }

  #tellFull(field: WordField): void {
    const longest = this.limits[field];
    if (field === "name") {
      const message = `An activity's name can only be ${longest} characters long. Please choose a shorter name.`;
      void tell({ title: "Activity Name Too Long", message });
    } else if (field === "text") {
      const message = `An activity's instructions can only be ${longest} characters long. Please shorten the instructions, add audio instructions, or attach an example.`;
      void tell({ title: { i18nKey: "activityLibrary:editActivity.instructionsTooLongTitle" }, message });
    }
  }

  /* Voice */

  readonly leaveVoice = (): void => {
    this.isAddingVoice = false;
  };

  readonly addVoice = (): void => {
    if (mayUse("Adding audio instructions")) this.isAddingVoice = true;
  };

  #takeVoice(audioFile: Blob): void {
    const { audioTimer = 0, audioFormat } = this.voice;
    runInAction(() => {
      Object.assign(this.activity, {
        audioFile,
        audio_duration: audioTimer / 1000,
        audio_format: audioFormat || "mp3",
        audio_instructions_url: URL.createObjectURL(audioFile),
      });
      this.isAddingVoice = false;
    });
  }

  readonly removeVoice = async (): Promise<void> => {
    const isSure = await ask({
      message: "Delete this recording?",
      ok: "Delete",
      tone: "DANGER",
      testId: ":error-alert-ok-button",
      cancelTestId: ":confirm-modal-cancel-button",
    });
    if (!isSure) return;
    runInAction(() => {
      Object.assign(this.activity, {
        audioFile: undefined,
        audio_duration: undefined,
        audio_format: undefined,
        audio_instructions_url: undefined,
      });
    });
  };

  /* Example and template */

  readonly attach = async (kind: AttachmentKind): Promise<void> => {
    const itemId = this.activity[ATTACHED[kind].id];
    if (!mayUse(itemId ? "Editing items" : "Creating items")) return;
    // Nobody would see that it still listens.
    if (this.voice.recordingAudio) this.voice.endRecording?.();
    if (!itemId) {
      this.attaching = { kind };
      return;
    }
    await this.#attachStored(kind, itemId);
  };

  async #attachStored(kind: AttachmentKind, itemId: string, unfinished?: AttachedPost): Promise<void> {
    const reply = await orTell(withSpinner("Loading...", loadItemForEditing(itemId)));
    if (reply) this.attaching = { kind, unfinished, stored: formatItemResponse(reply.item) };
  }

  /** After the page was closed in the middle of it. */
  async goOnAttaching(kind: AttachmentKind, unfinished: NonNullable<AttachedPost>): Promise<void> {
    if (unfinished.itemId) await this.#attachStored(kind, unfinished.itemId, unfinished);
    else this.attaching = { kind, unfinished };
  }

  readonly stopAttaching = (): void => (this.attaching = undefined);

  readonly attached = (item: ItemRecord): void => {
    const { kind } = this.attaching!;
    const formerId = this.activity[ATTACHED[kind].id];
    // A changed one is a post of its own, so that the stored one stays until the activity is saved.
    if (item.item_id !== formerId) {
      if (formerId) this.#removed.add(formerId);
      this.#added.add(item.item_id);
    }
    this.#setPost(kind, item);
    this.stopAttaching();
  };

  readonly detach = async (kind: AttachmentKind): Promise<void> => {
    if (!(await ask({ message: `Delete this ${kind}?`, ok: "Delete", tone: "DANGER" }))) return;
    this.#removed.add(this.activity[ATTACHED[kind].id]!);
    this.#setPost(kind, null);
  };

  #setPost(kind: AttachmentKind, item: ItemRecord | null): void {
    const { id, item: field } = ATTACHED[kind];
    const { activity } = this;
    const isPreview = activity.preview_item?.item_id === (item?.item_id ?? activity[id]);
    runInAction(() => {
      Object.assign(activity, { [id]: item?.item_id ?? null, [field]: item });
      if (isPreview) activity.preview_item = item;
    });
  }

  /* The end */

  readonly save = async (): Promise<void> => {
    if (!this.canSave) return;
    await this.saving.run(async () => {
      let isReady = !this.#hidesFromClass || (await askToHide(this.choice.start!));
      while (isReady && !this.isOver) isReady = await this.#send();
    });
  };

  /** A new start takes an activity that has begun away from the class, also from those who are at it. */
  get #hidesFromClass(): boolean {
    const { start } = this.choice;
    // To a device whose clock is slow, the start that it has had may lie ahead.
    const isNew = start?.unix() !== this.#chosen.start;
    return Boolean(meaningOf(this.activity.state).isOpen && isNew && start?.isAfter(dayjs()));
  }

  /** True when it is over, or can be sent once more. */
  async #send(): Promise<boolean> {
    const isHere = watchPlace();
    const sentAs = await this.nameSending?.();
    const changes = this.#changes();
    const { removed, takeBack } = this.#beginAnew();
    try {
      const saved = await withSpinner("Saving Activity...", saveActivity({ ...changes, sentAs }));
      deletePosts(removed);
      libraryFrame.reload();
      this.isOver = this.isGivenUp || !this.isChanged;
      if (!this.isOver) this.#goOnWith(saved);
      else if (this.#isOnShow && isHere()) this.inputs.onSaved(saved);
      return this.isOver;
    } catch (error) {
      takeBack();
      return this.#takeRefusal(error);
    }
  }

  /** Whoever won't wait for a slow line may write on: what comes from now on is a change of what is on its way. */
  #beginAnew() {
    const [stored, former, chosen] = [this.#stored, this.#former, this.#chosen];
    const [added, removed] = [[...this.#added], [...this.#removed]];
    this.#stored = this.#fields();
    this.#former = writtenIn(this.activity);
    this.#chosen = this.#chosenNow;
    this.#added.clear();
    this.#removed.clear();
    const takeBack = () => {
      [this.#stored, this.#former, this.#chosen] = [stored, former, chosen];
      for (const id of added) this.#added.add(id);
      for (const id of removed) this.#removed.add(id);
    };
    return { removed, takeBack };
  }

  /** It is stored, and its teacher has written on meanwhile. */
  #goOnWith(saved: Activity): void {
    const { prompt_id, class_id, state, audio_instructions_url } = saved;
    const place = { prompt_id, class_id, state };
    const voice = { audio_instructions_url, audioFile: undefined, audio_duration: undefined };
    const isSameVoice = (this.activity.audio_instructions_url ?? "") === this.#former.audio_instructions_url;
    runInAction(() => Object.assign(this.activity, place, isSameVoice && voice));
    Object.assign(this.#stored, place, voice);
    this.#former = writtenIn(saved);
  }

  async #takeRefusal(error: unknown): Promise<boolean> {
    const { errorDict } = error instanceof BackendError ? error : {};
    if (errorDict?.is_overwriting) return this.#joinColleague();
    const hasNoRight = error instanceof HttpError && error.code === 403;
    if (errorDict?.is_deleted || hasNoRight) {
      this.#becomeNew(hasNoRight);
      const message = "What you have written is still here. You can save it as a new activity.";
      void tell({ title: errorDict?.error_title ?? "You can't change this activity any more.", message });
    } else void tellError(error);
    return false;
  }

  /** What a colleague has written since stays, unless the teacher has written there, too, and wants their own. */
  async #joinColleague(): Promise<boolean> {
    const { prompt_id, class_id } = this.activity;
    const current = await orTell(getActivityById(prompt_id!, class_id));
    if (!current) return false;
    const theirs = writtenIn(current);
    const mine = writtenIn(this.activity);
    const { theirsAlone, both } = compareVersions({
      former: this.#former,
      mine,
      theirs,
    });
    const whose = both.length ? await askWhoseStays(both.map((field) => readable(field, theirs))) : "mine";
    if (!whose) return false;
    runInAction(() => {
      for (const field of whose === "theirs" ? [...theirsAlone, ...both] : theirsAlone) {
        const post = Object.values(ATTACHED).find(({ id }) => id === field)?.item;
        Object.assign(this.activity, { [field]: current[field] }, post && { [post]: current[post] });
        if (field === "audio_instructions_url") this.activity.audioFile = undefined;
      }
    });
    this.#former = theirs;
    // They look at it before it is saved.
    return whose === "mine";
  }

  /** It was deleted meanwhile, or isn't theirs to change any more: what they have written can begin another one. */
  #becomeNew(isClassLost: boolean): void {
    this.#isClassLost = isClassLost;
    runInAction(() => {
      for (const kind of ["example", "template"] as const) {
        const { id } = ATTACHED[kind];
        if (!this.#added.has(this.activity[id] ?? "")) this.#setPost(kind, null);
      }
      this.activity.prompt_id = undefined;
    });
    this.#removed.clear();
  }

  /** What nobody touched here stays as a colleague may have changed it, also within lists. */
  #changes(fields = this.#fields()): EditedActivity {
    const former: EditedActivity["former"] = { ...this.#former };
    if (fields.prompt_id) {
      for (const list of CHOSEN_LISTS) former[list] = idsOf(this.#stored[list]).join(",");
      for (const field of EDITABLE) if (isSame(this.#stored[field], fields[field])) delete fields[field];
    }
    return { ...fields, former };
  }

  #fields(): EditedActivity {
    const { activity, choice } = this;
    const { students, folders, skills, start } = choice;
    const hadVoice = this.#former.audio_instructions_url;
    return {
      ...activity,
      ...(this.#isClassLost && { class_id: undefined }),
      skill_ids: skills.join(","),
      ...(hadVoice && !activity.audio_instructions_url && { delete_audio_instructions: true }),
      ...(this.inputs.isInClass && {
        folder_ids: folders.join(","),
        assigned_to_entire_class: students === true,
        assignee_ids: { objects: students === true ? [] : [...students] },
        scheduled_publish_date: start?.unix() ?? null,
        // What was saved for later is given out once it has a date, and never by accident.
        is_draft: Boolean(activity.is_draft) && !start,
      }),
    };
  }

  /** Asks where something would be lost, and clears away what was made for nothing. What is on its way arrives. */
  readonly leave = async (): Promise<void> => {
    const { prompt_id, state } = this.activity;
    const isNew = !prompt_id || state === "new";
    if (this.isChanged) {
      const question = isNew
        ? { title: "Delete New Activity?", ok: "Delete" }
        : { title: "Discard New Changes?", ok: "Discard" };
      if (!(await ask({ ...question, tone: "DANGER" }))) return;
    }
    if (!this.saving.isBusy) {
      const isCopy = prompt_id && isNew;
      if (isCopy && !(await orTell(withSpinner("Deleting...", unbookmarkActivity(prompt_id))))) return;
      this.isOver = true;
    }
    deletePosts(this.#added);
    this.isGivenUp = true;
    this.inputs.onBack();
  };

  /** While it is on show, the browser's own ways out ask the same question. Answers what ends that. */
  guard(): () => void {
    const asking = new OneAtATime();
    this.#isOnShow = true;
    const stop = router.location.addLeaveGuard(({ path, isClosing }) => {
      if (this.isOver || this.isGivenUp || /^\/(logout|login)(\/|$)/.test(path)) return true;
      if (!this.isChanged && (isClosing || this.inputs.hasAddress)) return true;
      // A post that is being made asks for itself.
      if (!isClosing && !this.attaching) void asking.run(this.leave);
      return false;
    });
    return () => {
      stop();
      this.#isOnShow = false;
    };
  }
}

const askToHide = (start: Dayjs) =>
  ask({
    title: `Students won't see it until ${inWords(start.unix())}`,
    message: "What they have begun waits for them until then.",
    ok: "Save",
  });

const isSame = (one: unknown, other: unknown) =>
  JSON.stringify(one ?? null) === JSON.stringify(other ?? null);

function differences<Fields extends object>(now: Fields, before: Fields): Partial<Fields> {
  const isOther = ([name, value]: [string, unknown]) => !isSame(value, before[name as keyof Fields]);
  return Object.fromEntries(Object.entries(now).filter(isOther)) as Partial<Fields>;
}

function choiceOf({ activity, isInClass, classId = "" }: ActivityFormInputs): ClassAssignment {
  const choice = new ClassAssignment(classId);
  const { assigned_to_entire_class, assignee_ids, assignees, tags, publish_date } = activity;
  const chosen = assignee_ids?.objects ?? assignees?.objects.map(({ person_id }) => person_id) ?? [];
  const start = publish_date && dayjs.unix(publish_date);
  runInAction(() => {
    // All whom it was for may have left the class: it is nobody else's then.
    choice.students = assigned_to_entire_class === false ? chosen : true;
    choice.folders = tags?.objects.map(({ tag_id }) => tag_id) ?? [];
    choice.skills = skillsOf(activity);
    if (isInClass && start && start.isAfter(dayjs())) choice.start = start;
  });
  return choice;
}

function mayUse(feature: string): boolean {
  const message = `${feature} is not supported on the mobile website. Please download the Kivora app instead.`;
  return canRecordOrTell(message, message);
}

/** Nobody sees them any more, so nobody needs to hear when one stays behind. */
export function deletePosts(itemIds: Iterable<string>): void {
  for (const item_id of itemIds) void post("/api/item/delete", { item_id }).catch(() => {});
}
