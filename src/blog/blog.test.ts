/*
 * Starts a blog while each request fails with status 500, then brings the working `fetch` back and
 * expects one click to load both dashboard and posts.
 */
import { autorun } from "mobx";
import { expect, test, vi } from "vitest";
import { DEMO_BLOGS } from "../../service/blog/demo";
import { startTestPage } from "../core/store/test_page";

test("a blog that didn't come is there with the next press, and its posts with it", async () => {
  await startTestPage();
  vi.stubGlobal("window", document.defaultView);
  const { fetch } = globalThis;
  vi.stubGlobal("fetch", () => Promise.resolve(new Response(null, { status: 500 })));
  const { Blog } = await import("./blog");
  const blog = new Blog(DEMO_BLOGS.open);
  const end = blog.start();
  const look = autorun(() => blog.dashboard);
  // Both failures must have arrived before `fetch` is restored, or the click would have nothing to
  // repeat.
  await expect.poll(() => blog.loadedDashboard.error && blog.posts?.hasFailed).toBe(true);

  vi.stubGlobal("fetch", fetch);
  document.body.click();
  await expect.poll(() => blog.dashboard?.blog.subdomain).toBe(DEMO_BLOGS.open);
  await expect.poll(() => blog.posts?.items.length).toBeGreaterThan(0);
  look();
  end();
});
