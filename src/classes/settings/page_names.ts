// The pages of a class's settings, by the names with which others open them.

import type { TextPage } from "./texts";

export type SettingsPage =
  | "loading_class"
  | "class_info"
  | TextPage
  | "edit_sign_in_mode"
  | "edit_theme"
  | "edit_icon"
  | "edit_skills_color_scheme"
  | "show_add_to_folder_step"
  | "student_likes_and_comments"
  | "student_item_editing_settings"
  | "parent_likes_comments_and_sharing"
  | "family_messaging"
  | "manage_teachers_as_teacher"
  | "manage_teachers_as_admin"
  | BlogPage;

export type BlogPage =
  | "loading_blog"
  | "blog_settings"
  | "blog_appearance"
  | "blog_image"
  | "connected_blogs"
  | "connect_to_blog"
  | "connect_to_blog_password"
  | "connect_to_blog_info"
  | "connect_to_blog_success";
