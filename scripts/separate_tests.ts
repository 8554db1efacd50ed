// Test files share workers, which load the packages only once. Each still has Kivora's own modules to itself, and finds
// the world as it was before the others.
import { afterAll, vi } from "vitest";

vi.resetModules();

afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});
