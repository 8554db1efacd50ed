import { Component, type ErrorInfo, type ReactNode } from "react";
import { reportRenderError } from "../../core/logging/logging_service";
import { captureException } from "../../core/tracking/error_reporting";
import { forgetFailures, IsMissed } from "../../core/utils/load_on_demand";

interface Props {
  /** Tells in the reports which part failed. */
  name: string;
  /** Stands in its place from then on. */
  fallback?: ReactNode;
  onError?: () => void;
  children: ReactNode;
}

/** Keeps the rest of the page working when one part of it can't be drawn. */
export class ErrorBoundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    captureException(error);
    reportRenderError(error, componentStack ?? "", this.props.name);
    if (!this.props.onError) return;
    forgetFailures();
    this.props.onError();
  }

  override render(): ReactNode {
    const { fallback, onError, children } = this.props;
    if (this.state.hasFailed) return fallback;
    return onError ? <IsMissed value>{children}</IsMissed> : children;
  }
}
