export const MAX_ARGUMENT_LENGTH = 1000;

/**
 * JSON leaves errors empty: their members are not enumerable. To name these isn't enough where a package has brought its own
 * `JSON.stringify`, as the one that reads PDFs does.
 */
function errorsInWords() {
  const shown = new Set<Error>();
  return function show(_key: string, value: unknown): unknown {
    if (!(value instanceof Error)) return value;
    // It may hold itself, as what has caused its cause.
    if (shown.has(value)) return value.message;
    shown.add(value);
    const names = Object.getOwnPropertyNames(value) as (keyof Error)[];
    return JSON.stringify(Object.fromEntries(names.map((name) => [name, value[name]])), show);
  };
}

/** Turns whatever was logged into a flat record of texts. */
export function formatLoggingData(data: unknown = {}, maximumLength?: number): Record<string, unknown> {
  const textOf = (value: unknown) =>
    (typeof value === "string" ? value : JSON.stringify(value, errorsInWords(), 2))?.slice(0, maximumLength);
  try {
    if (data === null) throw new TypeError("Nothing to format");
    if (Array.isArray(data)) {
      return Object.fromEntries(data.map((element, index) => [`data_arg_${index}`, textOf(element)]));
    }
    if (typeof data === "object") {
      return Object.fromEntries(Object.entries(data).map(([key, value]) => [key, textOf(value)]));
    }
    return { data: typeof data === "string" ? textOf(data) : data };
  } catch {
    return { data: "Failed to parse arguments." };
  }
}

/** What is known of where an error, or an event that carries one, came from. */
export function getErrorStack(error: unknown, componentStack?: string): string {
  const event = (error ?? {}) as Partial<Error & ErrorEvent>;
  const { stack } = (event.error ?? event) as Partial<Error>;
  return [
    event.name && `${event.name}:`,
    event.message && `${event.message}:`,
    event.filename && `\nIn file ${event.filename}`,
    event.lineno && `\nOn line ${event.lineno}, column ${event.colno}`,
    componentStack && `\nIn Components:\n${componentStack}`,
    stack && `\nIn Functions:\n${stack}`,
  ]
    .filter(Boolean)
    .join("");
}

/** What was thrown need not be an error. */
export function getErrorText(thrown: unknown): string {
  if (thrown === null) return "";
  try {
    if (typeof thrown === "object") {
      const { message, arguments: args, type, name } = thrown as Record<string, unknown>;
      return JSON.stringify({ message, arguments: args, type, name });
    }
  } catch {
    // What can't be written as JSON is still worth its text.
  }
  return String(thrown as string);
}
