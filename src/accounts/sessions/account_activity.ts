import { computed } from "mobx";
import { orTell } from "../../console/alerts/or_tell";
import { getAsUser, postAsUser } from "../../core/api/request_as_user";
import type { RecordList } from "../../core/records/account";
import type { AccountSession } from "../../core/records/sign_in";
import { Loaded } from "../../core/store/loaded";
import { OneAtATime } from "../../core/utils/one_at_a_time";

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
  readonly endingOthers = new OneAtATime();

  @computed get activeCount(): number {
    const now = Date.now() / 1000;
    const { sessions = [] } = this.found.value ?? {};
    return sessions.filter(({ version }) => now - version < RECENT_SESSION_DAYS * DAY_SECONDS).length;
  }

  /** The date of the sign-in names the session. */
  deleteSession = async ({ create_date }: AccountSession): Promise<void> => {
    // One that goes on must not look as if it had ended.
    if (!(await orTell(postAsUser("/api/sessions/delete", { create_date })))) return;
    const { found } = this;
    if (!found.value) return;
    const sessions = found.value.sessions.filter((session) => session.create_date !== create_date);
    found.value = { ...found.value!, sessions };
  };

  /** Resolves to whether only this device is left. */
  deleteOthers = (): Promise<unknown> =>
    this.endingOthers.run(() => orTell(postAsUser("/api/sessions/delete_others")));
}
