/** What a push says, on which phones, and to whom. */
export interface PushPayload {
  send_to_ios: boolean;
  send_to_android: boolean;
  send_to_rozoruviv_app: boolean;
  send_to_parent_app: boolean;
  /** What opens with the push. */
  payload_item_id: string;
  payload_message: string;
  user_role: string;
}

export interface PushPerson {
  person_id: string;
  email?: string;
  first_name: string;
  last_name: string;
}

/** GET /api/admin/tool/send_user_push/preview_users */
export type PushPreview =
  | { status: "error"; message: string }
  | { status?: undefined; response: { count: number; results: PushPerson[] } };

/** The result of the task that writes the audience down. */
export interface PushAudience {
  /** The address of the table, for a day. */
  s3_url: string;
  messages: string;
}

/** GET /api/admin/tool/send_user_push/get_task_stats */
export interface PushStats {
  ios_rozoruviv_count: number;
  ios_parent_count: number;
  android_rozoruviv_count: number;
  android_parent_count: number;
  skip_count: number;
  /** Seconds since 1970. */
  sent_timestamps: number[];
}

/** The result of the task that sends. */
export interface PushOutcome {
  success_count: number;
  failed_count: number;
  skip_count: number;
  messages: string;
}

/** The message of the first payload fault, from the last check to the first; nothing when all is there. */
export function payloadFault(payload: PushPayload): string | undefined {
  if (!["teacher", "student", "parent"].includes(payload.user_role.trim())) {
    return "You must provide a user role. Either 'teacher', 'student', or 'parent'";
  }
  if (!payload.payload_message) return "You must provide push message.";
  if (!payload.payload_item_id) return "You must provide item id.";
  if (!payload.send_to_rozoruviv_app && !payload.send_to_parent_app) {
    return "You must send push to at least one app.";
  }
  if (!payload.send_to_ios && !payload.send_to_android) {
    return "You must send push to at least one platform.";
  }
  return undefined;
}
