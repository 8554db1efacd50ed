/*
 * Keeps what is typed as observable values, and derives from them how the two passwords compare,
 * whether the form is filled in, and what is sent.
 */
import { computed, observable } from "mobx";
import { MIN_PASSWORD_LENGTH } from "../../core/shared/password_lengths";

export type SignUpField = "first_name" | "last_name" | "email" | "password" | "password_confirmation";

/** What somebody types to get an account. */
export class SignUpForm {
  readonly values: Record<SignUpField, string>;

  constructor(values: Partial<Record<SignUpField, string>> = {}) {
    const empty = { first_name: "", last_name: "", email: "", password: "", password_confirmation: "" };
    // Fields that the caller leaves out start as "", so all five keys exist from the start and
    // `isComplete` can go through the values.
    this.values = observable({ ...empty, ...values });
  }

  set = (field: SignUpField, value: string): void => {
    this.values[field] = value;
  };

  @computed get confirmation(): "missing" | "unlike" | "unfinished" | "tooShort" | "right" {
    const { password, password_confirmation: confirmation } = this.values;
    if (!confirmation) return "missing";
    // For the password "abcd", "ab" is a beginning that can still become right, while "ax" or
    // "abcde" can't without deleting.
    if (password !== confirmation) return password.startsWith(confirmation) ? "unfinished" : "unlike";
    return password.length < MIN_PASSWORD_LENGTH ? "tooShort" : "right";
  }

  @computed get isComplete(): boolean {
    return Object.values(this.values).every(Boolean) && this.values.password.length >= MIN_PASSWORD_LENGTH;
  }

  /** For the service. */
  get params(): Record<Exclude<SignUpField, "password_confirmation">, string> {
    // The confirmation isn't sent. Names and password go as typed.
    const { password_confirmation: _, ...params } = this.values;
    return { ...params, email: params.email.trim() };
  }
}
