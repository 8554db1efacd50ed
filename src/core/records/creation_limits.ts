/** How much of something there may be. The dashboards tell the pages, and whoever stores it refuses more. */
export const CREATION_LIMITS = {
  max_students_per_class: 150,
  announcement_character_limit: 5000,
  message_character_limit: 5000,
  max_images_per_album_item: 10,
  prompt_name_character_limit: 500,
  prompt_text_character_limit: 1000,
  prompt_teacher_notes_character_limit: 1000,
  prompt_collection_name_character_limit: 100,
  prompt_collection_description_character_limit: 300,
  public_profile_display_name_character_limit: 100,
  public_profile_description_character_limit: 150,
  max_num_assessments_per_item: 10,
  max_prompt_collections_per_account: 150,
  max_prompts_per_collection: 250,
};

export type ObjectCreationLimits = Record<keyof typeof CREATION_LIMITS, number>;

/** Characters of a post's text, a comment or a private note. */
export const MAX_TEXT_LENGTH = 5000;

/** Characters of an activity's instructions, where it is changed later. First written it takes `prompt_text_character_limit`. */
export const LONGEST_INSTRUCTIONS = 2000;

/** Characters of the last part of a blog's address. */
export const LONGEST_SUBDOMAIN = 20;

/** Characters in which somebody says why they would be a good ambassador. */
export const LONGEST_REASON = 1000;
