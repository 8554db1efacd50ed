/**
 * Sends what is logged two ways: to the console, and to a reporter that whoever creates the logger
 * hands in. Each way has its own threshold, and a message passes when the number of its level is
 * no higher, so 2 lets errors and warnings through. A level kept in local storage overrides the
 * console's threshold alone. Running timers are shared by all loggers of the page, and ending one
 * writes its elapsed milliseconds along the same two ways.
 */
export const LogLevel = { NONE: 0, ERROR: 1, WARN: 2, INFO: 3, LOG: 4, DEBUG: 5, TRACE: 6 } as const;
export type LogLevel = (typeof LogLevel)[keyof typeof LogLevel];

/**
 * The place of a name is the number of its level, so the order must follow `LogLevel`:
 * `LEVEL_NAMES[2]` is "warn".
 */
const LEVEL_NAMES = ["none", "error", "warn", "info", "log", "debug", "trace"] as const;
type LogLevelName = (typeof LEVEL_NAMES)[number];

export type LogReporter = (message: string, data: unknown, level: LogLevelName, elapsedTime?: number) => void;

interface LoggerOptions {
  /** Up to which level the console shows messages. */
  logLevel?: number;
  /** Up to which level messages are reported. */
  reportLevel?: number;
  reporter?: LogReporter;
  prefix?: string;
}

/** When each running timer was started: a timer may be ended through another logger than the one that started it. */
const timers = new Map<string, number>();

export class Logger {
  readonly #logLevel: number;
  readonly #reportLevel: number;
  readonly #reporter: LogReporter;
  readonly #prefix: string;

  constructor(options: LoggerOptions = {}) {
    this.#logLevel = options.logLevel ?? LogLevel.INFO;
    this.#reportLevel = options.reportLevel ?? LogLevel.WARN;
    this.#reporter = options.reporter ?? (() => {});
    this.#prefix = options.prefix ?? "";
  }

  /**
   * Arrow functions in fields keep their `this`, so they can be handed on as bare callbacks.
   */
  error = (message: string, data?: unknown) => this.#write(LogLevel.ERROR, message, data);
  warn = (message: string, data?: unknown) => this.#write(LogLevel.WARN, message, data);
  info = (message: string, data?: unknown) => this.#write(LogLevel.INFO, message, data);
  log = (message: string, data?: unknown) => this.#write(LogLevel.LOG, message, data);
  debug = (message: string, data?: unknown) => this.#write(LogLevel.DEBUG, message, data);
  trace = (message: string, data?: unknown) => this.#write(LogLevel.TRACE, message, data);

  time(name: string): void {
    // Starting a name that is already running replaces its start, and the time then counts from
    // the later call.
    timers.set(name, Date.now());
  }

  hasTimer(name: string): boolean {
    return timers.has(name);
  }

  timeEnd = (name: string, data?: unknown) => this.#endTimer(LogLevel.INFO, name, data);
  timeError = (name: string, data?: unknown) => this.#endTimer(LogLevel.ERROR, name, data);

  /** Anybody can make a page speak up: `localStorage.log_level = 6`. */
  getLogLevel(): number | string {
    // Browsers that deny storage throw on the mere access to it. A stored "0" still counts, as
    // `??` only passes over null and undefined.
    try {
      return globalThis.localStorage?.getItem("log_level") ?? this.#logLevel;
    } catch {
      return this.#logLevel;
    }
  }

  #write(level: LogLevel, message: string, data?: unknown, elapsedTime?: number): void {
    this.#show(level, message, data, elapsedTime);
    if (this.#reportLevel >= level) this.#reporter(message, data, LEVEL_NAMES[level], elapsedTime);
  }

  #show(level: LogLevel, message: string, data?: unknown, elapsedTime?: number): void {
    // A stored level that is no number holds nothing back.
    if (Number(this.getLogLevel()) < level) return;
    const name = LEVEL_NAMES[level] as Exclude<LogLevelName, "none">;
    console[name](...[this.#prefix, message, data, elapsedTime].filter(Boolean));
  }

  #endTimer(level: LogLevel, name: string, data?: unknown): void {
    const start = timers.get(name);
    if (start === undefined) {
      this.#show(level, `Timer '${name}' does not exist`);
      return;
    }
    // Removed before writing, so a second end of the same timer finds none and is shown but not
    // reported.
    timers.delete(name);
    this.#write(level, name, data, Date.now() - start);
  }
}
