import { andTell } from "../../console/alerts/or_tell";
import { post } from "../../core/api/request";
import { Loaded } from "../../core/store/loaded";

/** The link of a mail by which somebody chooses a password. It holds for a while, and once. */
export class PasswordLink {
  /** Whether the link still holds. */
  readonly validity = new Loaded(
    async () => {
      const params = { password_token: this.token };
      const request = post<{ is_token_valid: boolean }>("/api/auth/validate_password_token", params);
      return (await andTell(request)).is_token_valid === true;
    },
    { whenNeeded: true },
  );

  constructor(readonly token: string) {}
}
