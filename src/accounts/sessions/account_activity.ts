import { computed, observable, runInAction } from "mobx";
import { handleRequestError } from "../../console/alerts/request_errors";
import { toErrorDict } from "../../core/api/error_dict";
import { getAsUser, postAsUser } from "../../core/api/request_as_user";
import type { RecordList } from "../../core/records/account";
import type { AccountSession } from "../../core/records/sign_in";
import { Loaded } from "../../core/store/loaded";

interface SessionsReply {
  sessions: RecordList<AccountSession>;
  /** Null where the service knows no country for the address. */
  ip_to_country: Record<string, string | null>;
}

/** Older sessions count as asleep. */
export const RECENT_SESSION_DAYS = 7;
const DAY_SECONDS = 24 * 3600;

/** Where the account is signed in, and how to end that. */
export class AccountActivity {
  /** The latest activity first. */
  readonly found = new Loaded(
    async () => {
      const reply = await getAsUser<SessionsReply>("/api/sessions", { filter_if_can_delete: true });
      const sessions = reply.sessions.objects.toSorted((first, second) => second.version - first.version);
      return { sessions, ipToCountry: reply.ip_to_country };
    },
    { whenNeeded: true },
  );
  @observable accessor isEndingOthers = false;

  @computed get activeCount(): number {
    const now = Date.now() / 1000;
    const { sessions = [] } = this.found.value ?? {};
    return sessions.filter(({ version }) => now - version < RECENT_SESSION_DAYS * DAY_SECONDS).length;
  }

  /** The date of the sign-in names the session. */
  deleteSession = async ({ create_date }: AccountSession): Promise<void> => {
    if (!(await isDone("/api/sessions/delete", { create_date }))) return;
    const { found } = this;
    if (!found.value) return;
    const sessions = found.value.sessions.filter((session) => session.create_date !== create_date);
    runInAction(() => (found.value = { ...found.value!, sessions }));
  };

  /** Resolves to whether only this device is left. */
  async deleteOthers(): Promise<boolean> {
    runInAction(() => (this.isEndingOthers = true));
    const hasEnded = await isDone("/api/sessions/delete_others");
    runInAction(() => (this.isEndingOthers = false));
    return hasEnded;
  }
}

/** A session that goes on must not look as if it had ended. */
async function isDone(path: string, params?: { create_date?: number }): Promise<boolean> {
  try {
    await postAsUser(path, params);
    return true;
  } catch (error) {
    void handleRequestError(toErrorDict(error));
    return false;
  }
}
