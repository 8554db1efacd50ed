/*
 * Lists which stored records staff can look at and which of their fields. The part of an id before
 * its first dot names the kind, and kindOf turns an id into the entry that tells the table, the
 * key column and the readable columns. The graph browser also gives the keys of KINDS as its model
 * names, and the tests walk through all entries, so a new kind is checked without further work.
 */
import type { Tables } from "../../database/tables";
import { classSettings } from "../../people/class_settings";

/** A kind of record, with the columns that staff may read. A new column is kept from them until it stands here. */
export interface Kind {
  /**
   * The name shown to staff, which can differ from the prefix and the table: an id with "msg"
   * belongs to a "Message", one with "smsg" to a "ScheduledMessage". The graph browser gives it as
   * the record's _sk.
   */
  type: string;
  /**
   * Has to be the table whose ids really begin with the entry's prefix, however it is called:
   * "prompt" leads to "activity", "person_group" to "student_group". A wrong pairing would look
   * for ids where they can't be.
   */
  table: keyof Tables;
  /** The column with the id. */
  key: string;
  /**
   * The key column isn't repeated in these lists. Before adding a column, consider what it holds:
   * the browser test finds secrets by the column's name, so one with a harmless name would slip
   * past it. The column "settings" isn't listed either, since its single settings are named apart.
   * For a class those names are the keys that classSettings returns for an empty object, so a
   * setting that appears there becomes readable here without a change to this list.
   */
  columns: readonly string[];
  /** Of its column "settings". */
  settings?: readonly string[];
}

/**
 * Turns a text that may run over several lines into a list of names: "name icon" gives "name" and
 * "icon", and line breaks with their indentation count as one gap. Trimming first keeps an empty
 * name from arising at either end.
 */
const words = (text: string) => text.trim().split(/\s+/);

/** By what stands in front of their ids. */
export const KINDS: Record<string, Kind> = {
  person: {
    type: "Person",
    table: "person",
    key: "person_id",
    columns:
      words(`display_name first_name last_name email email_verified mobile_number account_type org_person_id
      is_sample school_record_id language photo create_date`),
    settings: words(`theme_id email_notification_enabled push_notification_enabled sms_notification_enabled
      marketing_emails_enabled parent_email_notification_setting parent_push_notification_setting
      include_in_school_directory community_status email_undeliverable max_active_classes`),
  },
  class: {
    type: "Class",
    table: "class",
    key: "class_id",
    columns: words("class_name org_id archive_date create_date"),
    settings: [...Object.keys(classSettings("{}")), "theme_id"],
  },
  org: {
    type: "Organization",
    table: "org",
    key: "org_id",
    columns: words("name district_id create_date"),
    settings: words(`valid_domains import_status_code import_status_timestamp skills_import_status_code
      bulk_archive_in_progress lesson_restriction_controls_enabled teacher_historic_data_access is_test`),
  },
  district: {
    type: "District",
    table: "district",
    key: "district_id",
    columns: words("name create_date"),
    settings:
      words(`classlink_tenant_id clever_sync_status_code clever_sync_status_timestamp clever_sync_paused
      is_lti_enabled is_test is_combined_district high_value show_zendesk_chat_widget`),
  },
  school: {
    type: "SchoolRecord",
    table: "school_record",
    key: "school_record_id",
    columns:
      words(`name street city state zip country org_id parent_id external_id national_id website is_closed
      is_test create_date`),
  },
  item: {
    type: "Item",
    table: "item",
    key: "item_id",
    columns:
      words(`class_id author_id primary_item_type approval_status create_date version is_listed is_private
      is_on_blog is_pinned pin_date is_for_everyone in_response_to_prompt_id text num_pages image image_width
      image_height audio audio_duration video video_duration file_mime_type`),
  },
  comment: {
    type: "Comment",
    table: "item_comment",
    key: "comment_id",
    columns: words(
      "item_id class_id author_id text audio is_approved is_blog_comment visitor_name version create_date",
    ),
  },
  private_note: {
    type: "PrivateNote",
    table: "private_note",
    key: "private_note_id",
    columns: words("item_id author_id text audio create_date"),
  },
  tag: {
    type: "Tag",
    table: "class_tag",
    key: "tag_id",
    columns: words("class_id tag_name tag_color create_date"),
  },
  skill: {
    type: "Skill",
    table: "skill",
    key: "skill_id",
    columns: words(
      "person_id org_id name code subject category grade_level description is_archived create_date",
    ),
  },
  person_group: {
    type: "PersonGroup",
    table: "student_group",
    key: "person_group_id",
    columns: words("class_id name icon"),
  },
  blog: {
    type: "Blog",
    table: "blog",
    key: "blog_id",
    columns:
      words(`class_id subdomain name description show_folders comments_enabled password_enabled num_visits
      create_date`),
  },
  prompt: {
    type: "Prompt",
    table: "activity",
    key: "prompt_id",
    columns: words(`class_id author_id state version create_date name text teacher_notes example_item_id
      template_item_id grade_levels subjects publish_date due_date archives_when_due is_pinned is_for_everyone
      source_id received_from_id lesson_type container_id position submission_status`),
  },
  prompt_collection: {
    type: "PromptCollection",
    table: "activity_collection",
    key: "prompt_collection_id",
    columns: words("person_id name description theme_id create_date"),
  },
  conv: {
    type: "Conversation",
    table: "conversation",
    key: "conversation_id",
    columns: words("author_id label replies_enabled has_begun create_date last_updated message_count"),
  },
  msg: {
    type: "Message",
    table: "message",
    key: "message_id",
    columns:
      words(`conversation_id author_id content item_id linked_message_id create_date last_updated is_removed
      removed_by`),
  },
  smsg: {
    type: "ScheduledMessage",
    table: "scheduled_message",
    key: "scheduled_message_id",
    columns: words("conversation_id author_id content item_id scheduled_time"),
  },
  invite: {
    type: "TeacherInvite",
    table: "teacher_invite",
    key: "invite_id",
    columns: words("inviter_id email first_name last_name click_count person_id create_date"),
  },
  task: {
    type: "TaskInfo",
    table: "task",
    key: "task_info_id",
    columns: words("person_id org_id kind status task_mode create_date"),
  },
  survey: {
    type: "Survey",
    table: "survey",
    key: "survey_id",
    columns: words("survey_type person_id user_role is_initial score comment days response_date"),
  },
};

/**
 * Looks at the prefix alone and doesn't ask the database, so a result says nothing about whether
 * the record exists. For an id of an unknown kind it returns undefined, which a caller has to
 * expect.
 */
export function kindOf(id: string): Kind | undefined {
  const prefix = id.split(".")[0]!.toLowerCase();
  // Asking for own keys matters because ids come from a request: "constructor.x" would otherwise
  // find the function that each plain object inherits, and pass it on as a kind.
  return Object.hasOwn(KINDS, prefix) ? KINDS[prefix] : undefined;
}
