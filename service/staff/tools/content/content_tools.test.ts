/*
 * Tests the blocklists from both ends: through the staff routes that change them, and through what
 * teachers can then do with links, blogs and schools. The first test follows one word from its
 * adding to its removal. The second leaves the routes aside and checks by examples where the
 * matching of `hasBlockedWord` begins and ends.
 */
import { expect, test } from "vitest";
import { BLOCKLISTS, hasBlockedWord, isRudeCode } from "../../../people/blocked_words";
import { DEMO } from "../../../people/demo";
import { startTestService } from "../../../test_service";

const kivora = await startTestService();
const { db } = kivora.service;
const staff = kivora.as(DEMO.staff);
const teacher = kivora.as(DEMO.teacher);
const tool = "/api/admin/tool/update_bad_words";
const bad_words_list_id = "default_bad_words";
const { blog_id } = db.get<{ blog_id: string }>("SELECT blog_id FROM blog WHERE class_id = @id", {
  id: DEMO.room12,
})!;

test("a word on the list keeps links, names and codes away from children, until it is taken off", async () => {
  // Gathers five effects of the list in a fixed order: link, blog name, subdomain, school name,
  // code. The spellings differ in case and neighbours on purpose, and in the code the word stands
  // inside other letters.
  const outcomes = async () => {
    const link = await teacher.get("/api/util/link_details", { url: "https://frumpy.test/page" });
    const school = {
      school_name: "The FRUMPY  School",
      city: "Leeds",
      state: "ENG",
      country: "UK",
      associate_to_user: true,
    };
    return [
      link.response.url_status,
      (await teacher.post("/api/class/blog/edit", { blog_id, name: "Our frumpy blog" })).outcome,
      (await teacher.get("/api/class/blog/subdomain_available", { subdomain: "a-frumpy-one" })).response
        .available,
      (await teacher.post("/api/school/create_school_record", school)).outcome,
      isRudeCode(db, "XFRUMPYX"),
    ];
  };
  const add = async (bad_words: string) =>
    (await staff.post(`${tool}/add`, { bad_words, bad_words_list_id })).response;
  // None of the four pieces can be blocked: two are blank, one of them by a zero-width space, then
  // come a mere hyphen and a single letter.
  expect(
    (await staff.post(`${tool}/add`, { bad_words: " ::: \u200B:::-:::a", bad_words_list_id })).outcome,
  ).toBe(400);
  // The blank piece in the middle is dropped, so two words remain.
  expect(await add("Frumpy::: :::grumpy")).toEqual({ new_bad_words_count: 2 });
  // "frumpy" is there already, so "dowdy" alone counts.
  expect(await add("frumpy:::dowdy")).toEqual({ new_bad_words_count: 1 });
  expect(await outcomes()).toEqual(["bad_words_url", 400, false, 400, true]);
  // Neither a longer word nor the other list is meant.
  const { response } = await teacher.get("/api/util/link_details", { url: "https://frumpyness.test" });
  expect(response.url_status).toBe("ok_url");
  const remove = async (bad_word: string) =>
    (await staff.post(`${tool}/remove`, { bad_word, bad_words_list_id })).response;
  expect(await remove("FRUMPY")).toEqual({ was_removed: true });
  // The word is off the list by now, so there is nothing left to remove.
  expect(await remove("frumpy")).toEqual({ was_removed: false });
  expect(await outcomes()).toEqual(["ok_url", "OK", true, "OK", false]);
});

// Words match as wholes and with their accents: "ass" is not found in "Al-Assad", nor "ano" in
// "año", while the emoji counts even right behind a letter. Escapes in addresses are decoded
// first, or "Ass%C3%A9dic" would seem to hold a word of its own. The lone "%" in the last example
// must not make that fail.
test.each([
  ["You moron!", true],
  ["Escuela de Morón", false],
  ["The Dickens School, Scunthorpe", false],
  ["Farah Al-Assad", false],
  ["ein gutes neues Jahr, ¡feliz año!", false],
  ["right away👎", true],
  ["See https://fr.test/wiki/Ass%C3%A9dic", false],
  ["See https://fr.test/shut%20up, 100%", true],
])("%s is refused: %s", (text, isRefused) => {
  // However a blank got there, it stands for nothing.
  for (const word of ["", "dick", "cunt", "ass", "ano", "👎"]) {
    // Runs for each example anew, on the database that all of them share.
    db.put("blocked_word", { list: BLOCKLISTS[1], word });
  }
  expect(hasBlockedWord(db, BLOCKLISTS[1], text)).toBe(isRefused);
});
