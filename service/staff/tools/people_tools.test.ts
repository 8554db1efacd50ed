import { expect, test } from "vitest";
import { DEMO } from "../../school/demo";
import { startTestService } from "../../test_service";

const kivora = await startTestService();
const { service } = kivora;
const staff = kivora.as(DEMO.staff);
const mail = () => service.outbox.to("staff@kivora.test")!;

test("a library is copied once, however often, and a mail tells when", async () => {
  const count = () =>
    service.db.count(
      "SELECT count(*) FROM activity WHERE author_id = @id AND class_id IS NULL AND container_id IS NULL",
      { id: DEMO.newTeacher },
    );
  const copy = async (to_person_id: string) => {
    const people = { from_person_id: "teacher@kivora.test", to_person_id };
    const reply = await staff.post("/api/admin/tool/copy_prompt_library", people);
    await Promise.all(service.running);
    return reply.outcome;
  };
  expect(await copy(DEMO.family)).toBe(409);
  expect(await copy(DEMO.newTeacher)).toBe("OK");
  const copied = count();
  expect(copied).toBeGreaterThan(0);
  expect(mail().subject).toBe("The activity library was copied");
  await copy(DEMO.newTeacher);
  expect(count()).toBe(copied);
});
