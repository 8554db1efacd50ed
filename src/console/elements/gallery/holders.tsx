/*
 * Shows the elements that hold or frame others: switches, bars, counts, ratings, headers and the
 * school chooser. State lives in the one component, and some of it is shared between elements on
 * purpose, so that a press in one place is seen in another. The dialog and the menu aren't part of
 * the returned tree: handlers open them by function calls, and the menu's entries report back
 * through the same state as the tabs.
 */
import { useState } from "react";
import { CircularProgress } from "../../../design/core/circular_progress";
import { DialogContent } from "../../../design/core/dialog";
import { openDialog } from "../../../design/dialogs/open_dialog";
import { States } from "../../../design/gallery/states";
import { Check } from "../../../design/icons/check";
import { IMAGE_PATHS } from "../../../design/pictures/image_paths";
import { openFixedDropdownModal } from "../../dialogs/fixed_dropdown";
import { Count } from "../count";
import { IconButtonSwitch, TextButtonSwitch } from "../button_switches";
import { CircleImageContainer } from "../circle_image_container";
import { CountryPicker } from "../country_picker";
import { Divider } from "../divider";
import { ImageTextButton } from "../image_text_button";
import { ModalHeader } from "../modal_header";
import { NotificationBar } from "../notification_bar";
import { RatingContainer } from "../rating_container";
import { SelectOrgContainer } from "../select_org_container";
import { CheckButton } from "../square_buttons";
import { TextButton } from "../text_button";

/**
 * For handlers that the elements are given but whose effect isn't shown here, such as the country
 * picker in the dialog.
 */
const nothing = () => {};
/**
 * Five entries beside a scale of 4, so one more than the scale. Counted from 0, entries 1 and 2
 * share a color, and so do 3 and 4. Keep the length in step with `ratingScale` below.
 */
const COLORS = ["", "#e79f2c", "#e79f2c", "#437657", "#437657"];
/**
 * A short name and a very long one, to show how a row copes with text that may not fit. The
 * `org_id` values are what `school` holds.
 */
const SCHOOLS = [
  { org_id: "org.1", name: "Willowbrook Primary" },
  { org_id: "org.2", name: "The Very Long Name of a School That Has Merged With Two Others" },
];

