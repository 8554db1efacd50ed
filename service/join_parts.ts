import type { Subsystem } from "./subsystems";

/** A subsystem of several folders, in the order in which their schemas and demo data build on each other. */
export function joinParts(parts: readonly Subsystem[]): Subsystem {
  return {
    schema: parts.map(({ schema }) => schema).join("\n"),
    addRoutes(api, service) {
      for (const part of parts) part.addRoutes?.(api, service);
    },
    startWork(service) {
      const stops = parts.map((part) => part.startWork?.(service));
      return () => stops.forEach((stop) => stop?.());
    },
    makeDemoData(service) {
      for (const part of parts) part.makeDemoData?.(service);
    },
  };
}
