import { post } from "../../core/api/request";
import { Loaded } from "../../core/store/loaded";

/** The link of a mail by which somebody chooses a password. It holds for a while, and once. */
export class PasswordLink {
  readonly isValid = new Loaded(
    async () => {
      await this.signOut();
      const params = { password_token: this.token };
      const reply = await post<{ is_token_valid: boolean }>("/api/auth/validate_password_token", params);
      return reply.is_token_valid === true;
    },
    { whenNeeded: true },
  );

  constructor(
    readonly token: string,
    /** It may be for somebody else than whoever used the device last. */
    private readonly signOut: () => Promise<void>,
  ) {}
}
