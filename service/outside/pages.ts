/*
 * Builds the HTML that the played services share, using hono's html, which escapes inserted text
 * unless it is marked as raw. outsidePage sets a body into the common frame, and withLinks
 * prepares text for such a body: splitting at a captured pattern leaves the addresses at the odd
 * places, which become links. answerPage stands apart, as a bare page whose script reports a
 * result and closes.
 */
import { html, raw } from "hono/html";

type Html = ReturnType<typeof html>;

const STYLE = `
  body { font: 16px/24px system-ui, sans-serif; color: #333; background: #f2f5f8; margin: 0; }
  main { max-width: 640px; margin: 0 auto; padding: 24px 16px; overflow-wrap: anywhere; }
  .note { background: #f8c254; padding: 8px 16px; text-align: center; font-weight: 700; }
  .paper { display: block; width: 100%; box-sizing: border-box; background: #fff; border: 1px solid #d8dde3;
    border-radius: 12px; padding: 12px 16px; margin: 12px 0; font: inherit; text-align: left; color: inherit; }
  button { min-height: 44px; margin-right: 8px; padding: 8px 20px; border: 1px solid #396fbf; border-radius: 6px;
    background: #fff; color: #396fbf; font: inherit; font-weight: 700; cursor: pointer; }
  button:hover { border-color: #396fbf; background: #eef4fc; } button strong { color: #396fbf; }
  small { color: #5e6676; } pre { white-space: pre-wrap; font: inherit; margin: 8px 0; } a { color: #396fbf; }`;

/** A page that stands in for somebody else's. It says so at the top. */
export function outsidePage(title: string, note: string, body: Html) {
  return html`<!doctype html>
    <html lang="en">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <title>${title}</title>
        <style>
          ${raw(STYLE)}
        </style>
      </head>
      <body>
        <header class="note">${note}</header>
        <main>
          <h1>${title}</h1>
          ${body}
        </main>
      </body>
    </html>`;
}

/** A text whose addresses can be pressed, as in a mail. */
export const withLinks = (text: string) =>
  text
    .split(/(https?:\/\/\S+)/)
    .map((part, index) => (index % 2 ? html`<a href="${part}">${part}</a>` : part));

/** Hands a value to the page that opened this one, and closes. */
export function answerPage(origin: string, value: object) {
  const json = (data: unknown) => raw(JSON.stringify(data).replaceAll("<", "\\u003c"));
  // A pop-up has an opener; a frame has none and reports to its parent. The browser delivers the
  // message only if the receiver is at the given origin.
  return html`<!doctype html>
    <title>Done</title>
    <script>
      (window.opener ?? window.parent).postMessage(${json(value)}, ${json(origin)});
      window.close();
    </script>`;
}
