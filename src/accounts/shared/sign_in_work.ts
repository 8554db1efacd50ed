import { observable, observableRef, runInAction } from "mobx";
import { utilService } from "../../console/utils/util_service";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import type { ErrorDict } from "../../core/records/errors";
import { authService } from "../requests/auth_service";
import { loginService } from "../requests/login_service";
import { showHostError } from "./host_error";
import { isInFrame } from "./is_in_frame";

type Task = "signIn" | "signUp" | "google" | "code" | "join";

/** What goes on while somebody signs in. One thing at a time, so that nobody comes in twice. */
export class SignInWork {
  @observable accessor task: Task | null = null;
  @observableRef accessor #cleverRequest: { readonly isLoading: boolean } | null = null;

  get isBusy(): boolean {
    return this.task !== null || this.isBusyWithClever;
  }

  get isBusyWithClever(): boolean {
    return Boolean(this.#cleverRequest?.isLoading);
  }

  /** The mark stays while the page leaves. A refusal takes it away and is told. */
  async attempt(task: Task, run: () => Promise<unknown>): Promise<void> {
    if (this.isBusy) return;
    runInAction(() => (this.task = task));
    try {
      await run();
    } catch (error) {
      this.stop();
      // A fault of our own, which the logs want to hear of.
      if (error instanceof Error) throw error;
      await utilService.handleRequestError(error as ErrorDict);
    }
  }

  stop(): void {
    runInAction(() => (this.task = null));
  }

  goToClassLink = (): void => window.location.assign(loginService.getClassLinkRedirectUri());

  /** The phone app has a sign-in of its own there, and hands on the result. */
  goToClever = async (): Promise<void> => {
    if (!isMobileWebviewApp()) {
      window.location.assign(loginService.getCleverRedirectUri(isInFrame()));
      return;
    }
    const parameters = { service: "clever" };
    const message = { namespace: NativeNamespace.Auth, action: "doSingleSignOn", parameters };
    if (!NativeBridge.canSendMessage(message)) return;
    try {
      const { idToken } = await NativeBridge.sendMessage<{ idToken: string }>(message);
      runInAction(() => (this.#cleverRequest = authService.handleCleverAuthOnMobile(idToken)));
    } catch (error) {
      showHostError(error);
    }
  };
}
