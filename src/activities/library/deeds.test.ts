/*
 * Checks, against a test console with its own service, that saving somebody else's community
 * activity leaves the kept library info as it was.
 */
import { expect, test } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";

const { kivora } = await startTestConsole();
/**
 * Imported only now, since static imports would be evaluated before the test console has started.
 */
const { openAccount } = await import("../../core/account/open_account");
const { getActivityLibraryInfo } = await import("../library_requests");
const { saveToMyLibrary } = await import("./deeds");
const { libraryLocations } = await import("./locations");

test("the library stays at the grade of the class after an activity was assigned from it", async () => {
  await openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token });
  const info = await getActivityLibraryInfo(DEMO.room12);
  libraryLocations.keepInfo(info);
  const [promptId] = kivora.service.db.column(
    `SELECT prompt_id FROM activity_audience JOIN activity USING (prompt_id)
     WHERE audience = 'community_prod_v2' AND author_id != @teacher`,
    { teacher: DEMO.teacher },
  );
  // Called without a class, so the library info in the reply isn't kept and the earlier one must
  // survive.
  expect(await saveToMyLibrary(promptId!)).toMatchObject({ author_id: DEMO.teacher });
  expect(libraryLocations.info).toEqual(info);
});
