import { observable, observableShallow, runInAction } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { classDataManager } from "../../console/data/class_data_manager";
import { get } from "../../core/api/request";
import type { ClassJoinCode, ClassShortCode } from "../../core/records/class_students";

interface Code {
  text: string;
  end: Date;
}

/** A code of a class, as long as a dialog shows it. None is kept: the next dialog asks again. */
class ShownCode {
  @observableShallow accessor code: Code | undefined = undefined;
  @observable accessor isLoading = true;

  constructor(private readonly ask: () => Promise<Code>) {}

  /** With the class as it is now: a colleague may have changed how its students sign in. */
  async loadWithClass(classId: string): Promise<void> {
    if (await orTell(classDataManager.load(classId, { fresh: true }))) await this.load();
    else runInAction(() => (this.isLoading = false));
  }

  load = async (): Promise<void> => {
    runInAction(() => {
      this.isLoading = true;
      this.code = undefined;
    });
    const code = await orTell(this.ask());
    runInAction(() => {
      this.code = code;
      this.isLoading = false;
    });
  };
}

/** Children type it on each device. There is a new one every hour. */
export function textCodeOf(class_id: string): ShownCode {
  return new ShownCode(async () => {
    const reply = await get<ClassShortCode>("/api/class/new_short_code_v2", { class_id });
    return { text: reply.short_code, end: new Date(Date.now() + reply.short_code_age * 1000) };
  });
}

/** Students with an account type it once. It holds for a week. */
export function joinCodeOf(class_id: string): ShownCode {
  return new ShownCode(async () => {
    const reply = await get<ClassJoinCode>("/api/class/join_code_v2", { class_id });
    return { text: reply.join_code, end: new Date(reply.join_code_end_date * 1000) };
  });
}
