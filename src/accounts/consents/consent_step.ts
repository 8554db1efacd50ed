import { getDataProtectionsRequirementsObject } from "../../console/account/data_protection";
import { orTell } from "../../console/alerts/or_tell";
import { router } from "../../console/router/console_router";
import { get } from "../../core/api/request";
import type { DataProtections } from "../../core/records/dashboard";
import { openDataProtectionOnCreateAccountModal } from "../dialogs";

/**
 * Stands before every new account: learns what the person has to agree to and asks them. What they agreed to holds for
 * all further tries on the same page.
 */
export class ConsentStep {
  /** For the service: the names of the consents, joined with commas. */
  accepted: string | undefined;
  #protections?: DataProtections;
  #loading?: Promise<DataProtections>;

  /** Family members answer for no other children, so they skip the parental consent. */
  constructor(
    private readonly role?: string,
    private readonly skipsParentalConsent = role === "parent",
  ) {}

  /** Ahead of time. Who goes on hears of a failure, and then it is asked for again. */
  load(): void {
    this.#load().catch(() => {});
  }

  /** The service may ask for more than it said before. */
  require(protections: DataProtections): void {
    this.#protections = protections;
  }

  /** False when the person doesn't agree, or nobody knows to what: the account has to wait. */
  async pass(): Promise<boolean> {
    const protections = await orTell(this.#load());
    if (!protections) return false;
    const requirements = getDataProtectionsRequirementsObject(protections, this.skipsParentalConsent);
    if (!requirements) return true;
    const dialog = openDataProtectionOnCreateAccountModal(requirements);
    // The browser's Back leads to what they have typed, not past it.
    const stopHolding = router.location.addLeaveGuard(({ isClosing }) => {
      if (!isClosing) dialog.dismiss();
      return isClosing;
    });
    this.accepted = await dialog.result;
    stopHolding();
    return Boolean(this.accepted);
  }

  async #load(): Promise<DataProtections> {
    if (this.#protections) return this.#protections;
    this.#loading ??= get<{ data_protections: DataProtections }>("/api/app/data_protection", {
      role: this.role,
    }).then(({ data_protections }) => data_protections);
    try {
      return (this.#protections = await this.#loading);
    } finally {
      this.#loading = undefined;
    }
  }
}
