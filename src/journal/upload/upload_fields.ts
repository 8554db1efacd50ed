/*
 * Turns a finished post into the two records that go with its upload: the fields of the item and
 * the parameters of the request. Both start from the same FinishedPost and branch on whether the
 * post is new and on who posts it. isForStudent settles whose answer it is, and overrides the
 * chosen people. Apart from the post, the results depend on the LTI launch id and on the app that
 * the code runs in.
 */
import { getLtiLaunchId } from "../../core/account/lti_launch";
import { isAndroidWebviewApp, isIOSWebviewApp } from "../../core/environment/environment";
import type { Role } from "../../core/records/account";
import type { SkillAssessment } from "../../core/records/item";
import type { ItemUploadParams, PostAttributes } from "../making/post_attributes";
import type { ItemEditorData } from "../records/item_editor_data";
import type { UploadFields } from "./post_package";

/** What is ticked in the last step. */
export interface PostTicks {
  folders: string[];
  skills: SkillAssessment[];
}

export interface FinishedPost extends Pick<
  PostAttributes,
  | "itemUploadType"
  | "classId"
  | "activity"
  | "studentId"
  | "attachmentTargetType"
  | "isAttachment"
  | "isTryItMode"
> {
  /**
   * Its item_id must be set before getUploadFields is called, which takes it as given.
   */
  itemData: ItemEditorData;
  taggedStudents: readonly string[];
  /** Nothing when nobody was asked for them. */
  ticks?: PostTicks;
  poster: { currentRole?: Role; personId: string | null };
}

export function getUploadFields(post: FinishedPost): UploadFields {
  const { itemData, classId, activity, taggedStudents, itemUploadType, poster } = post;
  // The assertion holds because isForStudent is true only with a studentId.
  const forOneStudent = isForStudent(post) ? [post.studentId!] : undefined;
  const common = {
    item_id: itemData.item_id!,
    class_id: classId,
    // The activity itself may have been deleted since the answer began.
    in_response_to_prompt_id: activity?.prompt_id ?? itemData.in_response_to_prompt_id,
    is_draft: itemData.isDraft ?? false,
  };
  // Edits and copies stop here: folders, skills, poster and source are sent for new posts only.
  if (itemUploadType !== "new") {
    // Undefined means that an edit says nothing about its people, whereas an empty list would say
    // that there are none. A copy sends its own list.
    const people = itemUploadType === "duplicate" ? [...taggedStudents] : undefined;
    return { ...common, tagged_person_id_list: forOneStudent ?? people };
  }
  return {
    ...common,
    tag_id_list: post.ticks?.folders,
    tagged_skills: post.ticks
      ? { updates: post.ticks.skills.map(({ skill_id, score, scale }) => ({ skill_id, score, scale })) }
      : {},
    tagged_person_id_list: forOneStudent ?? [...taggedStudents],
    user_id: poster.personId ?? undefined,
    item_primary_type: itemData.primary_item_type,
    upload_source: itemData.uploadSource ?? thisApp(),
    ...(post.isAttachment && { is_attachment: true }),
    attachment_target_type: post.attachmentTargetType,
  };
}

export function getUploadParams({
  itemData,
  itemUploadType,
  studentId,
  poster,
  isTryItMode,
  classId,
  activity,
}: FinishedPost): ItemUploadParams {
  // Also picks the student's user_id below: their own id for a new post, studentId for an edit or
  // a copy.
  const isNew = itemUploadType === "new";
  const launchId = getLtiLaunchId();
  return {
    type: isNew ? "new_item" : "update_item",
    is_draft: itemData.isDraft ?? false,
    ...(itemData.wasInterrupted && { used_autosave_recovery: true }),
    debug_item_id: itemData.item_id,
    edit_id: itemData.edit_id,
    ...(!isNew && { version: itemData.version }),
    ...(poster.currentRole === "student" && {
      user_id: (isNew ? poster.personId : studentId) ?? undefined,
    }),
    ...(isTryItMode && { class_id: classId, prompt_id: activity?.prompt_id }),
    // Some platforms write that word when they have no launch.
    ...(launchId && { lti_launch_id: launchId }),
  };
}

/** A teacher answers an activity in a student's place. */
export function isForStudent({
  activity,
  studentId,
  poster,
}: Pick<FinishedPost, "activity" | "studentId" | "poster">): boolean {
  // With an activity, teacher person.tea and studentId person.bob give true. The teacher's own id
  // as studentId gives false, and the answer then keeps the people who were tagged.
  return Boolean(poster.currentRole === "teacher" && activity && studentId && studentId !== poster.personId);
}

/**
 * Stands in as the upload source when the item brings none of its own.
 */
function thisApp(): string {
  if (isAndroidWebviewApp()) return "ANDROID_HUBKIT";
  return isIOSWebviewApp() ? "IOS_HUBKIT" : "WEBAPP";
}
