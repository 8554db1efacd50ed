import { observable, observableRef } from "mobx";
import { post } from "../../core/api/request";
import { getAsUser } from "../../core/api/request_as_user";
import type { Activity, LibraryInfo } from "../../core/records/activity";
import { RecordsOnShow } from "../../core/store/records_on_show";
import { renew } from "../../core/store/renew";
import { clearWithUser } from "../../core/store/user_data";

/**
 * One record for each activity, whichever feed or dialog shows it, so that a pin in one shows in all. Editors work on a
 * copy, or unsaved words would stand in the feed.
 */
class ActivityStore {
  readonly #activities = new RecordsOnShow<Activity>();
  /** Ids of those that somebody has deleted here: lists leave them out. */
  readonly deleted = observable.set<string>();
  /** What somebody has pinned or unpinned last here: lists follow at once. Those of colleagues come with the next renewal. */
  @observableRef accessor lastPin: Pick<Activity, "is_pinned"> | undefined;

  constructor() {
    // The next person may do other things with them.
    const clear = () => this.#activities.clear();
    clearWithUser({ clearUserData: clear, clearRoleData: clear });
  }

  /** Where a reply arrives: always the same object for the same id. */
  take(record: Activity): Activity {
    const held = this.find(record.prompt_id);
    if (held) {
      renew(held, record);
      return held;
    }
    // Its posts are plain data, drawn anew when they are replaced.
    return this.#activities.add(record.prompt_id, observable(record, {}, { deep: false }));
  }

  find(promptId?: string): Activity | undefined {
    return promptId === undefined ? undefined : this.#activities.find(promptId);
  }
}

export const activities = new ActivityStore();

interface ActivityReply {
  prompt: Activity;
}

export async function getActivityById(
  promptId: string,
  classId?: string,
  ltiLaunchId?: string,
): Promise<Activity> {
  const params = { class_id: classId, prompt_id: promptId, lti_launch_id: ltiLaunchId };
  return activities.take((await getAsUser<ActivityReply>("/api/prompt", params)).prompt);
}

/** One that anybody may read, for visitors. */
export async function getPublicActivityById(promptId: string, sendWebEditingData = false): Promise<Activity> {
  const params = { prompt_id: promptId, send_web_editing_data: sendWebEditingData };
  return activities.take((await getAsUser<ActivityReply>("/api/prompt/public/get", params)).prompt);
}

export interface SavedReply {
  duplicated_prompt: Activity;
  library_info: LibraryInfo;
}

export interface SavedActivity {
  duplicatedActivity: Activity;
  libraryInfo: LibraryInfo;
}

export const takeSaved = ({ duplicated_prompt, library_info }: SavedReply): SavedActivity => ({
  duplicatedActivity: activities.take(duplicated_prompt),
  libraryInfo: library_info,
});

/** Keeps a copy in the person's own library; that of a lesson holds copies of its activities. */
export async function bookmarkActivity(
  promptId: string,
  collectionId?: string | null,
  classId?: string | null,
): Promise<SavedActivity> {
  return takeSaved(
    await post<SavedReply>("/api/prompt/library_v2/bookmark_prompt", {
      prompt_id: promptId,
      class_id: classId,
      prompt_collection_id: collectionId,
    }),
  );
}
