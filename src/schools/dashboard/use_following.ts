import { useEffect, useState } from "react";
import { Loaded } from "../../core/store/loaded";
import type { SchoolDashboard } from "./school_dashboard";

/** For an observer that tells something of the school beside its rows: it is asked again whenever these are. */
export function useFollowing<Value>(
  { changes }: SchoolDashboard,
  request: () => Promise<Value>,
): Loaded<Value> {
  const [loaded] = useState(() => new Loaded(request, { whenNeeded: true }));
  useEffect(() => void loaded.load(), [loaded, changes]);
  return loaded;
}
