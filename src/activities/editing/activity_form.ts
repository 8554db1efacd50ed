import { computed, observable, observableRef, reaction, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { OBJECT_CREATION_LIMITS } from "../../console/constants/creation_limits";
import { canRecordOrTell } from "../../console/device/can_record";
import { router } from "../../console/router/console_router";
import { post } from "../../core/api/request";
import type { ItemRecord } from "../../core/records/item";
import { ask, tell, withSpinner } from "../../design/dialogs/ask";
import { formatItemResponse, loadItemForEditing, type ItemEditorData } from "../../journal";
import type { AudioVars } from "../../media";
import { dayjs } from "../../strings";
import { ClassChoice, skillsOf } from "../assigning/class_choice";
import { unbookmarkPrompt } from "../library_requests";
import type { EditedActivity } from "../requests";

/** A post that belongs to an activity: shown as an example, or answered on top of it. */
export type AttachmentKind = "example" | "template";

/** A post that is being made or changed for the activity. */
interface Attaching {
  kind: AttachmentKind;
  /** Nothing for a new one. */
  stored?: ItemEditorData;
}

type WordField = "name" | "text" | "teacher_notes";

const FIELDS = {
  example: { id: "example_item_id", item: "example_item" },
  template: { id: "template_item_id", item: "template_item" },
} as const;

/** What isn't saved yet of an activity. */
export interface UnfinishedActivity {
  activity: EditedActivity;
  choice: Pick<ClassChoice, "students" | "folders" | "skills">;
  /** Seconds since 1970. */
  start?: number;
  added: readonly string[];
  removed: readonly string[];
}

const WRITTEN = [
  ...["name", "text", "teacher_notes", "example_item_id", "example_item", "template_item_id"],
  ...[
    "template_item",
    "preview_item",
    "audio_instructions_url",
    "audioFile",
    "audio_duration",
    "audio_format",
  ],
] as (keyof EditedActivity)[];

/** What colleagues may change at the same time. */
const SHARED = [
  ...["name", "text", "teacher_notes", "example_item_id", "template_item_id"],
  ...["skill_ids", "folder_ids", "assigned_to_entire_class", "assignee_ids", "scheduled_publish_date"],
  ...["grade_levels", "display_keywords"],
] as (keyof EditedActivity)[];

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
  /** Rejects when that failed, after it has told. Then the form stays, with all that was typed. */
  onSave: (activity: EditedActivity) => Promise<unknown>;
  onBack: () => void;
}

/** An activity while a teacher writes it. Everything is changed on a copy, until the service has it. */
export class ActivityForm {
  readonly activity: EditedActivity;
  readonly limits: Readonly<Record<WordField, number>>;
  /** A new recording. */
  readonly voice: AudioVars = observable({});
  @observable accessor isAddingVoice = false;
  @observable accessor isSaving = false;
  @observableRef accessor attaching: Attaching | undefined;
  /** Its students, folders, skills and start; without a class only the skills count. */
  readonly choice: ClassChoice;
  /** Posts that nothing refers to once the activity is saved, or given up. */
  readonly #removed = new Set<string>();
  readonly #added = new Set<string>();
  readonly #original: string;
  readonly #stored: EditedActivity;
  #isTried = false;
  /** It is saved, or given up. */
  isOver = false;

  constructor(readonly inputs: ActivityFormInputs) {
    const { PROMPT_NAME_CHAR_LIMIT, PROMPT_TEXT_CHAR_LIMIT, PROMPT_TEACHER_NOTES_CHAR_LIMIT } =
      OBJECT_CREATION_LIMITS;
    this.activity = observable({ ...inputs.activity }, {}, { deep: false });
    this.limits = {
      name: PROMPT_NAME_CHAR_LIMIT,
      text: inputs.longestInstructions ?? PROMPT_TEXT_CHAR_LIMIT,
      teacher_notes: PROMPT_TEACHER_NOTES_CHAR_LIMIT,
    };
    this.choice = choiceOf(inputs);
    this.#original = this.content;
    this.#stored = this.#fields();
    reaction(
      () => this.voice.audioFile,
      (file) => file && this.#takeVoice(file),
    );
  }

  /** All that a teacher can change here. */
  @computed get content(): string {
    const { name, text, teacher_notes, example_item_id, template_item_id, audio_instructions_url } =
      this.activity;
    const { students, folders, skills, start } = this.choice;
    return JSON.stringify([
      ...[name, text, teacher_notes, example_item_id, template_item_id, audio_instructions_url],
      ...[students, folders, skills, start?.unix()],
    ]);
  }

  get isChanged(): boolean {
    return this.#added.size > 0 || this.content !== this.#original;
  }

