/** POST /api/admin/tool/update_bad_words/add */
export interface AddedWords {
  new_bad_words_count: number;
}

/** POST /api/admin/tool/update_bad_words/remove */
export interface RemovedWord {
  was_removed: boolean;
}

/** POST /api/admin/tool/invalidate_link_preview. What the delivery network says is shown as it comes. */
export interface InvalidatedPreview {
  aws_result: Record<string, unknown>;
}
