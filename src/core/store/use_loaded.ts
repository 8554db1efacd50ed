import { useEffect, useState } from "react";
import { Loaded } from "./loaded";

/** For a component by itself. React may begin it several times until it stands: only then the service is asked, once. */
export function useLoaded<Value>(request: () => Promise<Value>): Loaded<Value> {
  const [loaded] = useState(() => new Loaded(request, { whenNeeded: true }));
  useEffect(() => void loaded.ensure(), [loaded]);
  return loaded;
}
