import { observable, runInAction } from "mobx";
import { signOut } from "../../console/account/sign_out";
import { accountStore } from "../../core/account/account_store";
import { tellError } from "../../console/alerts/or_tell";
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
  protected hasLeft = false;
  @observable accessor isLoading = false;

  override start(): void {
    this.onLeave(() => (this.hasLeft = true));
  }

  /** One thing at a time. Undefined after a failure, which the person has been told. */
  protected async ask<Reply>(request: () => Promise<Reply>): Promise<Reply | undefined> {
    if (this.isLoading) return undefined;
    runInAction(() => (this.isLoading = true));
    try {
      return await request();
    } catch (error) {
      void tellError(error);
      return undefined;
    } finally {
      runInAction(() => (this.isLoading = false));
    }
  }

  /** Some links are for somebody else than whoever used the device last. */
  protected async signOut(reason: string): Promise<void> {
    if (accountStore.isLoggedIn()) await signOut({ reason });
  }
}
