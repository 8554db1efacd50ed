import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { FullScreenSpinner } from "../design/core/full_screen_spinner";
import { haveStoresStarted } from "./start_stores";

/** Holds the page back until the stores can answer. */
export const StoresGate = observer(function StoresGate({ children }: { children: ReactNode }) {
  return haveStoresStarted() ? children : <FullScreenSpinner />;
});
