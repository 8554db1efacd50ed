/*
 * Puts Firefox through the journeys that the browsers share, then through three more with the test
 * function that aDayAtSchool gives back. These have the same fixtures, so their browsers are
 * stopped in the same way, and they are skipped with the others where Firefox is missing.
 */
import { DEMO } from "../../service/people/demo";
import { startFirefox } from "./firefox";
import { aDayAtSchool, post } from "./school_day";

const test = aDayAtSchool({ programs: ["firefox"], start: startFirefox });

test("a film is recorded with its sound", async ({ open }) => {
  const student = await open(`/#/item/new/class/${DEMO.readingClub}`, "student");
  await student.press("Video");
  await student.press("Start Video Recording");
  await student.see("Finish Recording");
  // The counter has to leave 0:00 first, so that the film has some length when it ends.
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

test("a dialog begins at its top, wherever people have left it before", async ({ open }) => {
  const teacher = await open(`/#/class/${DEMO.room12}`, "teacher");
  // Without a number it only reads. While no dialog is there it finds nothing, which isn't 0, so
  // the wait goes on.
  const scroll = (top?: number) =>
    teacher.run((wanted) => {
      const parts = [...document.querySelectorAll("dialog *")];
      const content = parts.find((part) => part.scrollHeight > part.clientHeight && part.clientHeight > 200);
      if (content && wanted) content.scrollTop = wanted;
      return content?.scrollTop;
    }, top);
  // The first visit leaves the content scrolled down, and the second must find it at 0 again.
  for (let visit = 0; visit < 2; visit++) {
    await teacher.press("Students");
    await teacher.see("2. Choose I’m a Student.");
    await teacher.until("its beginning", async () => (await scroll()) === 0);
    await scroll(200);
    await teacher.pressEscape();
    await teacher.seeNo("Get Students Signed In");
  }
});
