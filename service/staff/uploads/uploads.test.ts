/*
 * Uploads files as staff and fetches them back from the address in the answer, to check the
 * headers they are sent with. The content is the same script each time, so what differs between
 * the cases comes from the file's name and the two flags in the query.
 */
import { expect, test } from "vitest";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();

async function upload(name: string, query = ""): Promise<Headers> {
  const body = new FormData();
  body.set("file", new File(["<script>alert(1)</script>"], name));
  const reply = await kivora.as(DEMO.staff).fetch(`/api/admin/tool/upload_static_file?${query}`, {
    method: "POST",
    body,
  });
  const { response } = (await reply.json()) as { response: { url: string } };
  expect(new URL(response.url).origin).toBe(kivora.service.filesOrigin);
  // This fetch is a plain one without the staff session, as the file has to be open to everybody.
  const file = await fetch(response.url);
  expect(await file.text()).toContain("alert");
  return file.headers;
}

test("a file is open to all, but never as a page", async () => {
  // None of these may open in the browser. Makefile has no extension at all and is stored as bin.
  for (const name of ["page.html", "Makefile", "note.pages", "run.js", "page.xhtml"]) {
    const headers = await upload(name);
    expect([name, headers.get("content-type")]).toEqual([name, "application/octet-stream"]);
    expect(headers.get("content-disposition")).toContain("attachment");
  }
  // The extension is put in lower case before it is judged. A drawing is shown and not saved, but
  // under a sandbox policy.
  const drawing = await upload("logo.SVG");
  expect(drawing.get("content-security-policy")).toBe("sandbox");
  expect(drawing.get("content-disposition")).toBeNull();
});

test("pictures are shown and kept, unless staff want it otherwise", async () => {
  const shown = await upload("a.png", "is_download=false&should_not_cache=false");
  expect([shown.get("content-type"), shown.get("content-disposition")]).toEqual(["image/png", null]);
  expect(shown.get("cache-control")).toContain("immutable");
  const saved = await upload("Class photo.png", "is_download=true&should_not_cache=true");
  // The file is saved under the name it was uploaded with, its space encoded as %20.
  expect(saved.get("content-disposition")).toContain("Class%20photo.png");
  expect(saved.get("cache-control")).toBe("no-cache");
});

test("without a file there is nothing to show", async () => {
  expect((await kivora.as(DEMO.staff).post("/api/admin/tool/upload_static_file")).outcome).toBe(400);
});
