// Test files share workers, which load the packages only once. Each still has Kivora's own modules to itself, and finds
// the world as it was before the others.
import { afterAll, vi } from "vitest";
import "../src/core/store/free_writes";

vi.resetModules();

afterAll(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
  if (typeof document !== "undefined") emptyPage();
});

function emptyPage(): void {
  localStorage.clear();
  sessionStorage.clear();
  for (const cookie of document.cookie.split("; ")) {
    document.cookie = `${cookie.split("=")[0]}=; path=/; max-age=0`;
  }
  document.head.replaceChildren();
  document.body.replaceChildren();
  for (const { name } of [...document.documentElement.attributes])
    document.documentElement.removeAttribute(name);
  history.replaceState(null, "", "/");
}
