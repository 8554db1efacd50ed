import { post, get, type Params } from "../core/api/request";
import { getAsUser } from "../core/api/request_as_user";
import type { RecordList } from "../core/records/account";
import type {
  Activity,
  ActivityCollection,
  EditorialSettings,
  LibraryInfo,
  PublicProfile,
  StudentLinkInfo,
} from "../core/records/activity";
import { activities, takeSaved, type SavedActivity, type SavedReply } from "../console/data/activities";
import { dropKeptFeeds } from "./requests";

// What screens ask about the libraries, about sharing, collections and authors. All reject with an `ApiError`.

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

/** Saves what somebody shared by its link. */
export async function addSharedActivityToLibrary(
  promptId: string,
  shareToken: string,
): Promise<SavedActivity> {
  const params = { prompt_id: promptId, share_token: shareToken };
  return takeSaved(await post<SavedReply>("/api/prompt/share/add_v2", params));
}

/** Removes the person's copy. */
export async function unbookmarkActivity(promptId: string): Promise<LibraryInfo> {
  const reply = await post<Pick<SavedReply, "library_info">>("/api/prompt/library_v2/unbookmark_prompt", {
    prompt_id: promptId,
  });
  return reply.library_info;
}

/** A copy to be changed. With a name it stands in the library at once, else after its first change. */
export async function copyAndEdit(
  promptId: string,
  fromExternalLibrary?: boolean,
  name?: string,
): Promise<Activity> {
  const reply = await post<Pick<SavedReply, "duplicated_prompt">>("/api/prompt/create_user_copy", {
    prompt_id: promptId,
    from_external_library: fromExternalLibrary || undefined,
    ...(name && { name, save_immediately: true }),
  });
  return activities.take({ ...reply.duplicated_prompt, copy_of: promptId });
}

/** By the id of each class; lists that are missing or `true` mean everybody, nothing, or now. */
interface ClassCopiesRequest {
  prompt_id: string;
  assignee_ids_map: Record<string, string[] | true>;
  tag_ids_map?: Record<string, string[]>;
  skill_ids_map?: Record<string, string[]>;
  /** Seconds since 1970: one for all, or by class. */
  scheduled_publish_date?: number;
  schedule_date_map?: Record<string, number>;
  due_date_map?: Record<string, number>;
  auto_archive_map?: Record<string, boolean>;
  check_warnings?: boolean;
}

/** Assigns an activity: each class gets a copy, or none does. `of` is where the teacher chooses them. */
export async function createClassCopies(
  { prompt_id, check_warnings, ...rest }: ClassCopiesRequest,
  of: object,
): Promise<Activity[]> {
  const maps = Object.entries(rest)
    .filter(([, value]) => typeof value !== "object" || Object.keys(value).length > 0)
    .map(([name, value]) => [name, typeof value === "object" ? JSON.stringify(value) : value]);
  const params = {
    prompt_id,
    check_warnings: check_warnings || undefined,
    ...(Object.fromEntries(maps) as Params),
  };
  const path = "/api/prompt/create_class_copies";
  const { prompts } = await post<{ prompts: RecordList<Activity> }>(path, params, { of });
  dropKeptFeeds();
  return prompts.objects.map((one) => activities.take(one));
}

/* Publishing */

interface ActivityReply {
  prompt: Activity;
}

/** Offers an activity to the community. Grades and subjects are joined by commas. */
export async function submitActivityToKivoraLibrary(promptId: string, gradeLevels: string, subjects: string) {
  const reply = await post<ActivityReply & { success_title: string; success_message: string }>(
    "/api/prompt/library_v2/submission/submit_prompt",
    { prompt_id: promptId, grade_levels: gradeLevels, subjects },
  );
  return {
    prompt: activities.take(reply.prompt),
    successTitle: reply.success_title,
    successMessage: reply.success_message,
  };
}

export const removeActivityFromKivoraLibrary = (promptId: string) =>
  changeActivity("/api/prompt/library_v2/submission/remove_prompt", { prompt_id: promptId });

