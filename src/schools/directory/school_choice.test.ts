/*
 * Runs SchoolChoice in a test console with a demo teacher signed in, replacing single answers of
 * the school directory. One test lets the former school's load finish after another school was
 * chosen; the other looks at what found holds after a hit, a failure and a blank name.
 */
import { when } from "mobx";
import { beforeAll, expect, test, vi } from "vitest";
import { DEMO } from "../../../service/people/demo";
import { startTestConsole } from "../../console/test_console";
import { ApiError } from "../../core/api/api_error";
import type { SchoolRecord } from "../../core/records/school";
import { Deferred } from "../../core/utils/deferred";
import type { OpenDialog } from "../../design/dialogs/open_dialog";

/**
 * The modules below are imported dynamically because static imports would be evaluated before the
 * console has started.
 */
const { kivora } = await startTestConsole(["/"]);
const { openAccount } = await import("../../core/account/open_account");
const { schoolDirectory } = await import("../../console/data/school_directory");
const { SchoolChoice } = await import("./school_choice");

beforeAll(() => openAccount({ personId: DEMO.teacher, authToken: kivora.as(DEMO.teacher).token }));

test("the school that was chosen stays when the former one arrives late", async () => {
  // The first load hangs on this promise. The one that choose sets off goes to the real method, as
  // the mock answers once.
  const late = new Deferred<SchoolRecord>();
  vi.spyOn(schoolDirectory, "loadSchool").mockReturnValueOnce(late.promise);
  const former = { school_record_id: "former", name: "Former School" } as SchoolRecord;
  const model = new SchoolChoice({} as OpenDialog<SchoolRecord | null>, { school: former });
  model.start();
  const [found] = await schoolDirectory.searchForSchools("school");
  await model.choose(found!);
  // The new details must be there before the former school is released, or the late answer
  // wouldn't be the last.
  await when(() => model.details?.value !== undefined);
  late.resolve(former);
  // Gives whatever follows from the late answer a turn to run before the check.
  await new Promise((resolve) => setTimeout(resolve));
  expect(model.school?.name).toBe(found!.name);
});

test("below a name stands no answer to an earlier one, and none below an empty field", async () => {
  const model = new SchoolChoice({} as OpenDialog<SchoolRecord | null>, {});
  const search = async (name: string) => {
    model.type(name);
    model.search();
    await model.found?.ensure();
  };
  await search("school");
  expect(model.found?.value?.length).toBeGreaterThan(0);
  // This failure comes after a successful search, so a kept list would show up in the check below.
  vi.spyOn(schoolDirectory, "searchForSchools").mockRejectedValueOnce(new ApiError());
  await search("Oak Hill");
  expect([model.found?.value, model.found?.error]).toEqual([undefined, expect.any(ApiError)]);
  await search(" ");
  expect(model.found).toBeUndefined();
});
