import { opensHere } from "../../core/utils/open_url";
import { isLibraryPage } from "./frame";

/**
 * Links and searches in a page of the library are left to the console, whose address has an entry for each. If the frame turned
 * its pages itself, the browser's way back would turn them alone.
 */
export function watchPageTurns(page: Window, turn: (path: string) => void): void {
  const take = (event: Event, address: URL) => {
    if (!isLibraryPage(address)) return;
    event.preventDefault();
    turn(`${address.pathname}${address.search}`);
  };
  page.addEventListener("click", (event) => {
    const link = (event.target as Element).closest("a");
    const isFollowed = link && opensHere(event, link.target) && !link.hash && URL.canParse(link.href);
    if (isFollowed) take(event, new URL(link.href));
  });
  page.addEventListener("submit", (event) => {
    const form = event.target as HTMLFormElement;
    if (event.defaultPrevented || form.method !== "get") return;
    const address = new URL(form.action);
    address.search = String(new URLSearchParams([...new FormData(form)] as [string, string][]));
    take(event, address);
  });
}
