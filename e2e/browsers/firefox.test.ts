import { DEMO } from "../../service/people/demo";
import { startFirefox } from "./firefox";
import { aDayAtSchool, post } from "./school_day";

const test = aDayAtSchool({ programs: ["firefox"], start: startFirefox });

test("a film is recorded with its sound", async ({ open }) => {
  const student = await open(`/#/item/new/class/${DEMO.readingClub}`, "student");
  await student.press("Video");
  await student.press("Start Video Recording");
  await student.see("Finish Recording");
  await student.seeNo("0:00");
  await student.press("Done");
  await post(student);
});

test("a learning platform shows Kivora within its own page", async ({ kivora, open }) => {
  const platform = `${kivora.service.filesOrigin}/outside/lms/`;
  const teacher = await open(`${platform}?user=lms-priya&course=course-garden`);
  await teacher.press("Add a Kivora activity");
  await teacher.enterFrame();
  await teacher.see("Activity Library");
});
