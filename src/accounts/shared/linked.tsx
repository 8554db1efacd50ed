import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { Show } from "../../console/elements/show";
import { BackendError } from "../../core/api/api_error";
import type { Loaded } from "../../core/store/loaded";
import { EndedLink } from "./form_page";

interface LinkedProps<Value> {
  loaded: Loaded<Value>;
  /** What to do once it has ended, where the service's own words don't say it. */
  ended?: ReactNode;
  children: (value: Value) => ReactNode;
}

/** What a link leads to. The service knows when it has ended; whatever else went wrong can be tried again. */
export const Linked = observer(function Linked<Value>({ loaded, ended, children }: LinkedProps<Value>) {
  const { error } = loaded;
  if (!(error instanceof BackendError)) return <Show loaded={loaded}>{children}</Show>;
  if (ended) return <EndedLink>{ended}</EndedLink>;
  const { error_title, error_message } = error.errorDict;
  return <EndedLink title={error_title}>{error_message}</EndedLink>;
}) as <Value>(props: LinkedProps<Value>) => ReactNode;
