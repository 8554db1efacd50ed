/*
 * Shows the library's four tabs, with the open one kept in the address instead of in a field. A
 * click writes the view to the address, the getter reads it back, and the observer draws the
 * matching tab. The lists of submissions share one component, whose key makes it start afresh for
 * each view.
 */
import { observer } from "mobx-react-lite";
import { router } from "../../console/router/console_router";
import { defineScreen, ScreenController } from "../../console/screen";
import { Tab, Tabs } from "../../design/core/tabs";
import { StaffPage, staffFrame } from "../frame/staff_page";
import { PageConfigurationsTab } from "./page_configurations_tab";
import { SubmissionsTab } from "./submissions_tab";

const VIEWS = {
  queue: "Activity Approval Queue",
  approved: "Approved Activities",
  rejected: "Rejected Activities",
  configuration: "Library Configuration",
};
type View = keyof typeof VIEWS;

class Library extends ScreenController {
  /** In the address, with the page and the filters of its list. */
  get view(): View {
    // Object.hasOwn passes over inherited names: "toString" in the address gives "queue", as a
    // missing or unknown view does.
    const view = router.current?.params.view ?? "";
    return Object.hasOwn(VIEWS, view) ? (view as View) : "queue";
  }

  readonly openView = (view: View): void => {
    router.location.setSearch({ view });
  };
}

const LibraryScreen = observer(function LibraryScreen({ controller }: { controller: Library }) {
  const { view, openView } = controller;
  return (
    <StaffPage>
      <Tabs value={view} onChange={openView} aria-label="Activity Library Manager">
        {Object.entries(VIEWS).map(([value, label]) => (
          <Tab key={value} value={value} label={label} />
        ))}
      </Tabs>
      {view === "configuration" ? <PageConfigurationsTab /> : <SubmissionsTab key={view} view={view} />}
    </StaffPage>
  );
});

export default defineScreen(Library, LibraryScreen, { frame: staffFrame("Activity Library Manager") });
