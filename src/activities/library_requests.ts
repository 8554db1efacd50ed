import { post, get, type Params } from "../core/api/request";
import { getAsUser } from "../core/api/request_as_user";
import type { RecordList } from "../core/records/account";
import type { Activity, ActivityCollection, LibraryInfo } from "../core/records/activity";
import { activities, type SavedReply } from "../console/data/activities";
import { libraryFrame } from "./library/frame";
import { dropKeptFeeds } from "./requests";

// What several screens ask about the libraries, sharing and collections. All reject with an `ApiError`.

/** The shelves of the library. */
export function getActivityLibraryInfo(
  classId?: string,
  orgId?: string,
  isLti?: boolean,
): Promise<LibraryInfo> {
  return get("/api/prompt/library_v2/info", { class_id: classId, org_id: orgId, is_lti: isLti });
}

/* Sharing */

interface SharedLinks {
  link: string;
  /** Markup for other websites. */
  embedCode: string;
  text: string;
  student_link: string;
}

export async function getSharedLinks(promptId: string, isPublicActivity?: boolean): Promise<SharedLinks> {
  const { share_body } = await get<{ share_body: Omit<SharedLinks, "embedCode"> & { embed: string } }>(
    "/api/prompt/share/links",
    { prompt_id: promptId, is_public_prompt: isPublicActivity || undefined },
  );
  const { embed, ...links } = share_body;
  return { ...links, embedCode: embed };
}

/** A library's activity; or the person's own copy, by its id or if there is one. */
export async function getSharedActivity(
  promptId: string,
  userPromptId?: string | null,
  queryForUserCopy?: boolean,
): Promise<Activity> {
  const reply = await getAsUser<{ prompt: Activity }>("/api/prompt/share/get", {
    prompt_id: promptId,
    ...(userPromptId ? { user_prompt_id: userPromptId } : queryForUserCopy && { query_for_user_copy: true }),
  });
  return activities.take(reply.prompt);
}

/** Removes the person's copy. */
export async function unbookmarkActivity(promptId: string): Promise<LibraryInfo> {
  const reply = await post<Pick<SavedReply, "library_info">>("/api/prompt/library_v2/unbookmark_prompt", {
    prompt_id: promptId,
  });
  return reply.library_info;
}

/**
 * A copy to be changed. With a name it stands in the library at once, else after its first change. `of` is where the teacher
 * names it.
 */
export async function copyAndEdit(
  promptId: string,
  fromExternalLibrary?: boolean,
  { name }: { name?: string } = {},
): Promise<Activity> {
  const params = {
    prompt_id: promptId,
    from_external_library: fromExternalLibrary || undefined,
    ...(name && { name, save_immediately: true }),
  };
  const path = "/api/prompt/create_user_copy";
  const reply = await post<Pick<SavedReply, "duplicated_prompt">>(path, params);
  return activities.take({ ...reply.duplicated_prompt, copy_of: promptId });
}

const COPIES_PATH = "/api/prompt/create_class_copies";

/** Assigns an activity: each class gets a copy, or none does. */
export async function createClassCopies(params: Params): Promise<Activity[]> {
  const { prompts } = await post<{ prompts: RecordList<Activity> }>(COPIES_PATH, params);
  dropKeptFeeds();
  return prompts.objects.map((one) => activities.take(one));
}

/* Publishing */

/** Answers it as it is then. The shelf on show follows: it may have come there, or gone. */
export async function changeActivity(path: string, params: Params): Promise<Activity> {
  const { prompt } = await post<{ prompt: Activity }>(path, params);
  libraryFrame.reload();
  return activities.take(prompt);
}

export const removeActivityFromOrg = (promptId: string) =>
  changeActivity("/api/prompt/remove_from_school_library", { prompt_id: promptId });

/* Collections */

export interface CollectionReply {
  prompt_collection: ActivityCollection;
}

export async function createCollection(name: string): Promise<ActivityCollection> {
  return (await post<CollectionReply>("/api/prompt/collection/new", { name })).prompt_collection;
}

/** Answers it as it is then. */
export async function changeCollection(
  deed: "add_prompt" | "remove_prompt",
  params: Params,
): Promise<ActivityCollection> {
  return (await post<CollectionReply>(`/api/prompt/collection/${deed}`, params)).prompt_collection;
}

/** New pictures are data URLs; those that the service has already are left out. */
interface CollectionChanges {
  name: string;
  description?: string;
  themeId?: string;
  implementationResources?: ActivityCollection["implementation_resources"];
  webCard?: string;
  webBanner?: string;
  mobileCard?: string;
  mobileBanner?: string;
}

export async function editCollection(
  collectionId: string,
  { name, description, themeId, implementationResources, ...pictures }: CollectionChanges,
): Promise<ActivityCollection> {
  const body = await formOf({
    web_card_image: pictures.webCard,
    web_banner_image: pictures.webBanner,
    mobile_card_image: pictures.mobileCard,
    mobile_banner_image: pictures.mobileBanner,
  });
  if (implementationResources) {
    body.append("implementation_resources", JSON.stringify(implementationResources));
  }
  const query = { prompt_collection_id: collectionId, name, description, theme: themeId };
  return (await post<CollectionReply>("/api/prompt/collection/edit", null, { body, query }))
    .prompt_collection;
}

/** What the service gets with pictures that are data URLs here. */
export async function formOf(pictures: Record<string, string | undefined>): Promise<FormData> {
  const form = new FormData();
  for (const [name, dataUrl] of Object.entries(pictures)) {
    if (dataUrl) form.append(name, await (await fetch(dataUrl)).blob());
  }
  return form;
}