/** Publishes an activity in the libraries of the schools and districts that it names; an empty list withdraws it. */
export function addActivityToOrg(
  activity: Pick<
    Activity,
    "prompt_id" | "grade_levels" | "display_keywords" | "orgs_shared_with" | "districts_shared_with"
  >,
): Promise<Activity> {
  return changeActivity("/api/prompt/add_to_school_library", {
    prompt_id: activity.prompt_id,
    grade_levels: activity.grade_levels?.join(","),
    subjects: activity.display_keywords?.objects.join(","),
    orgs_shared_with: activity.orgs_shared_with?.join(","),
    districts_shared_with: activity.districts_shared_with?.join(","),
  });
}

export const removeActivityFromOrg = (promptId: string) =>
  changeActivity("/api/prompt/remove_from_school_library", { prompt_id: promptId });

async function changeActivity(path: string, params: Params): Promise<Activity> {
  return activities.take((await post<ActivityReply>(path, params)).prompt);
}

/* Collections */

interface CollectionReply {
  prompt_collection: ActivityCollection;
}

export async function getUserCollections(): Promise<ActivityCollection[]> {
  const reply = await get<{ prompt_collections: RecordList<ActivityCollection> }>(
    "/api/prompt/collection/user_collections",
  );
  return reply.prompt_collections.objects;
}

export async function getCollection(
  collectionId: string,
  loadsActivities?: boolean,
): Promise<ActivityCollection> {
  const params = { prompt_collection_id: collectionId, load_prompts: loadsActivities || undefined };
  return (await get<CollectionReply>("/api/prompt/collection", params)).prompt_collection;
}

export const createNewCollection = (name: string) => changeCollection("new", { name });
export const addActivityToCollection = (promptId: string, collectionId: string) =>
  changeCollection("add_prompt", { prompt_id: promptId, prompt_collection_id: collectionId });
export const removeActivityFromCollection = (promptId: string, collectionId: string) =>
  changeCollection("remove_prompt", { prompt_id: promptId, prompt_collection_id: collectionId });

async function changeCollection(deed: string, params: Params): Promise<ActivityCollection> {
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

export function reorderActivitiesInCollection(
  collectionId: string,
  order: { ordered_prompt_ids?: string; editorial_sections_json?: string },
): Promise<object> {
  return post("/api/prompt/collection/reorder", { prompt_collection_id: collectionId, ...order });
}

export function deleteCollection(collectionId: string): Promise<object> {
  return post("/api/prompt/collection/delete", { prompt_collection_id: collectionId });
}

async function formOf(pictures: Record<string, string | undefined>): Promise<FormData> {
  const form = new FormData();
  for (const [name, dataUrl] of Object.entries(pictures)) {
    if (dataUrl) form.append(name, await (await fetch(dataUrl)).blob());
  }
  return form;
}

/* Authors */

interface ProfileReply {
  public_profile: PublicProfile;
}

export async function getPublicProfile(profileId: string): Promise<PublicProfile> {
  const reply = await get<ProfileReply>("/api/profile", { public_profile_id: profileId });
  return reply.public_profile;
}

/** A new photo is a data URL. */
export async function editPublicProfile(
  profileId: string,
  {
    name,
    description,
    themeId,
    photo,
  }: { name: string; description?: string; themeId?: string; photo?: string },
): Promise<PublicProfile> {
  const query = { public_profile_id: profileId, name, description, theme: themeId };
  const body = await formOf({ profile_photo: photo });
  return (await post<ProfileReply>("/api/profile/edit", null, { body, query })).public_profile;
}

/* Kivora's editors */

export function getEditorialSettings(promptId: string): Promise<EditorialSettings> {
  return get("/api/prompt/editorial/settings", { prompt_id: promptId });
}

export const updateEditorialSettings = (promptId: string, fields: Params) =>
  changeActivity("/api/prompt/editorial/settings", { prompt_id: promptId, ...fields });

/* In front of a class */

/** What a link for students leads to. */
export function getActivityStudentLinkInfo(
  linkId: string,
  userId: string | undefined,
  role: string | undefined,
  isLti: boolean,
): Promise<StudentLinkInfo> {
  return getAsUser("/api/prompt/student_link/info", {
    link_id: linkId,
    user_id: userId,
    current_role: role,
    is_lti: isLti,
  });
}

/** Seconds since the presentation began. */
export function presentationHeartbeat(promptId: string, duration: number): Promise<object> {
  return post("/api/prompt/presentation/heartbeat", { prompt_id: promptId, duration });
}
