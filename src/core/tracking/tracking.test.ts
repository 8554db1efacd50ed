/*
 * Checks what is left of ids, secrets and people's words once addresses and requests are made
 * ready for reports, and that a visitor's name and sampling survive a reload. The scrubbing tests
 * compare whole results, except for nested addresses, where it only matters that the secret is
 * gone. The visitor test loads its module itself, after the storage is in place.
 */
import { expect, test, vi } from "vitest";
import { hideSecrets, scrubGraphqlBody, scrubIds, scrubUrl } from "./scrubbing";

const uuid = "6f1c2d3e-0a1b-4c2d-8e3f-0123456789ab";

// An id is replaced only with a word before it, which is why the bare UUID stays. "class.7" has a
// word, but neither of the two id forms.
test.each([
  [`class.${uuid}`, ":classId"],
  [`person.${uuid.replaceAll("-", "_")}`, ":personId"],
  ["conv01ARZ3NDEKTSV4RRFFQ69G5FAV", ":convId"],
  [uuid, uuid],
  ["class.7", "class.7"],
])("%s is reported as %s", (text, scrubbed) => {
  expect(scrubIds(text)).toBe(scrubbed);
});

// In the first case the path is "/" and the hash "#/class/…?tab=1", so the route moves behind "/H"
// and "tab=1" becomes the query.
test.each([
  [`/#/class/class.${uuid}?tab=1`, "/H/class/:classId?tab=1"],
  [`/c/conv.${uuid},class.${uuid}?class=7`, "/c/:convId,:classId?class=7"],
  ["/#/change_password/s3cret", "/H/change_password/:secret"],
  ["/#/checkCoteacherToken/class.7/s3cret", "/H/checkCoteacherToken/class.7/:secret"],
  ["/#/try_kivora/invite.7/s3cret/prompt.7/s3cret", "/H/try_kivora/:secret"],
  ["/sso?code=s3cret&next=1", "/sso?code=:secret&next=1"],
])("the address %s is reported as %s", (address, scrubbed) => {
  expect(scrubUrl(`https://kivora.test${address}`)).toBe(`https://kivora.test${scrubbed}`);
});

test("an address that is none stays as it is", () => {
  expect(scrubUrl("about")).toBe("about");
  // Encoded parts are decoded, scrubbed and encoded again: "%2Fx%3Ftoken%3Ds3cret%26a%3D1" is read
  // as "/x?token=s3cret&a=1". The last address needs that twice. "1%26s3cret" must go before
  // decoding, or its "&" would cut the value short.
  for (const place of [
    "#/family_invite/s3cret/true",
    "api/invite/family/get?family_invite_id=s3cret",
    "#/x?data=s3cret",
    "#/x?password=1%26s3cret",
    "#/change_password/1%2Fs3cret",
    "#/login/%2Fclass%2Fclass.7%2Faccept_coteacher_invitation%2Fs3cret%3Fa",
    "#/login/%2Fx%3Ftoken%3Ds3cret%26a%3D1?role=teacher",
    `#/switch_account/?brevolinref=${encodeURIComponent("http://localhost/#/login/%2Ffamily_invite%2Fs3cret")}`,
  ]) {
    expect(hideSecrets(`http://localhost/${place}`)).not.toContain("s3cret");
  }
});

test("what people write never leaves with a GraphQL request", () => {
  const variables = { input: { conversationId: `conv.${uuid}`, content: "Dear Sam" } };
  expect(scrubGraphqlBody(JSON.stringify({ query: "mutation", variables }))).toEqual({
    gqlBody: { query: "mutation", variables: { input: { conversationId: ":convId" } } },
  });
  expect(scrubGraphqlBody("a=1")).toEqual({ unparsedGqlBody: "a=1" });
});

test("a visitor keeps one name and one lot over all loads of the page", async () => {
  const kept = new Map<string, string>();
  vi.stubGlobal("sessionStorage", {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: (key: string, text: string) => kept.set(key, text),
  });
  const { getVisitorId, isInSample } = await import("./visitor");
  const id = getVisitorId();
  // The next import runs the module afresh, as a page load does, while `kept` lives on.
  vi.resetModules();
  const next = await import("./visitor");
  expect(next.getVisitorId()).toBe(id);
  const lots = [0, 25, 50, 75, 100].map(isInSample);
  expect(lots).toEqual([0, 25, 50, 75, 100].map(next.isInSample));
  // A lot is at least 0 and below 100, so 0 per cent takes nobody and 100 takes everybody.
  expect([lots[0], lots[4]]).toEqual([false, true]);
});
