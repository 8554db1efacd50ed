import { useEffect, useState } from "react";
import { Loaded, type LoadedOptions } from "./loaded";

/** For a component by itself. React may begin it several times until it stands: only then the service is asked, once. */
export function useLoaded<Value>(
  request: () => Promise<Value>,
  options?: Pick<LoadedOptions, "tell">,
): Loaded<Value> {
  const [loaded] = useState(() => new Loaded(request, { ...options, whenNeeded: true }));
  useEffect(() => void loaded.ensure(), [loaded]);
  return loaded;
}
