import { rateLimiter } from "../utils/rate_limiter";
import { formatLoggingData, MAX_ARGUMENT_LENGTH } from "./log_format";
import type { LogReporter } from "./logger";

/** Known noise of browsers, networks and extensions that nobody can act on. */
const IGNORED_MESSAGES = [
  "No activity within 45000 milliseconds",
  "Cannot read property 'collection' of null",
  "TypeError: abortController is undefined",
  "Script error",
  "Error in body stream",
  "The expression cannot be converted to return the specified type.",
];

type PostReport = (
  path: string,
  params: Record<string, unknown>,
  options: { onlyNow: boolean },
) => Promise<unknown>;

/**
 * The REST client logs and the logger reports through the REST client, so the page hands it over when both are
 * there. What was logged earlier waits for it.
 */
export let sendLogReportsWith: (post: PostReport) => void;
const postReport = new Promise<PostReport>((resolve) => {
  sendLogReportsWith = resolve;
});

/** A lost report must not become an error that is reported in turn. */
const sendReport = rateLimiter(async (params: Record<string, unknown>) => {
  const post = await postReport;
  await post("/api/debug/log", params, { onlyNow: true }).catch(() => {});
}, 500);

export const reportLog: LogReporter = (message, data, level, elapsedTime) => {
  const msg = message.slice(0, MAX_ARGUMENT_LENGTH);
  if (IGNORED_MESSAGES.some((ignored) => msg.includes(ignored))) return;
  void sendReport({
    ...formatLoggingData(data, MAX_ARGUMENT_LENGTH),
    msg,
    level,
    client_timestamp: Date.now(),
    elapsed_time: elapsedTime,
  });
};
