import { useEffect, useState } from "react";
import { TaskPolling } from "./task_polling";

/** A polling that ends with the component; read it in an observer. */
export function useTaskPolling(): TaskPolling {
  const [polling] = useState(() => new TaskPolling());
  useEffect(() => () => polling.stopPolling(), [polling]);
  return polling;
}