export function Holders() {
  // True lights the left button of the icon switch, false the right one.
  const [isList, setList] = useState(true);
  // Written by the text switch and by the menu. After "Edit" from the menu it equals neither
  // "Students" nor "Folders", so both conditions passed to the switch are false, just as they are
  // for "Skills".
  const [tab, setTab] = useState("Students");
  // Both rating rows read and write this one value, so a press in either moves both, and the plain
  // and the colored look can be compared at the same rating.
  const [rating, setRating] = useState(2);
  // Has to be the `org_id` of one of SCHOOLS, as it is compared with ids and not with names.
  const [school, setSchool] = useState("org.1");
  const [presses, setPresses] = useState(0);
  // Shared by all four notification bars. The disabled one has it too, so the count shows whether
  // a press on that bar gets through.
  const press = () => setPresses(presses + 1);

  // The content is a function of the dialog's handle, which is how the check button can close the
  // dialog from within. The header gets no children, so ModalHeader puts its own exit button at
  // the start.
  const openWithHeader = () =>
    openDialog(
      (dialog) => (
        <>
          <ModalHeader title="Select Folders" endButton={<CheckButton onClick={() => dialog.close()} />} />
          <DialogContent>
            Pull it down on a touch screen to close it.
            <CountryPicker onSelect={nothing} />
          </DialogContent>
        </>
      ),
      { name: "example", fullWidth: true, maxWidth: "xs" },
    );

  const openMenu = () => {
    // Each text serves as the label, as the value written to `tab` and as the test for the
    // dangerous entry, so renaming "Delete" here means changing the comparison as well.
    const entries = ["Edit", "Share", "Delete"].map((text) => ({
      text,
      // Choosing an entry only writes its text to the output below: "Delete" removes nothing.
      onClickFn: () => setTab(text),
      isDangerAction: text === "Delete",
    }));
    // The place is given in fixed numbers, not measured from the button that was pressed.
    openFixedDropdownModal(entries, { right: 20, top: 60 }, "Share");
  };

  // The counts in the list run 3, 34, 65 and 96, from 3 plus 31 for each step, and a separate one
  // shows 0. The colors are also the keys there, so no two may be the same.
  return (
    <>
      <States of="IconButtonSwitch, TextButtonSwitch">
        <IconButtonSwitch
          iconLeft="list"
          iconRight="calendar"
          labelLeft="Feed View"
          labelRight="Calendar View"
          isLeftButtonActive={isList}
          onLeftClick={() => setList(true)}
          onRightClick={() => setList(false)}
        />
        <div style={{ width: 420, maxWidth: "100%" }}>
          <TextButtonSwitch
            textLabelLeft="Students & Groups"
            textLabelCenter="Folders"
            textLabelRight="Skills"
            leftLabelActiveCondition={tab === "Students"}
            centerLabelActiveCondition={tab === "Folders"}
            onLeftClick={() => setTab("Students")}
            onCenterClick={() => setTab("Folders")}
            onRightClick={() => setTab("Skills")}
          />
        </div>
      </States>
      <States of="NotificationBar">
        <output data-testid="presses">{presses}</output>
        <NotificationBar color="danger" buttonText="Review" onClick={press}>
          3 unapproved posts
        </NotificationBar>
        <NotificationBar color="action" buttonText="Approve All" icon={<Check size={20} />} onClick={press}>
          Approve 3 posts?
        </NotificationBar>
        <NotificationBar
          color="action"
          buttonText="Approve All"
          icon={<CircularProgress size={18} color="inherit" aria-hidden />}
          disabled
          onClick={press}
        >
          Approve 3 posts?
        </NotificationBar>
        <NotificationBar color="primary" onClick={press}>
          View your saved activity
        </NotificationBar>
      </States>
      <States of="Count, RatingContainer">
        {["", "primary", "secondary", "#6046a3"].map((color, index) => (
          <Count key={color} color={color} displayNumber={3 + index * 31} />
        ))}
        <Count displayNumber={0} />
        <RatingContainer
          rating={rating}
          ratingScale={4}
          updateRatingFn={({ newRating }) => setRating(newRating)}
        />
        <RatingContainer
          rating={rating}
          ratingScale={4}
          ratingColors={COLORS}
          updateRatingFn={({ newRating }) => setRating(newRating)}
        />
      </States>
      <States of="ModalHeader, Divider, CircleImageContainer">
        <TextButton color="secondary" onClick={openWithHeader}>
          Open a dialog
        </TextButton>
        <TextButton color="secondary" onClick={openMenu}>
          Open a menu
        </TextButton>
        <output data-testid="tab">{tab}</output>
        <div style={{ width: 300 }}>
          <Divider displayText="or" color="secondary" />
          <Divider displayText="New" />
        </div>
        <CircleImageContainer image={IMAGE_PATHS.flip_camera_white} color="primary" size={60} padding={12} />
        <CircleImageContainer image={IMAGE_PATHS.boy_emoji} size={60} />
      </States>
      <States of="ImageTextButton">
        <ImageTextButton text="Yes" image={IMAGE_PATHS.email_sign_in} onClick={nothing} />
        <ImageTextButton text="No" image={IMAGE_PATHS.no_email_sign_in} onClick={nothing} />
      </States>
      <States of="SelectOrgContainer">
        <div style={{ width: 400, maxWidth: "100%", background: "#fff" }}>
          <SelectOrgContainer orgsToChooseFrom={SCHOOLS} selectedOrg={school} onSelect={setSchool} />
        </div>
      </States>
    </>
  );
}
