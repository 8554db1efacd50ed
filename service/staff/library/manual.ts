/*
 * Answers with a fixed HTML page that tells staff how library pages are written as JSON and how
 * they go from Latest by way of Beta to production. Nothing from the request goes into the text;
 * the request only lends the context that makes the answer.
 */
import type { StaffRequest } from "../rights";

/** How the pages of the library are written. */
const MANUAL = `<!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>Pages of the activity library</title>
<style>body{max-width:720px;margin:24px auto;padding:0 16px;font:17px/1.5 sans-serif;color:#333}
pre{overflow:auto;padding:16px;background:#f5f5f5}</style>
<h1>Pages of the activity library</h1>
<p>Each page is a JSON record. What is left empty stays as it always is.</p>
<pre>{
    "title": "Community Library",
    "introduction": "Words above the first activities.",
    "boards": [
        { "title": "For rainy days", "prompt_ids": ["prompt.…", "prompt.…"] }
    ]
}</pre>
<p>A board shows activities in your order, above all others. Those that don't stand in that library are left out.</p>
<h2>From Latest to all teachers</h2>
<p>Change a page on Latest and copy it to Beta. Look at it there before you push:</p>
<ul><li><a href="/pages/activity_library/community?environment=beta">The community's page on Beta</a></li>
<li><a href="/pages/activity_library/kivora?environment=beta">Kivora's lessons on Beta</a></li></ul>
<p>A push replaces all pages of production by those of Beta. Teachers see them at once.</p></html>`;

export function manual({ context }: StaffRequest): Response | Promise<Response> {
  // The policy blocks whatever it doesn't name, so the page's style element needs 'unsafe-inline',
  // and a script or picture added to the page would not load until it is allowed here. With
  // no-store, browsers keep no copy that could outlive a change of the text.
  return context.html(MANUAL, 200, {
    "cache-control": "no-store",
    "content-security-policy": "default-src 'none'; style-src 'unsafe-inline'",
  });
}
