import { Suspense, useState, type ReactNode } from "react";
import { ErrorBoundary } from "../core/error_boundary";
import { tellFailure } from "./tell_failure";

interface LatePartProps {
  /** Names the part in reports. */
  name: string;
  isNeeded: boolean;
  /** Stands in its place until then, and when it doesn't come. */
  fallback?: ReactNode;
  /** Nobody has asked for it: when it doesn't come, it is only missing. */
  isSilent?: boolean;
  /** It didn't come. */
  onFailure?: () => void;
  /** A `lazyComponent`. */
  children: ReactNode;
}

/**
 * A part of a screen whose script comes when it is first needed. From then on it stays, and draws or hides itself. When
 * the script doesn't come, an alert says so, and the next need asks for it again.
 */
export function LatePart({ name, isNeeded, fallback, isSilent, onFailure, children }: LatePartProps) {
  const [stage, setStage] = useState<"waiting" | "shown" | "failed">("waiting");
  if (isNeeded && stage === "waiting") setStage("shown");
  if (!isNeeded && stage === "failed") setStage("waiting");
  if (stage !== "shown") return fallback;
  const giveUp = () => {
    setStage("failed");
    if (!isSilent) void tellFailure();
    onFailure?.();
  };
  return (
    <ErrorBoundary name={name} onError={giveUp}>
      <Suspense fallback={fallback}>{children}</Suspense>
    </ErrorBoundary>
  );
}
