import { get } from "../../core/api/request";
import type { ClassJoinCode, ClassShortCode } from "../../core/records/class_students";

/** None is kept: the next dialog asks again. */
export interface ClassCode {
  text: string;
  end: Date;
}

/** Children type it on each device. There is a new one every hour. */
export async function askForTextCode(class_id: string): Promise<ClassCode> {
  const reply = await get<ClassShortCode>("/api/class/new_short_code_v2", { class_id });
  return { text: reply.short_code, end: new Date(Date.now() + reply.short_code_age * 1000) };
}

/** Students with an account type it once. It holds for a week. */
export async function askForJoinCode(class_id: string): Promise<ClassCode> {
  const reply = await get<ClassJoinCode>("/api/class/join_code_v2", { class_id });
  return { text: reply.join_code, end: new Date(reply.join_code_end_date * 1000) };
}
