import type { RouteParams } from "./console_route";
import { decode } from "./search";

interface Segment {
  text: string;
  isParameter: boolean;
  isOptional: boolean;
  /** Takes the rest of the path, slashes included. */
  isRest: boolean;
}

/** A path pattern such as "/class/:classId/activities/:subpath*?". */
export class PathPattern {
  readonly #segments: Segment[];

  constructor(readonly pattern: string) {
    this.#segments = split(pattern).map((segment) => {
      const parameter = /^:(\w+)(\*?)(\??)$/.exec(segment);
      return {
        text: parameter?.[1] ?? segment,
        isParameter: Boolean(parameter),
        isRest: parameter?.[2] === "*",
        isOptional: parameter?.[3] === "?",
      };
    });
  }

  /** The path is split before it is decoded, so an encoded slash stays within its parameter. */
  match = (path: string): RouteParams | null => {
    const parts = split(path);
    const params: RouteParams = {};
    for (const segment of this.#segments) {
      if (segment.isRest) {
        if (!parts.length && !segment.isOptional) return null;
        if (parts.length) params[segment.text] = parts.splice(0).map(decode).join("/");
        continue;
      }
      const part = parts.shift();
      if (part === undefined) {
        if (!segment.isOptional) return null;
      } else if (segment.isParameter) {
        params[segment.text] = decode(part);
      } else if (segment.text !== decode(part)) {
        return null;
      }
    }
    return parts.length ? null : params;
  };
}

/** A final slash makes no difference. */
function split(path: string): string[] {
  const parts = path.split("/").slice(1);
  if (parts.at(-1) === "") parts.pop();
  return parts;
}
