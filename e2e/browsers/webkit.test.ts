/*
 * Runs the shared day at school in WebKit with its storage on disk, and one more journey in a
 * private window. There the photos must be kept before the reload.
 */
import { aDayAtSchool, beginPhotos, waitForKept } from "./school_day";
import { journeysIn } from "./journeys";
import { startPrivateWebKit, startWebKit } from "./webkit";

const programs = ["WebKitWebDriver", "gjs", "Xvfb"];

aDayAtSchool({ programs, start: startWebKit });

journeysIn({ programs, start: startPrivateWebKit })(
  "photos that were chosen in a private tab are there after a reload",
  async ({ open }) => {
    const student = await beginPhotos(open);
    await waitForKept(student, "photos");
    await student.run(() => location.reload());
    await student.press("Edit");
    await student.see("You can add 9 more photos!");
  },
);
