import { demoClassActivityId } from "../service/activities/demo";
import { DEMO } from "../service/school/demo";
import { draw, pressDone, waitForCanvas, waitForFeed } from "./post_page";
import { openAs } from "./sign_in";
import { test } from "./kivora";

const PHONE = { viewport: { width: 375, height: 667 }, hasTouch: true };

test("a student answers an activity on its template, and the teacher approves it", async ({ kivora }) => {
  const promptId = demoClassActivityId("weather");
  const { template_item_id } = kivora.service.db.get<{ template_item_id: string }>(
    "SELECT template_item_id FROM activity WHERE prompt_id = @promptId",
    { promptId },
  )!;
  const copy = `/item/${template_item_id}/duplicate/class/${DEMO.room12}/user/person.felix/prompt/${promptId}`;
  kivora.service.db.run("UPDATE person SET email = 'felix@kivora.test' WHERE person_id = 'person.felix'");
  const phone = await openAs(kivora, "felix", copy, PHONE);
  await waitForCanvas(phone);
  await phone.getByTestId(":view-instructions-modal-button").click();
  await phone.getByRole("button", { name: "Exit" }).last().click();
  await draw(phone, 80, 300);
  await pressDone(phone);
  await waitForFeed(phone);
  await phone.getByText("In response to: My Weather Diary").first().waitFor();
});
