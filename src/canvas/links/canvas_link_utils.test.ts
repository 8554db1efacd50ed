/*
 * Checks the link functions against plain objects and a replaced request, so no canvas and no
 * network are needed. The first group follows a look-up from the request to the finished details.
 * The second follows what setExternalLink and the page setters leave on an object, including
 * answers that arrive after another change. The last table covers the step from one page to its
 * neighbour.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { getAsUser } from "../../core/api/request_as_user";
import { canvasLinkUtils } from "./canvas_link_utils";
import type { KivoraLink, LinkDetails } from "./kivora_link";

vi.mock("../../core/api/request_as_user", () => ({ getAsUser: vi.fn<typeof getAsUser>() }));

const ADDRESS = "https://www.plants.example/roots/deep";

/**
 * The two fields the functions touch are enough to stand for a canvas object.
 */
interface LinkedObject {
  kivoraLink?: KivoraLink | null;
  canvas?: object;
}

/**
 * Takes partial details, so each test names only the fields it depends on.
 */
function reply(details: Partial<LinkDetails>): void {
  vi.mocked(getAsUser).mockResolvedValue(details);
}

describe("looking a web address up", () => {
  // The void matters: mockReset returns the mock, and Vitest would take a function returned from
  // beforeEach for a clean-up and call it.
  beforeEach(() => void vi.mocked(getAsUser).mockReset());

  it.each([
    [ADDRESS, "Plants.example"],
    ["http://www.plants.example", "Plants.example"],
    ["plants.example/a", "Plants.example"],
  ])("names %s after its host when it has no title", async (address, title) => {
    reply({ url_status: "ok_url" });
    expect(await canvasLinkUtils.getURLLinkDetails(address)).toMatchObject({ url: address, title });
  });

  it("asks with the sign-in, and makes the picture one that can be shown", async () => {
    reply({ url_status: "ok_url", title: "Roots", encoded_image: "aGk=", image_filetype: "image/png" });
    const details = await canvasLinkUtils.getURLLinkDetails(ADDRESS, undefined, true);
    expect(details).toMatchObject({ title: "Roots", encoded_image: "data:image/png;base64,aGk=" });
    // The one flag passed as true sets both screenshot and send_data.
    expect(getAsUser).toHaveBeenCalledWith("/api/util/link_details", {
      url: ADDRESS,
      screenshot: true,
      send_data: true,
    });
  });

  // Without a lookup the very error of the request reaches the caller. With one, the same error
  // turns into details with the status "network_error" and the substitute picture.
  it("fails with the request, but not with a look-up of the caller", async () => {
    const error = new Error("offline");
    vi.mocked(getAsUser).mockRejectedValue(error);
    await expect(canvasLinkUtils.getURLLinkDetails(ADDRESS)).rejects.toBe(error);
    const details = await canvasLinkUtils.getURLLinkDetails(ADDRESS, () => Promise.reject(error));
    const encoded_image = expect.stringContaining("no_image");
    expect(details).toEqual({ url_status: "network_error", url: ADDRESS, encoded_image });
  });
});

describe("linking an object", () => {
  // "bad_url" still links, but without the title "Roots" that the service sent along. Where
  // undefined is expected, the link must stay null as it was.
  it.each([
    ["ok_url", { title: "Roots", url: ADDRESS }],
    ["bad_url", { url: ADDRESS }],
    ["bad_words_url", undefined],
    ["links_disabled", undefined],
    ["network_error", undefined],
  ])("follows the service's answer %s", async (url_status, externalLinkDetails) => {
    const object: LinkedObject = { kivoraLink: null };
    reply({ url_status, title: "Roots" });
    const details = await canvasLinkUtils.setExternalLink(object, ADDRESS);
    expect(details.url_status).toBe(url_status);
    const link = externalLinkDetails && { type: "external", destination: ADDRESS, externalLinkDetails };
    expect(object.kivoraLink).toEqual(link ?? null);
  });

  it("drops an answer that comes too late", async () => {
    // Starts a look-up, changes something before its answer can be handled, and then returns the
    // address the object ended up with. setExternalLink runs up to its first await at once, so
    // meanwhile comes after its start has been counted.
    const slowly = async (object: LinkedObject, meanwhile: () => void) => {
      const lookup = () => Promise.resolve({ url_status: "ok_url", url: "" });
      const linked = canvasLinkUtils.setExternalLink(object, "slow.example", lookup);
      meanwhile();
      await linked;
      return canvasLinkUtils.getLinkURL(object);
    };
    // On a canvas from the start, so that leaving it can be noticed.
    const object: LinkedObject = { canvas: {} };
    expect(await slowly(object, () => {})).toBe("slow.example");
    expect(await slowly(object, () => canvasLinkUtils.removeLinkFromObject(object))).toBeUndefined();
    expect(await slowly(object, () => canvasLinkUtils.setRelativeLink(object, "next_page"))).toBeUndefined();
    // Leaving the canvas changes no link and so isn't counted; it has to be noticed by itself. The
    // relative link from the step before is still there afterwards.
    expect(await slowly(object, () => delete object.canvas)).toBeUndefined();
    expect(canvasLinkUtils.getRelativePage(object)).toBe("next_page");
  });

  it("tells pages from addresses", () => {
    const object: LinkedObject = {};
    // An empty id is ignored and doesn't make a link to nowhere.
    canvasLinkUtils.setAbsoluteLink(object, "");
    expect(canvasLinkUtils.isObjectLinked(object)).toBe(false);
    canvasLinkUtils.setAbsoluteLink(object, "page-link");
    // Taken off the object to be called on their own, which works because none of them uses this.
    const { getAbsolutePage, getLinkURL, getRelativePage, isObjectLinked } = canvasLinkUtils;
    expect([
      isObjectLinked(object),
      getAbsolutePage(object),
      getRelativePage(object),
      getLinkURL(object),
    ]).toEqual([true, "page-link", undefined, undefined]);
    // A link of an unknown type counts as no link.
    expect(isObjectLinked({ kivoraLink: { type: "other" } as never })).toBe(false);
  });
});

// Indexes start at 0, so page 2 is the last of three and has no next one.
it.each([
  ["next_page", 1, { linkedPageIndex: 2, title: "Next Page" }],
  ["next_page", 2, { linkedPageIndex: -1, title: "Deleted Page" }],
  ["prev_page", 1, { linkedPageIndex: 0, title: "Previous Page" }],
  ["prev_page", 0, { linkedPageIndex: -1, title: "Deleted Page" }],
])("%s from page %i of three", (type, index, target) => {
  expect(canvasLinkUtils.getRelativePageIndexAndTitle(type, index, 3)).toEqual(target);
});