  get unfinished(): UnfinishedActivity {
    const { students, folders, skills, start } = this.choice;
    return {
      activity: Object.fromEntries(WRITTEN.map((field) => [field, this.activity[field]])),
      choice: { students, folders, skills },
      start: start?.unix(),
      added: [...this.#added],
      removed: [...this.#removed],
    };
  }

  restore({ activity, choice, start, added, removed }: UnfinishedActivity): void {
    const { audioFile } = activity;
    runInAction(() => {
      Object.assign(this.activity, activity);
      // The address of a recording ended with its page.
      if (audioFile) this.activity.audio_instructions_url = URL.createObjectURL(audioFile);
      Object.assign(this.choice, choice, { start: start && dayjs.unix(start) });
    });
    for (const id of added) this.#added.add(id);
    for (const id of removed) this.#removed.add(id);
  }

  @computed get canSave(): boolean {
    const isRecording = this.voice.recordingAudio || this.voice.loadingAudio;
    return Boolean(this.activity.name?.trim()) && !isRecording && !this.isSaving;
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
    runInAction(() => (this.activity[field] = text));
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
    runInAction(() => (this.isAddingVoice = false));
  };

  readonly addVoice = (): void => {
    if (mayUse("Adding audio instructions")) runInAction(() => (this.isAddingVoice = true));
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
    const itemId = this.activity[FIELDS[kind].id];
    if (!mayUse(itemId ? "Editing items" : "Creating items")) return;
    if (!itemId) {
      runInAction(() => (this.attaching = { kind }));
      return;
    }
    const reply = await orTell(withSpinner("Loading...", loadItemForEditing(itemId)));
    if (reply) runInAction(() => (this.attaching = { kind, stored: formatItemResponse(reply.item) }));
  };

  readonly stopAttaching = (): void => runInAction(() => (this.attaching = undefined));

  readonly attached = (item: ItemRecord): void => {
    const { kind, stored } = this.attaching!;
    if (!stored) this.#added.add(item.item_id);
    this.#setPost(kind, item);
    this.stopAttaching();
  };

  readonly detach = async (kind: AttachmentKind): Promise<void> => {
    if (!(await ask({ message: `Delete this ${kind}?`, ok: "Delete", tone: "DANGER" }))) return;
    this.#removed.add(this.activity[FIELDS[kind].id]!);
    this.#setPost(kind, null);
  };

  #setPost(kind: AttachmentKind, item: ItemRecord | null): void {
    const { id, item: field } = FIELDS[kind];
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
    runInAction(() => (this.isSaving = true));
    try {
      await this.inputs.onSave(this.#changes());
      this.isOver = true;
      deletePosts(this.#removed);
    } catch {
      // Whoever saves has told of it.
    } finally {
      runInAction(() => (this.isSaving = false));
    }
  };

  /** What nobody touched here stays as a colleague may have changed it. After a failure nobody knows what arrived. */
  #changes(): EditedActivity {
    const fields = this.#fields();
    if (this.#stored.prompt_id && !this.#isTried) {
      for (const field of SHARED) {
        if (JSON.stringify(fields[field]) === JSON.stringify(this.#stored[field])) delete fields[field];
      }
    }
    this.#isTried = true;
    return fields;
  }

  #fields(): EditedActivity {
    const { activity, choice } = this;
    const { students, folders, skills, start } = choice;
    const hadVoice = this.inputs.activity.audio_instructions_url;
    return {
      ...activity,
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

  /** Asks where something would be lost, and clears away what was made for nothing. */
  readonly leave = async (): Promise<void> => {
    const { prompt_id, state } = this.activity;
    const isNew = !prompt_id || state === "new";
    if (this.isChanged) {
      const question = isNew
        ? { title: "Delete New Activity?", ok: "Delete" }
        : { title: "Discard New Changes?", ok: "Discard" };
      if (!(await ask({ ...question, tone: "DANGER" }))) return;
    }
    if (prompt_id && isNew && !(await orTell(withSpinner("Deleting...", unbookmarkPrompt(prompt_id)))))
      return;
    deletePosts(this.#added);
    this.isOver = true;
    this.inputs.onBack();
  };

  /** The browser's own ways out ask the same question. Answers what ends that. */
  guard(): () => void {
    let isAsking = false;
    return router.location.addLeaveGuard(({ path, isClosing }) => {
      if (this.isOver || this.isSaving || /^\/(logout|login)(\/|$)/.test(path)) return true;
      if (!this.isChanged && (isClosing || this.inputs.hasAddress)) return true;
      // A post that is being made asks for itself.
      if (!isClosing && !isAsking && !this.attaching) {
        isAsking = true;
        void this.leave().finally(() => (isAsking = false));
      }
      return false;
    });
  }
}

function choiceOf({ activity, isInClass, classId = "" }: ActivityFormInputs): ClassChoice {
  const choice = new ClassChoice(classId);
  const { assigned_to_entire_class, assignee_ids, assignees, tags, publish_date } = activity;
  const chosen = assignee_ids?.objects ?? assignees?.objects.map(({ person_id }) => person_id) ?? [];
  const start = publish_date && dayjs.unix(publish_date);
  runInAction(() => {
    choice.students = assigned_to_entire_class === false && chosen.length > 0 ? chosen : true;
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
function deletePosts(itemIds: ReadonlySet<string>): void {
  for (const item_id of itemIds) void post("/api/item/delete", { item_id }).catch(() => {});
}
