import type { ErrorDict } from "../../core/records/errors";
import { Dialogs } from "../../design/dialogs/dialogs";
import { registerService } from "../services";

/** Helpers that every screen uses. */
export class UtilService {
  /** Tells what went wrong, in the service's own words. */
  async handleRequestError({ error_title, error_message }: ErrorDict): Promise<void> {
    if (error_title || error_message) await Dialogs.ok(error_title, error_message);
  }

  /** For failures that nobody needs to hear of. */
  handleRequestErrorSilently(): void {}
}

declare module "../services" {
  interface Services {
    utilService: UtilService;
  }
}
registerService("utilService", () => new UtilService());
