import { html } from "hono/html";
import { printSheets } from "./print_sheets";

/** Where the browser itself opens an address, nothing else is there to say what is wrong, and to lead on. */
export function refusalPage(title: string, message = "") {
  const sheet = html`<h1>${title}</h1>
    ${message && html`<p>${message}</p>`}
    <a class="button" href="/">Go to Kivora</a>`;
  return printSheets(title, [sheet]);
}
