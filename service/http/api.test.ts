/*
 * Sends bodies piece by piece to a running test service and checks the error that comes back when
 * the sender is deleted midway or the file is too large. Each body is a generator, so code can run
 * between two pieces of one request. Both tests share one service and its database.
 */
import { Readable } from "node:stream";
import { setTimeout as pause } from "node:timers/promises";
import { expect, test } from "vitest";
import { removePerson } from "../accounts/removal";
import { DEMO } from "../people/demo";
import { startTestService } from "../test_service";

const kivora = await startTestService();
const { db } = kivora.service;

// The form is read before the handler runs, so the second session lookup in #handle refuses it.
// Multipart is left to the handler, and a failure there makes #handle look the session up once
// more.
test.each([
  ["a form", "application/x-www-form-urlencoded", ["class_name=", "Room 13"]],
  [
    "a recording",
    "multipart/form-data; boundary=x",
    [
      '--x\r\ncontent-disposition: form-data; name="audio_file"; filename="a.mp3"\r\n\r\nab',
      "c\r\n--x--\r\n",
    ],
  ],
])("whoever is deleted while %s of theirs arrives is told to sign in", async (_what, type, [start, rest]) => {
  const person_id = "person.leaving";
  db.put("person", { person_id, display_name: "Lee", create_date: 1 });
  db.put("class_member", { class_id: DEMO.room12, person_id, role: "teacher", join_date: 1 });
  const { item_id } = db.get<{ item_id: string }>(
    "SELECT item_id FROM item WHERE class_id = @room12 AND is_listed AND approval_status = 1",
    { room12: DEMO.room12 },
  )!;
  const body = async function* () {
    yield start;
    // From then on the service knows who sends this.
    const hasBegun = "SELECT 1 FROM session WHERE person_id = @person_id AND ip_addresses != '[]'";
    while (!db.has(hasBegun, { person_id })) await pause(1);
    removePerson(kivora.service, person_id);
    yield rest;
  };
  // fetch takes a stream as its body only with duplex set.
  const init = { method: "POST", duplex: "half", body: Readable.toWeb(Readable.from(body())) };
  const reply = await kivora
    .as(person_id)
    .fetch(`/api/item/add_comment?${new URLSearchParams({ item_id, type: "audio" })}`, {
      ...(init as object),
      headers: { "content-type": type },
    });
  expect(((await reply.json()) as { error_dict?: object }).error_dict).toMatchObject({ error_code: 610 });
});

test("a file that is too large is heard out, as browsers hear no answer before", async () => {
  let sent = 0;
  const film = async function* () {
    for (; sent < 40; sent++) yield new Uint8Array(1_000_000);
  };
  const init = { method: "POST", duplex: "half", body: Readable.toWeb(Readable.from(film())) };
  const reply = await kivora.as(DEMO.schoolAdmin).fetch(`/api/org/upload_org?org_id=${DEMO.school}`, {
    ...(init as object),
    headers: { "content-type": "multipart/form-data; boundary=x" },
  });
  // The count rises only when the next piece is asked for, so 40 means that the body was drawn to
  // its end, all 40 MB.
  expect([((await reply.json()) as { error_dict: object }).error_dict, sent]).toMatchObject([
    { error_title: "This file is too large." },
    40,
  ]);
});
