import { Component, type ErrorInfo, type ReactNode } from "react";
import { NativeBridge, NativeNamespace } from "../core/host/native_bridge";
import { StoreError } from "../core/store/store_error";
import { captureException, isErrorReportingOn } from "../core/tracking/error_reporting";
import { CrashPage } from "./crash_page";

interface Props {
  /** Others only say that an action came at the wrong time: the page can go on. */
  catchesStoreErrors?: boolean;
  children: ReactNode;
}

interface State {
  error?: unknown;
  isStuck?: boolean;
}

/** An error that is back so soon, again and again, comes from drawing the screen anew, and would for ever. */
const REPEATS_WITHIN_MS = 1000;
const MOST_REPEATS = 3;

/** Shows what to do when Kivora can't draw its screen; only a new start leaves it. */
export class AppErrorBoundary extends Component<Props, State> {
  override state: State = {};
  #lastCaught = -Infinity;
  #repeats = 0;

  static getDerivedStateFromError(error: unknown) {
    return { error };
  }

  override componentDidCatch(error: unknown, errorInfo: ErrorInfo): void {
    const message = {
      namespace: NativeNamespace.Initializer,
      action: "failedToRender",
      parameters: { error: String(error as Error), errorInfo, sentryInitialized: isErrorReportingOn() },
    };
    if (NativeBridge.canSendMessage(message)) void NativeBridge.sendMessage(message);
    captureException(error, { errorInfo });
    const isRepeated = performance.now() - this.#lastCaught < REPEATS_WITHIN_MS;
    this.#repeats = isRepeated ? this.#repeats + 1 : 0;
    this.#lastCaught = performance.now();
    if (this.#repeats >= MOST_REPEATS) this.setState({ isStuck: true });
  }

  override render(): ReactNode {
    const { error, isStuck } = this.state;
    const isFailure =
      error !== undefined && (this.props.catchesStoreErrors || !(error instanceof StoreError));
    return isFailure || isStuck ? <CrashPage /> : this.props.children;
  }
}
