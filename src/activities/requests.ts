import { post, type Params } from "../core/api/request";
import type { RecordList } from "../core/records/account";
import type { Activity } from "../core/records/activity";
import { ACTIVITY_FIELDS } from "../core/records/activity_fields";
import { afterWarning } from "../console/alerts/after_warning";
import { orTell } from "../console/alerts/or_tell";
import { reset } from "../console/feed_cache/feed_response_cache";
import type { ListPage } from "../console/data/paged_list";
import { accountStore } from "../core/account/account_store";
import { flagStore } from "../core/flags/flag_store";
import { tell, withSpinner } from "../design/dialogs/ask";
import { t } from "../strings";
import { activities } from "../console/data/activities";

// What screens ask about the activities of classes. Activities of replies are the records of the store, so all screens
// follow a change. The functions reject with an `ApiError`; those with a spinner have told of it and answer nothing.

/** Whoever changes activities: the pages that are kept for the way back may show them as they were. */
export const dropKeptFeeds = () => reset(["prompts", "studentPrompts"]);

/* Feeds */

export interface FeedReply {
  prompts: RecordList<Activity>;
  /** Where the next page begins; without it this is the last. */
  last_key?: string;
  assigned_prompt_count?: number;
}

export const takePage = ({ prompts, last_key }: FeedReply): ListPage<Activity> => ({
  entries: prompts.objects.map((one) => activities.take(one)),
  nextKey: last_key,
});

interface ActivityReply {
  prompt: Activity;
}

const takeReply = ({ prompt }: ActivityReply) => activities.take(prompt);

/* Writing */

/** An activity in an editor: a copy of the record, with what is not saved yet. */
export interface EditedActivity extends Partial<Activity> {
  /** Ids joined by commas. */
  skill_ids?: string | null;
  folder_ids?: string | null;
  /** A new recording, with its length in seconds. */
  audioFile?: Blob | null;
  audio_duration?: number | null;
  audio_format?: string | null;
  delete_audio_instructions?: boolean | null;
  /** What fields held when their writing began, so that the service can tell whether a colleague was there since. */
  former?: Partial<Record<keyof EditedActivity, string>>;
  /** The key under which it is sent, where it is kept until it has arrived. */
  sentAs?: string;
}

export const EDITABLE = Object.keys(ACTIVITY_FIELDS) as (keyof typeof ACTIVITY_FIELDS)[];

/** Lists are joined by commas. What was emptied goes as an empty text: null isn't sent, and the old value would stay. */
function fieldsOf(activity: EditedActivity): Params {
  const fields = EDITABLE.filter((field) => activity[field] !== undefined).map((field) => {
    const value = activity[field];
    const list = Array.isArray(value) ? value : (value as RecordList<string> | null)?.objects;
    return [field, list ? list.join(",") : (value ?? "")];
  });
  const former = Object.entries(activity.former ?? {}).map(([field, value]) => [`former_${field}`, value]);
  return Object.fromEntries([...fields, ...former]) as Params;
}

/** A new one stands in the teacher's own library, unless it names a class. */
export function saveActivity(activity: EditedActivity): Promise<Activity> {
  const { prompt_id, class_id } = activity;
  return prompt_id
    ? save("/api/prompt/edit", activity, { prompt_id, class_id })
    : save("/api/prompt/add", activity, { class_id, org_id: accountStore.getUserOrgId() });
}

/** A recording is the body; then all else stands in the address. */
async function save(path: string, activity: EditedActivity, place: Params): Promise<Activity> {
  const { audioFile } = activity;
  const fields = { ...fieldsOf(activity), ...place };
  const body = new FormData();
  if (audioFile) body.append("audio_file", audioFile);
  const options = audioFile ? { body, query: fields } : {};
  const prompt = takeReply(
    await post<ActivityReply>(path, audioFile ? null : fields, { ...options, key: activity.sentAs }),
  );
  dropKeptFeeds();
  return prompt;
}

/* In a class */

type InClass = Pick<Activity, "prompt_id" | "class_id">;
const namesOf = ({ prompt_id, class_id }: InClass) => ({ prompt_id, class_id });

export async function deleteActivity(activity: InClass): Promise<void> {
  const reply = await orTell(withSpinner("Deleting...", post("/api/prompt/delete", namesOf(activity))));
  if (!reply) return;
  dropKeptFeeds();
  activities.deleted.add(activity.prompt_id);
}

export const archiveActivity = (activity: InClass) => change("/api/prompt/archive", activity, "Archiving...");
export const unarchiveActivity = (activity: InClass) =>
  change("/api/prompt/unarchive", activity, "Archiving...");

export async function unpinActivity(activity: InClass): Promise<void> {
  const unpinned = await change("/api/prompt/unpin", activity, "Unpinning...");
  if (unpinned) activities.lastPin = { is_pinned: false };
}

async function change(path: string, activity: InClass, spinnerText: string): Promise<Activity | undefined> {
  const reply = await orTell(withSpinner(spinnerText, post<ActivityReply>(path, namesOf(activity))));
  if (!reply) return undefined;
  dropKeptFeeds();
  return takeReply(reply);
}

interface PinReply {
  pinned_prompt: Activity;
  unpinned_prompts: RecordList<Activity>;
}

/** Past a few pins the oldest goes, if the teacher agrees; nothing when they don't. */
export async function pinActivity(activity: InClass): Promise<void> {
  const reply = await orTell(
    afterWarning((check_warnings) =>
      withSpinner("Pinning...", post<PinReply>("/api/prompt/pin", { ...namesOf(activity), check_warnings })),
    ),
  );
  if (!reply) return;
  dropKeptFeeds();
  for (const changed of [...reply.unpinned_prompts.objects, reply.pinned_prompt]) activities.take(changed);
  activities.lastPin = { is_pinned: true };
}

/** All that a class got until a moment, in seconds since 1970. Answers the ids. */
export async function bulkArchiveActivities(classId: string, endDate: number): Promise<string[] | undefined> {
  const request = post<{ prompt_ids: string[]; over_limit: boolean }>("/api/prompt/bulk_archive", {
    class_id: classId,
    end_date: endDate,
  });
  const reply = await orTell(withSpinner("Archiving...", request));
  if (!reply) return undefined;
  dropKeptFeeds();
  for (const promptId of reply.prompt_ids) {
    const held = activities.find(promptId);
    if (held) activities.take({ ...held, state: "archived", is_pinned: false, pin_date: null });
  }
  if (reply.over_limit) {
    const max = flagStore.value("approval-feed-page-size");
    void tell({
      title: { i18nKey: "promptFeed:promptsArchiveLimit.title" },
      message: t("promptFeed:promptsArchiveLimit.message", { max: Number(max) }),
    });
  }
  return reply.prompt_ids;
}
