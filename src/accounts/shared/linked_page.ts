import { signOut } from "../../console/account/sign_out";
import { accountStore } from "../../core/account/account_store";
import { OneAtATime } from "../../core/utils/one_at_a_time";
import { orTell } from "../../console/alerts/or_tell";
import { navService } from "../../console/navigation/nav_service";
import type { Frame } from "../../console/frame/frame";
import { ScreenController } from "../../console/screen";
import { logoTitle } from "./logo_title";

/** With a title on top and in the browser's tab. Without one, the mark of Kivora leads to the sign-in page. */
export function linkedPageFrame(title?: string): Frame {
  return {
    title: title ?? logoTitle(() => navService.goToPath("/login", true)),
    windowTitle: title,
    hasBackButton: !title,
    hidesAccount: true,
    isWhite: true,
  };
}

/** A page to which a mail leads, also those who can't sign in yet. */
export abstract class LinkedPage extends ScreenController {
  readonly asking = new OneAtATime();

  get isLoading(): boolean {
    return this.asking.isBusy;
  }

  /** One thing at a time. Undefined after a failure, which the person has been told. */
  protected ask<Reply>(request: () => Promise<Reply>): Promise<Reply | undefined> {
    return this.asking.run(() => orTell(request()));
  }

  /** Some links are for somebody else than whoever used the device last. */
  protected async signOut(reason: string): Promise<void> {
    if (accountStore.isLoggedIn()) await signOut({ reason });
  }
}
