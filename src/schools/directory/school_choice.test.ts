import { when } from "mobx";
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import type { SchoolRecord } from "../../core/records/school";
import { Deferred } from "../../core/utils/deferred";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

const { kivora } = await startTestConsole(["/"]);
const { openAccount } = await import("../../core/account/open_account");
const { schoolDirectory } = await import("../../console/data/school_directory");
const { SchoolChoice } = await import("./school_choice");

beforeAll(() => openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

test("the school that was chosen stays when the former one arrives late", async () => {
  const late = new Deferred<SchoolRecord>();
  vi.spyOn(schoolDirectory, "loadSchool").mockReturnValueOnce(late.promise);
  const former = { school_record_id: "former", name: "Former School" } as SchoolRecord;
  const model = new SchoolChoice({} as OpenDialog<SchoolRecord | null>, { school: former });
  model.start();
  const [found] = await schoolDirectory.searchForSchools("school");
  await model.choose(found!);
  await when(() => model.details?.value !== undefined);
  late.resolve(former);
  await new Promise((resolve) => setTimeout(resolve));
  expect(model.school?.name).toBe(found!.name);
});
