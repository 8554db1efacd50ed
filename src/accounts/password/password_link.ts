import { observable, runInAction } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { post } from "../../core/api/request";

/** The link of a mail by which somebody chooses a password. It holds for a while, and once. */
export class PasswordLink {
  @observable accessor isTokenValid = false;
  @observable accessor isTokenInvalid = false;
  /** Nobody knows yet whether the link still holds. */
  @observable accessor hasFailed = false;

  constructor(readonly token: string) {}

  validateToken = async (): Promise<void> => {
    runInAction(() => (this.hasFailed = false));
    try {
      const { is_token_valid } = await post<{ is_token_valid: boolean }>(
        "/api/auth/validate_password_token",
        { password_token: this.token },
      );
      runInAction(() => {
        this.isTokenValid = is_token_valid === true;
        this.isTokenInvalid = !this.isTokenValid;
      });
    } catch (error) {
      runInAction(() => (this.hasFailed = true));
      void tellError(error);
    }
  };
}
