import { computed, observable, observableRef, runInAction } from "mobx";
import { utilService } from "../../console/utils/util_service";
import { toErrorDict } from "../../core/api/error_dict";
import { get, post, type ApiResult, type Params } from "../../core/api/rest_client";
import type { RecordList } from "../../core/records/account";
import type { AccountSession } from "../../core/records/sign_in";
import type { RequestState } from "../../core/store/request_state";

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
  @observableRef accessor loadRequest: RequestState = { isLoading: true };
  /** The latest activity first. */
  @observableRef accessor sessions: readonly AccountSession[] = [];
  @observableRef accessor ipToCountry: SessionsReply["ip_to_country"] = {};
  @observable accessor isEndingOthers = false;

  load = async (): Promise<void> => {
    runInAction(() => (this.loadRequest = { isLoading: true }));
    const { result, error } = await get<SessionsReply>("/api/sessions", { filter_if_can_delete: true });
    runInAction(() => {
      this.loadRequest = { isLoading: false, error };
      if (!result) return;
      this.sessions = result.sessions.objects.toSorted((first, second) => second.version - first.version);
      this.ipToCountry = result.ip_to_country;
    });
  };

  @computed get activeCount(): number {
    const now = Date.now() / 1000;
    return this.sessions.filter(({ version }) => now - version < RECENT_SESSION_DAYS * DAY_SECONDS).length;
  }

  /** The date of the sign-in names the session. */
  deleteSession = async ({ create_date }: AccountSession): Promise<void> => {
    if (!(await isDone("/api/sessions/delete", { create_date }))) return;
    runInAction(() => {
      this.sessions = this.sessions.filter((session) => session.create_date !== create_date);
    });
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
async function isDone(path: string, params?: Params): Promise<boolean> {
  const { error }: ApiResult<unknown> = await post(path, params);
  if (error) void utilService.handleRequestError(toErrorDict(error));
  return !error;
}
