import { observable } from "mobx";
import { tellError } from "../../console/alerts/or_tell";
import { isMobileWebviewApp } from "../../core/environment/environment";
import { NativeBridge, NativeNamespace } from "../../core/host/native_bridge";
import { authService } from "../requests/auth_service";
import { loginService } from "../requests/login_service";
import { showHostError } from "./host_error";
import { isInFrame } from "../../core/environment/is_in_frame";

type Task = "signIn" | "signUp" | "google" | "clever" | "code" | "join";

/** What goes on while somebody signs in. One thing at a time, so that nobody comes in twice. */
export class SignInWork {
  @observable accessor task: Task | null = null;

  get isBusy(): boolean {
    return this.task !== null;
  }

  /** The button of the form shows Clever's work, too: its own is a link. */
  get isSigningIn(): boolean {
    return this.task === "signIn" || this.task === "clever";
  }

  /** The mark stays while the page leaves. A refusal takes it away and is told. */
  async attempt(task: Task, run: () => Promise<unknown>): Promise<void> {
    if (this.isBusy) return;
    this.task = task;
    try {
      await run();
    } catch (error) {
      this.stop();
      await tellError(error);
    }
  }

  stop(): void {
    this.task = null;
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
    let code: string;
    try {
      code = (await NativeBridge.sendMessage<{ idToken: string }>(message)).idToken;
    } catch (error) {
      showHostError(error);
      return;
    }
    await this.attempt("clever", async () => {
      await authService.handleCleverAuthOnMobile(code);
      this.stop();
    });
  };
}
