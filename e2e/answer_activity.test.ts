import { DEMO } from "../service/school/demo";
import { draw, pressDone, waitForCanvas, waitForFeed } from "./post_page";
import { openAs } from "./sign_in";
import { test } from "./kivora";

const PHONE = { viewport: { width: 375, height: 667 }, hasTouch: true };

test("a student answers an activity on its template, and the teacher approves it", async ({ kivora }) => {
  kivora.service.db.run("UPDATE person SET email = 'felix@kivora.test' WHERE person_id = 'person.felix'");
  const phone = await openAs(kivora, "felix", `/activities/class/${DEMO.room12}/display/pending`, PHONE);
  const asked = phone.getByRole("article", { name: "My Weather Diary" });
  await asked.getByRole("button", { name: "Add Response" }).click();
  await waitForCanvas(phone);
  await phone.getByTestId(":view-instructions-modal-button").click();
  await phone.getByRole("dialog").getByRole("button", { name: "Exit" }).click();
  await draw(phone, 80, 300);
  await pressDone(phone);
  await waitForFeed(phone);
  const answered = phone.getByRole("button", { name: "In response to: My Weather Diary" });
  await answered.first().waitFor();

  const teacher = await openAs(kivora, "teacher", `/activities/class/${DEMO.room12}`);
  const card = teacher.getByRole("article", { name: "My Weather Diary" });
  await card.getByRole("button", { name: "Review" }).click();
  const tile = teacher.getByRole("button", { name: /^(Review|View) Felix/ });
  await tile.waitFor();
  await tile.click();
  await teacher.getByRole("button", { name: "Approve", exact: true }).click();
  await teacher.getByRole("button", { name: "Approve", exact: true }).waitFor({ state: "detached" });
  await teacher.getByRole("button", { name: "Exit" }).last().click();
  await teacher.getByRole("button", { name: /^View Felix/ }).waitFor();
});
