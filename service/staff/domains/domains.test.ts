/*
 * Checks the lookup of a domain, the making and mailing of an infographic, and the refusal when
 * there is nothing to draw. Most steps go over HTTP as a teacher, a member of staff or a visitor;
 * the last test also calls the maker directly, as no route used here makes one for a single
 * school.
 */
import sharp from "sharp";
import { expect, test } from "vitest";
import type { DomainRecord, Infographic } from "../../../src/core/records/domains";
import { DEMO } from "../../people/demo";
import { startTestService } from "../../test_service";
import { makeSchoolInfographic } from "./infographic";

/**
 * Started once for the whole file, so posts, sent mails and counted mailings carry over from one
 * test to the next.
 */
const kivora = await startTestService();
const { service } = kivora;
const teacher = kivora.as(DEMO.teacher);
const generate = (params: object) =>
  teacher.get<Infographic>("/api/infographic/generate_domain_infographic", { ...params });

test("everybody sees how much a domain uses Kivora, staff also who", async () => {
  const path = "/api/admin/util/lookup_domain";
  // A whole address in mixed case, to show that it is cut down to the domain in small letters.
  const params = { domain: "Teacher@KIVORA.test" };
  const { response } = await teacher.get<DomainRecord>(path, params);
  // Compares the exact keys, so a list of people or classes leaking to a teacher would fail here.
  expect(Object.keys(response)).toEqual(["domain_stats"]);
  expect(response.domain_stats).toMatchObject({ domain: "kivora.test" });
  expect(response.domain_stats.total_items).toBeGreaterThan(0);
  const { response: record } = await kivora.as(DEMO.staff).get<DomainRecord>(path, params);
  expect(record.orgs).toContain(DEMO.school);
  expect((await kivora.visitor.get(path, params)).outcome).not.toBe("OK");
});

test("an infographic is a picture on a page of its own, and a mail leads there", async () => {
  // The title mixes a control character, markup and letters of several scripts. On the page, the
  // control character has become a space and the markup is escaped.
  const { response } = await generate({ domain: "kivora.test", title_str: "Łódź\0<b>& 学校</b>" });
  const picture = await fetch(response.download_url);
  expect(await sharp(await picture.arrayBuffer()).metadata()).toMatchObject({ format: "png", width: 1080 });
  const page = await fetch(response.share_url);
  expect(await page.text()).toContain("Łódź &lt;b&gt;&amp; 学校&lt;/b&gt; on Kivora");
  // One more character makes the id unknown, so the page must not be found.
  expect((await fetch(`${response.share_url}0`)).status).toBe(404);

  const mail = (infographic_url: string, email_addresses: string[]) =>
    teacher.get("/api/infographic/email_iste_infographic", { infographic_url, email_addresses });
  const { download_url } = response;
  expect((await mail(download_url, ["one@school.test", "two@school.test"])).response).toBe(true);
  // Looks at the second address, which shows that the mail goes to more than the first.
  const sent = service.outbox.to("two@school.test")!;
  expect(sent.link).toBe(response.share_url);
  // Strangers read nothing in Kivora's name that the sender has written.
  expect(sent.subject + sent.text).not.toContain("Łódź");
  // One more than the 20 allowed. This refusal and the two after it come before a mailing is
  // counted, so they use up none of the sender's few.
  const many = Array.from({ length: 21 }, (_, index) => `${index}@school.test`);
  expect((await mail(download_url, many)).outcome).toBe(400);
  expect((await mail(download_url, ["nobody"])).outcome).toBe(400);
  // A file that the service does hold, but which is no infographic.
  expect((await mail(`${service.filesOrigin}/files/icons/fox.svg`, ["x@school.test"])).outcome).toBe(404);
});

test("who hasn't begun has no infographic", async () => {
  expect((await generate({ domain: "elsewhere.test" })).outcome).toBe(409);
  // Built by hand because the maker is called without a request that would bring a session.
  const session = { kind: "person", personId: DEMO.staff, sessionId: "", isLti: false, method: "" } as const;
  const ofSchool = (name: string) => {
    const { id } = service.db.get<{ id: string }>(
      "SELECT school_record_id AS id FROM school_record WHERE name = @name",
      { name },
    )!;
    return makeSchoolInfographic({ service, db: service.db, session }, { schoolRecordId: id }, name);
  };
  await expect(ofSchool("Oak Elementary")).rejects.toThrow("nothing to show");
  // Needs no expectation: if the promise were rejected, the test would fail.
  await ofSchool("Willowbrook Primary");
});
