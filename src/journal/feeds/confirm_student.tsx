/*
 * Puts a student's name and photo before whoever signs in and hands back their answer, so that a
 * wrong pick is noticed before anything follows.
 */
import type { StudentRecord } from "../../core/records/class_info";
import { Avatar } from "../../design/core/avatar";
import { ask } from "../../design/dialogs/ask";

/** Small fingers hit the neighbour's name easily. */
export function isRightStudent({ display_name, profile_photo_url }: StudentRecord): Promise<boolean> {
  return ask({
    title: `Sign in as ${display_name}?`,
    message: <Avatar src={profile_photo_url} size={88} imageOnly style={{ margin: "0 auto" }} />,
    ok: "Sign In",
    tone: "SUCCESS",
  });
}
