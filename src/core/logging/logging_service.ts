/*
 * Sets up two loggers over one reporter: the shared one reports up to the info level, the one for
 * captured failures errors alone. Outside test environments both leave the console silent unless a
 * stored level says otherwise. Loading the module is enough to start listening for uncaught errors
 * and unhandled rejections.
 */
import { isTestEnvironment } from "../environment/environment";
import { getErrorStack, getErrorText } from "./log_format";
import { reportLog } from "./log_reports";
import { Logger, LogLevel } from "./logger";

const isTest = isTestEnvironment(globalThis.location?.host ?? "");

/** The logger that all code shares. */
export const loggingService = new Logger({
  prefix: "[TEST_ENV_ONLY]:",
  logLevel: isTest ? LogLevel.LOG : LogLevel.NONE,
  reportLevel: LogLevel.INFO,
  reporter: reportLog,
});

const errorCaptureLogger = new Logger({
  prefix: "[ERROR Capturing]:",
  logLevel: isTest ? LogLevel.ERROR : LogLevel.NONE,
  reportLevel: LogLevel.ERROR,
  reporter: reportLog,
});

/** For the failures that error boundaries catch. */
export function reportRenderError(error: unknown, componentStack: string, componentName: string): void {
  errorCaptureLogger.error(getErrorText(error), {
    error_body: getErrorStack(error, componentStack),
    react_component: componentName,
  });
}

globalThis.window?.addEventListener("error", (event) => {
  errorCaptureLogger.error(event.message, { error_body: getErrorStack(event) });
});

globalThis.window?.addEventListener("unhandledrejection", (event) => {
  // A promise may be rejected with nothing, or with something falsy such as 0. The event itself is
  // described then.
  const reason: unknown = event.reason || event;
  errorCaptureLogger.error(getErrorText(reason), { error_body: getErrorStack(reason) });
});
